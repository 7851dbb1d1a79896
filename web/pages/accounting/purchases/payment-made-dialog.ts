import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { isExpenseMirrorBill } from '../bills/bill-book.ts';
import { fetchPayable } from '../payments/payable-documents.ts';
import { openPaymentDialog } from '../payments/payment-dialog.tsx';

async function loadPurchases() {
  const purchases = await fetchPayable('bill', 'expense');
  return mapResult(purchases, (all) => all.filter((document) => !isExpenseMirrorBill(document)));
}

export function openNewPaymentMadeModal(): Promise<void> {
  return openPaymentDialog({
    id: 'newPaymentMadeModal',
    title: lang('Payment Made', 'Malipo Yaliyofanywa'),
    direction: 'out',
    choice: {
      label: lang('Bill or expense', 'Bili au matumizi'),
      required: lang('Please select a bill or expense.', 'Tafadhali chagua bili au matumizi.'),
      load: loadPurchases,
    },
  });
}
