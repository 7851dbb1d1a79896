import { inShillings, sumBy } from '#contract/money.ts';
import {
  isPlaced,
  poInvoiceableLines,
  poPayable,
  poReturnableLines,
  valueToCome,
} from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { formatMoney, formatNumber } from '#core/money.ts';

/** Placed, with goods still to come. */
export function isAwaited(order: PurchaseOrder): boolean {
  return isPlaced(order) && order.status !== 'fully_received' && order.status !== 'cancelled';
}

/** Goods have come, and their invoice has not. A one-off line of an order that was cancelled waits for none. */
export function isInvoiceDue(order: PurchaseOrder): boolean {
  const due = order.status === 'cancelled' ? poReturnableLines(order) : poInvoiceableLines(order);
  return isPlaced(order) && !!order.receivedAt && due.length > 0;
}

export function isOverdue(order: PurchaseOrder, today: string): boolean {
  const { expectedDeliveryDate: expected } = order;
  return isAwaited(order) && !!expected && expected < today;
}

/** Open orders are the drafts and those awaited. Amounts are in shillings, each at its order's own rate. */
export function orderFigures(orders: readonly PurchaseOrder[], today: string) {
  const totalOf = (some: readonly PurchaseOrder[], amountOf: (order: PurchaseOrder) => number) =>
    sumBy(some, (order) => inShillings(amountOf(order), order));
  const pending = orders.filter(({ status }) => status === 'draft');
  const open = [...pending, ...orders.filter(isAwaited)];
  return {
    open: open.length,
    pending: pending.length,
    overdue: open.filter((order) => isOverdue(order, today)).length,
    totalValue: totalOf(open, valueToCome),
    owed: totalOf(orders.filter(isPlaced), (order) => poPayable(order).balance),
  };
}

/** 2,600,000 is TSh 3M. Less than a million is told in full, for it would read as nothing. */
export function inMillions(shillings: number): string {
  if (shillings < 1_000_000) return formatMoney(shillings);
  return `TSh ${formatNumber(Math.round(shillings / 1_000_000))}M`;
}
