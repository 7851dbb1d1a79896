import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { accountingInQuery } from '../accounting-api.ts';

/** Moves all the payments of a document to the Trash. */
export function deletePaymentOf(invoiceId: string): Promise<boolean> {
  const message = lang(
    'Delete the payments on this document? Every amount recorded against it comes out of the books and the document goes back to unpaid. You can restore them from the Trash.',
    'Futa malipo ya hati hii? Fedha zote zilizoingizwa zitaondolewa kwenye vitabu na hati itarudi kuwa haijalipwa. Unaweza kuyarejesha kutoka Tupio.',
  );
  return runRequest({
    confirm: { message, danger: true },
    request: () =>
      accountingInQuery.call('POST /accounting/invoices/:invoiceId/delete-payments', {
        params: { invoiceId },
        body: {},
      }),
    success: lang('Payment deleted — it is in the Trash.', 'Malipo yamefutwa — yako Tupioni.'),
    failure: lang('Could not delete this payment.', 'Imeshindikana kufuta malipo haya.'),
  });
}
