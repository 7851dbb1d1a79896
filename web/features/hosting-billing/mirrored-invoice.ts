import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { humanizeApiError } from './api-error.ts';

/** After its copy has gone from the books: over there the customer would still be reminded of it. */
export function offerHostingCancellation(whmcsInvoiceId: string): Promise<boolean> {
  return runRequest({
    confirm: {
      title: lang(
        `Cancel invoice #${whmcsInvoiceId} in WHMCS too?`,
        `Ghairi pia ankara #${whmcsInvoiceId} kwenye WHMCS?`,
      ),
      message: lang(
        'Otherwise WHMCS goes on reminding the customer, and a payment there makes its copy here anew.',
        'La sivyo WHMCS itaendelea kumkumbusha mteja, na malipo ya huko yatatengeneza nakala yake hapa upya.',
      ),
      okText: lang('Cancel invoice', 'Ghairi ankara'),
      cancelText: lang('Keep it', 'Iache'),
    },
    request: () => companyData.call('POST /whmcs-connector/invoices/cancel', { body: { whmcsInvoiceId } }),
    success: lang(`Invoice #${whmcsInvoiceId} cancelled.`, `Ankara #${whmcsInvoiceId} imeghairiwa.`),
    failure: (failure) => humanizeApiError(failure),
  });
}
