import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { accountingInQuery } from '../accounting-api.ts';
import { fetchDocument } from '../documents/document-requests.ts';

/** Moves all the payments of a document to the Trash: the question says how many they are, and their sum. */
export async function deletePaymentOf(invoiceId: string): Promise<boolean> {
  const found = await forDialog(fetchDocument(invoiceId));
  if (!found) return false;
  const payments = found.ok ? found.data.payments.filter(({ isKeptBack }) => !isKeptBack) : [];
  const number = found.ok ? found.data.referenceNumber : '';
  const sum = found.ok
    ? formatMoney(
        sumBy(payments, ({ amount }) => amount),
        found.data.currencyCode,
      )
    : '';
  const several = payments.length > 1;
  const these = several
    ? lang(
        `all ${payments.length} payments on ${number}, ${sum} together`,
        `malipo yote ${payments.length} ya ${number}, jumla ${sum}`,
      )
    : lang(`the payment of ${sum} on ${number}`, `malipo ya ${sum} ya ${number}`);
  const general = lang('the payments on this document', 'malipo ya hati hii');
  const effect =
    found.ok && isRefund(found.data)
      ? lang('The money is held for the customer again.', 'Pesa zitashikiliwa tena kwa ajili ya mteja.')
      : lang(
          'Every amount recorded against it comes out of the books and the document goes back to unpaid.',
          'Fedha zote zilizoingizwa zitaondolewa kwenye vitabu na hati itarudi kuwa haijalipwa.',
        );
  const restore = lang('You can restore them from the Trash.', 'Unaweza kuyarejesha kutoka Tupioni.');
  return runRequest({
    confirm: {
      message: `${lang('Delete', 'Futa')} ${payments.length > 0 ? these : general}? ${effect} ${restore}`,
      danger: true,
    },
    request: () =>
      accountingInQuery.call('POST /accounting/invoices/:invoiceId/delete-payments', {
        params: { invoiceId },
        body: {},
        updates: true,
      }),
    success: ({ status }) =>
      [
        several
          ? lang(
              `${payments.length} payments deleted, ${sum} — they are in the Trash.`,
              `Malipo ${payments.length} yamefutwa, ${sum} — yako Tupioni.`,
            )
          : lang('Payment deleted — it is in the Trash.', 'Malipo yamefutwa — yako Tupioni.'),
        status === 'voided' &&
          lang(
            'The order was cancelled, so its invoice is voided too.',
            'Oda ilighairiwa, kwa hiyo ankara yake imebatilishwa pia.',
          ),
      ]
        .filter(Boolean)
        .join(' '),
    failure: lang('Could not delete this payment.', 'Imeshindikana kufuta malipo haya.'),
  });
}
