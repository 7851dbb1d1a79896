/*
 * Decides what a user may do with a purchase order and builds the menu for it. The steps that move
 * the order forward come first and depend on its status and on what is still to be received,
 * invoiced or paid. General actions such as printing and cloning follow, and the ones that undo or
 * remove the order stand last. An entry whose condition fails turns into a false value and is
 * filtered out, so the order of the arrays is the order of the menu.
 */
import {
  Ban,
  Banknote,
  Check,
  Copy,
  PackageCheck,
  Pencil,
  Printer,
  ReceiptText,
  Send,
  Trash2,
  Undo2,
} from 'lucide-preact';
import {
  isInTheBooks,
  isPartlyReceived,
  isPlaced,
  poInvoiceableLines,
  poPayable,
  poRemainingLines,
  poReturnableLines,
} from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { present } from '#ui/present.ts';
import { convertPOToPurchaseInvoice, openNewPOModal, openPurchaseInvoice, payPO, receivePO } from '../frame/openers.ts';
import { canRemovePO } from '../frame/rights.ts';
import { printGRN, printPurchaseOrder } from '../printing/print-documents.ts';
import { approvePO, cancelPO, clonePO, deletePO, reinstatePO, sendPOToSupplier } from './order-lifecycle.ts';

/**
 * A draft leaves early, since nothing can be received, invoiced or paid before it is approved.
 */
function nextSteps(order: PurchaseOrder): Action[] {
  if (order.status === 'draft') {
    return [
      { label: WORDS.approve(), icon: Check, run: () => approvePO(order) },
      { label: WORDS.edit(), icon: Pencil, run: () => openNewPOModal(order) },
    ];
  }
  const reinstates = order.status === 'cancelled' && canRemovePO();
  const reinstate = { label: lang('Reinstate', 'Rejesha'), icon: Undo2, run: () => reinstatePO(order) };
  // A cancelled order that does not count as placed gets at most the way back. One that does goes
  // on below, where the same entry is offered among the others, so it never appears twice.
  if (!isPlaced(order)) return reinstates ? [reinstate] : [];
  // Splits the two entries that open receiving: goods still to come give Receive, and an order
  // received in full gives Correct receipt, so the two never show together.
  const isAllReceived = poRemainingLines(order).length === 0;
  return present<Action>([
    poPayable(order).balance > 0 && { label: lang('Pay', 'Lipa'), icon: Banknote, run: () => payPO(order) },
    !isAllReceived && {
      label: lang('Receive', 'Pokea'),
      icon: PackageCheck,
      // Shown as long as any line has something left to receive, so an order delivered in parts
      // keeps this step until the last part.
      run: () => receivePO(order),
    },
    poInvoiceableLines(order).length > 0 && {
      label: lang('Record invoice', 'Andika ankara'),
      icon: ReceiptText,
      run: () => convertPOToPurchaseInvoice(order),
    },
    !!order.invoicedAmount && {
      label: lang('View invoices', 'Tazama ankara'),
      icon: ReceiptText,
      // Opened by the order's id, as the dialog gathers all invoices of the order.
      run: () => openPurchaseInvoice(order.purchaseOrderId),
    },
    reinstates && reinstate,
    isAllReceived &&
      poReturnableLines(order).length > 0 && {
        label: lang('Correct receipt', 'Sahihisha mapokezi'),
        icon: PackageCheck,
        // Needs goods that can still be returned; an order received in full without any gets no
        // correction.
        run: () => receivePO(order),
      },
  ]);
}

/** What can be done with an order as it stands, the next step first. */
export function orderActions(order: PurchaseOrder, onTrashed?: () => void): Action[] {
  const isCancelled = order.status === 'cancelled';
  // Moving to the trash takes the right to remove orders and an order that has not reached the
  // books.
  const isRemovable = canRemovePO() && !isInTheBooks(order);
  // Cancelling reaches further than the trash: a partly received order, say 4 of 10 units, may be
  // cancelled even when it is in the books. The right to remove is needed either way.
  const isCancellable = isRemovable || (canRemovePO() && isPartlyReceived(order));
  return present<Action>([
    ...nextSteps(order),
    { label: WORDS.print(), icon: Printer, run: () => printPurchaseOrder(order) },
    !!order.receivedAt && { label: lang('Print GRN', 'Chapisha GRN'), icon: Printer, run: () => printGRN(order) },
    !isCancelled && {
      label: lang('Send to supplier', 'Tuma kwa msambazaji'),
      icon: Send,
      run: () => sendPOToSupplier(order),
    },
    { label: lang('Clone', 'Nakili'), icon: Copy, run: () => clonePO(order) },
    isCancellable &&
      !isCancelled && {
        label: lang('Cancel order', 'Ghairi oda'),
        icon: Ban,
        danger: true,
        run: () => cancelPO(order),
      },
    isRemovable && {
      label: lang('Move to Trash', 'Hamishia Tupioni'),
      icon: Trash2,
      danger: true,
      // The callback runs only after the deletion has gone through. If it did not, the caller is
      // not told that the order is gone.
      run: async () => (await deletePO(order)) && onTrashed?.(),
    },
  ]);
}
