import { roundQuantity } from '../inventory/stock.ts';
import { roundMoney, sumBy } from '../money.ts';
import type { OrderLine, PurchaseOrder } from './purchase-order.ts';

type Lines = Pick<PurchaseOrder, 'lines'> & Partial<Pick<PurchaseOrder, 'status'>>;
type Money = Lines &
  Pick<PurchaseOrder, 'totalAmount' | 'invoicedAmount' | 'withholdingTaxAmount' | 'amountPaid' | 'paymentStatus'>;

/** A line with how much of it is still to be received, or to be invoiced. */
export type OpenLine = OrderLine & { open: number };

function openLines({ lines }: Lines, left: (line: OrderLine) => number): OpenLine[] {
  return lines.map((line) => ({ ...line, open: roundQuantity(left(line)) })).filter(({ open }) => open > 0);
}

export function invoicedQty(line: OrderLine): number {
  return line.quantityInvoiced ?? 0;
}

/** Once goods or an invoice stand in the books, their order cannot be deleted, and only its rest can be cancelled. */
export function isInTheBooks({ lines }: Lines): boolean {
  return lines.some((line) => line.quantityReceived > 0 || invoicedQty(line) > 0);
}

/** Something had come when the order was cancelled, so only its rest was given up. */
function isCutShort(order: Lines): boolean {
  return order.status === 'cancelled' && isInTheBooks(order);
}

/** What the order is for: all that was ordered, or once its rest was given up, what came or was invoiced. */
export function wantedQty(order: Lines, line: OrderLine): number {
  return isCutShort(order) ? Math.max(line.quantityReceived, invoicedQty(line)) : line.quantityOrdered;
}

export function poRemainingLines(order: Lines): OpenLine[] {
  return isCutShort(order) ? [] : openLines(order, (line) => line.quantityOrdered - line.quantityReceived);
}

/** What was received by mistake can be taken back until it is invoiced. */
export function poReturnableLines(order: Lines): OpenLine[] {
  return openLines(order, (line) => line.quantityReceived - invoicedQty(line));
}

/**
 * The three-way match: an inventory line is invoiced as far as it was received, a one-off line as far as ordered, since
 * the transport of a short delivery is owed as well.
 */
export function poInvoiceableLines(order: Lines): OpenLine[] {
  return openLines(order, (line) => (line.itemId ? line.quantityReceived : line.quantityOrdered) - invoicedQty(line));
}

/** Goods and invoices are taken only against an order that has been placed. */
export function isPlaced(order: Lines): boolean {
  return order.status !== 'draft' && (order.status !== 'cancelled' || isCutShort(order));
}

/** A short delivery: what came stays, and the rest of the order can be given up. */
export function isPartlyReceived(order: Lines): boolean {
  return order.lines.some((line) => line.quantityReceived > 0) && poRemainingLines(order).length > 0;
}

export function orderTotal({ totalAmount, lines }: Money): number {
  return totalAmount || sumBy(lines, (line) => line.lineTotal ?? line.quantityOrdered * line.unitCost);
}

function worthOf({ lines }: Lines, quantityOf: (line: OrderLine) => number): number {
  return roundMoney(sumBy(lines, (line) => (line.lineTotal * quantityOf(line)) / line.quantityOrdered));
}

/** What is still to come of it. */
export function valueToCome(order: Money): number {
  const isWhole = order.lines.every((line) => line.quantityReceived === 0);
  const total = orderTotal(order);
  return isWhole
    ? total
    : worthOf({ lines: poRemainingLines(order) }, (line) => line.quantityOrdered - line.quantityReceived);
}

/** What the supplier is owed now: invoiced 590 with 25 withheld and 500 paid leaves 65. */
export function poPayable(order: Money) {
  const standard = order.invoicedAmount != null;
  const gross = order.invoicedAmount ?? orderTotal(order);
  const wht = standard ? (order.withholdingTaxAmount ?? 0) : 0;
  const net = roundMoney(gross - wht);
  const paid = order.amountPaid ?? 0;
  return { standard, gross, wht, net, paid, balance: Math.max(roundMoney(net - paid), 0) };
}

/** What is left of the whole order, invoiced or not. Withheld tax never goes to the supplier. */
export function remainingOnOrder(order: Money): number {
  if (order.paymentStatus === 'paid') return 0;
  const { standard, wht, paid, balance } = poPayable(order);
  const isInvoiced = order.lines.length > 0 && order.lines.every((line) => invoicedQty(line) >= wantedQty(order, line));
  // From then on the supplier's own prices and credits count, not the order's.
  if (standard && isInvoiced) return balance;
  const total = isCutShort(order) ? worthOf(order, (line) => wantedQty(order, line)) : orderTotal(order);
  return Math.max(roundMoney(total - wht - paid), balance);
}
