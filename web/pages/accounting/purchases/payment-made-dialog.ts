/*
 * Opens the dialog for money going out, whose picker searches bills and expenses together and
 * leaves out mirror bills.
 */
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { isExpenseMirrorBill } from '../bills/bill-book.ts';
import { payableFinder } from '../payments/payable-documents.ts';
import { openPaymentDialog } from '../payments/payment-dialog.tsx';

export function openNewPaymentMadeModal(): Promise<void> {
  const find = payableFinder('bill', 'expense');
  return openPaymentDialog({
    id: 'newPaymentMadeModal',
    title: lang('Payment Made', 'Malipo Yaliyofanywa'),
    direction: 'out',
    choice: {
      label: lang('Bill or expense', 'Bili au matumizi'),
      required: lang('Please select a bill or expense.', 'Tafadhali chagua bili au matumizi.'),
      // The mirror bills are dropped from each search's result, so a text that matches nothing
      // else leaves the picker with an empty list.
      find: async (text) =>
        mapResult(await find(text), (all) => all.filter((document) => !isExpenseMirrorBill(document))),
    },
  });
}
