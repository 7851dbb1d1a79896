/*
 * Moves a purchase order through its life: approval, sending, cancelling, the Trash and final
 * removal. Each change first checks the order's state, then goes through changeOrder or auditOrder
 * with a word for what was done. Trashing passes the check on recorded goods and invoices, and so
 * does cancelling unless the order is partly received. Purging a live order trashes it first, so
 * that check covers it too.
 */
import { now } from '#contract/clock.ts';
import { isInTheBooks, isPartlyReceived } from '#contract/procurement/order-progress.ts';
import { removeAttachments } from '#server/accounting/documents/attachments-area.ts';
import { getInScope, isInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { presentOrder } from './order-standing.ts';
import { type OrderRecord, purchaseOrders } from './procurement-records.ts';
import { auditOrder, changeOrder } from './save-order.ts';

/**
 * The order is presented first because invoiced quantities and payments are worked out from its
 * bills, not read from the stored record.
 */
function requireOutsideBooks(context: MemberContext, order: OrderRecord): void {
  if (isInTheBooks(presentOrder(context, order))) {
    refuse(409, 'order_in_use', [
      'Goods or invoices have been recorded against this order.',
      'Bidhaa au ankara zimesharekodiwa kwenye oda hii.',
    ]);
  }
}

/**
 * A trashed order outside the member's scope comes back as undefined, just like one that is not
 * there, so callers go on to treat the id as a live order's.
 */
function findTrashed(context: MemberContext, id: string): OrderRecord | undefined {
  const order = purchaseOrders.findInTrash(context, id);
  return order && isInScope(context.member, order) ? order : undefined;
}

export function approveOrder(context: MemberContext, order: OrderRecord): OrderRecord {
  if (order.status !== 'draft')
    refuse(409, 'order_not_draft', [
      'Only a draft order can be approved.',
      'Ni rasimu ya oda pekee inayoweza kuidhinishwa.',
    ]);
  return changeOrder(context, order, 'approved', { status: 'approved', approvedByUserId: context.userId });
}

/** Sending a draft places it. An order that goods have come for may be sent again, and keeps its status. */
export function markOrderSent(context: MemberContext, order: OrderRecord): OrderRecord {
  if (order.status === 'cancelled')
    refuse(409, 'order_cancelled', ['A cancelled order cannot be sent.', 'Oda iliyoghairiwa haiwezi kutumwa.']);
  return changeOrder(context, order, 'sent', {
    lastSentAt: now().toISOString(),
    ...(!order.receivedAt && { status: 'sent' }),
  });
}

export function cancelOrder(context: MemberContext, order: OrderRecord): OrderRecord {
  // This guard also protects statusBeforeCancel: a second cancel would store 'cancelled' there,
  // and reinstating would then have no earlier status to return to.
  if (order.status === 'cancelled')
    refuse(409, 'order_cancelled', ['This order is already cancelled.', 'Oda hii imeshaghairiwa.']);
  if (!isPartlyReceived(order)) requireOutsideBooks(context, order);
  return changeOrder(context, order, 'cancelled', { status: 'cancelled', statusBeforeCancel: order.status });
}

/** Takes an order out of the Trash and, when asked to reinstate it, gives a cancelled one its earlier status. */
export function restoreOrder(context: MemberContext, id: string, reinstate: boolean): OrderRecord {
  // An id that is not in the Trash skips this step, so a cancelled order that was never trashed
  // can be reinstated by the same call.
  if (findTrashed(context, id)) auditOrder(context, purchaseOrders.restore(context, id), 'restored');
  const order = getInScope(context, purchaseOrders, id);
  if (!reinstate || order.status !== 'cancelled') return order;
  return changeOrder(context, order, 'reinstated', { status: order.statusBeforeCancel ?? 'draft' });
}

export function trashOrder(context: MemberContext, id: string): OrderRecord {
  requireOutsideBooks(context, getInScope(context, purchaseOrders, id));
  return auditOrder(context, purchaseOrders.trash(context, id), 'deleted');
}

export function purgeOrder(context: MemberContext, id: string): void {
  // An order already in the Trash is not checked against the books again. A live one goes through
  // trashOrder, which logs 'deleted' before 'purged' is logged. The record is removed last, after
  // its attachments.
  auditOrder(context, findTrashed(context, id) ?? trashOrder(context, id), 'purged');
  removeAttachments(context, `po-${id}`);
  purchaseOrders.remove(context, id);
}
