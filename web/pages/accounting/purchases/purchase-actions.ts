import { Download, Eye } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/menu.tsx';

export function viewAction(document: AccountingDocument): Action {
  return {
    label: lang('View', 'Angalia'),
    run: async () => (await import('./purchase-detail.tsx')).showPurchase(document),
  };
}

export function payAction(document: AccountingDocument): Action | false {
  const run = async () => (await import('../payments/payment-dialog.tsx')).openRecordPaymentModal(document);
  return document.status !== 'voided' && document.outstandingAmount > 0 && { label: lang('Pay', 'Lipa'), run };
}

/** None for a document without a captured receipt. */
export function receiptActions(document: AccountingDocument): Action[] {
  if (!document.paymentDetails?.includes('receiptTaskId')) return [];
  const open = (download: boolean) => async () =>
    (await import('./receipt-viewer.ts')).viewExpenseReceipt(document, download);
  return [
    { label: lang('View Receipt', 'Angalia Risiti'), icon: Eye, run: open(false) },
    { label: lang('Download Receipt', 'Pakua Risiti'), icon: Download, run: open(true) },
  ];
}
