import { Download, Eye } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { deleteAction, type DeleteWording } from '../documents/delete-action.ts';
import { isPattern } from '../recurring/running-schedules.ts';

export async function showDetail(document: AccountingDocument): Promise<void> {
  (await forDialog(import('./purchase-detail.tsx')))?.showPurchase(document);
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

/** The row actions of a bill or an expense. */
export function purchaseActions(document: AccountingDocument, edit: () => unknown, deleting: DeleteWording) {
  const isLive = document.status !== 'voided';
  // What a payroll run or a staff claim paid out is taken back in HR. Here it may still get another account.
  const isOwn = document.sourceModule !== 'hr';
  const pay = async () => (await forDialog(import('../payments/payment-dialog.tsx')))?.openRecordPaymentModal(document);
  return [
    isLive && document.outstandingAmount > 0 && !isPattern(document) && { label: lang('Pay', 'Lipa'), run: pay },
    { label: WORDS.view(), run: () => showDetail(document) },
    ...receiptActions(document),
    isLive && { label: WORDS.edit(), run: edit },
    isOwn && deleteAction(document, deleting),
  ];
}
