/*
 * Offers to cancel invoices in WHMCS as well and, once confirmed, sends one request per invoice,
 * one after another. Several ids share a single question and a single outcome, worded for one or
 * for many.
 */
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { humanizeApiError } from './api-error.ts';

const cancel = (whmcsInvoiceId: string) =>
  companyData.call('POST /whmcs-connector/invoices/cancel', { body: { whmcsInvoiceId } });

/** After the copies of these invoices have gone from the books: over there the customers would still be reminded. */
export async function offerHostingCancellation(...ids: string[]): Promise<void> {
  const [first = '', ...others] = ids;
  // Called without ids, it ends before a question is asked.
  if (!first) return;
  const isOne = others.length === 0;
  const named = ids.map((id) => `#${id}`).join(', ');
  await runRequest({
    confirm: {
      title: isOne
        ? lang(`Cancel invoice ${named} in WHMCS too?`, `Ghairi pia ankara ${named} kwenye WHMCS?`)
        : lang(`Cancel invoices ${named} in WHMCS too?`, `Ghairi pia ankara ${named} kwenye WHMCS?`),
      message: lang(
        'Otherwise WHMCS goes on reminding the customer, and a payment there makes its copy here anew.',
        'La sivyo WHMCS itaendelea kumkumbusha mteja, na malipo ya huko yatatengeneza nakala yake hapa upya.',
      ),
      okText: isOne ? lang('Cancel invoice', 'Ghairi ankara') : lang('Cancel invoices', 'Ghairi ankara'),
      cancelText: isOne ? lang('Keep it', 'Iache') : lang('Keep them', 'Ziache'),
    },
    request: async () => {
      // A refusal does not stop the rest, and `answer` changes only while it is a success, so the
      // first failure is the one reported. If the second of three ids fails, the third is still
      // sent and the second's reason is shown.
      let answer = await cancel(first);
      for (const id of others) {
        const next = await cancel(id);
        if (answer.ok) answer = next;
      }
      return answer;
    },
    success: isOne
      ? lang(`Invoice ${named} cancelled.`, `Ankara ${named} imeghairiwa.`)
      : lang(`Invoices ${named} cancelled.`, `Ankara ${named} zimeghairiwa.`),
    failure: (failure) => humanizeApiError(failure),
  });
}
