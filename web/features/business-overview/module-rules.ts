import type { CashFlow } from '#contract/ledger/statements.ts';
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import type { PurchaseOrder } from './overview-sources.ts';

const SPENT = new Set(['paid', 'completed', 'fully_received']);
const CLOSED = new Set(['completed', 'cancelled', 'voided', 'paid']);

export function cashMovement({ operating, investing, financing, netChange }: CashFlow) {
  // Some servers give the total alone.
  const operations = operating.lines.length > 0 ? operating.lines.map((line) => line.amount) : [operating.total];
  const amounts = [...operations, investing.total, financing.total];
  const inflow = sumBy(amounts, (amount) => Math.max(amount, 0));
  const outflow = sumBy(amounts, (amount) => Math.max(-amount, 0));
  return { inflow, outflow, net: netChange || inflow - outflow };
}

/** A fully received order is spent, and open until it is paid. */
export function purchasing(orders: readonly PurchaseOrder[]) {
  const statusOf = (order: PurchaseOrder) => order.status?.toLowerCase() ?? '';
  return {
    open: sumBy(orders, (order) => (CLOSED.has(statusOf(order)) ? 0 : (order.count ?? 1))),
    spend: sumBy(orders, (order) => (SPENT.has(statusOf(order)) ? order.amount : 0)),
    suppliers: new Set(orders.map((order) => order.vendorName).filter(Boolean)).size,
  };
}

/** A receipt that is neither waiting nor failed counts as issued. */
export function receiptStates(statuses: readonly string[]) {
  const count = (...wanted: string[]) => statuses.filter((status) => wanted.includes(status.toLowerCase())).length;
  const [pending, failed] = [count('pending', 'queued'), count('failed', 'error')];
  const issued = statuses.length - pending - failed;
  return {
    issued,
    pending,
    failed,
    rate: statuses.length > 0 ? `${wholePercentOf(issued, statuses.length)}%` : '—',
  };
}
