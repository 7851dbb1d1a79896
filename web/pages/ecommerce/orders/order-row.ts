/*
 * Turns a raw store order, whose fields come under several names, into the single row shape that
 * the store's screens use. `OrderRow` is inferred from `toOrderRow`, so a field added there
 * reaches the type by itself.
 */
import type { StoreOrder } from '#contract/ecommerce/records.ts';
import { sumBy, toAmount } from '#contract/money.ts';

export type OrderRow = ReturnType<typeof toOrderRow>;

type Lines = Extract<StoreOrder['items'], unknown[]>;

/**
 * Items arrive as a list or as JSON text. Broken JSON, null or anything that is not a list gives
 * no lines, so one bad order cannot fail the whole read.
 */
function linesOf({ items }: StoreOrder): Lines {
  try {
    const lines: Lines | null | undefined = typeof items === 'string' ? JSON.parse(items) : items;
    return Array.isArray(lines) ? lines : [];
  } catch {
    return [];
  }
}

export function toOrderRow(order: StoreOrder) {
  const lines = linesOf(order);
  // `??` keeps a real zero: `total_amount` 0 with `total` 5000 gives 0.
  const total = toAmount(order.total_amount ?? order.total);
  const paymentStatus = order.payment_status || order.paymentStatus || 'pending';
  return {
    id: order.order_id ?? '',
    customerId: order.customer_id || order.customerId || '',
    orderNumber: order.order_number || order.id || '—',
    customerName: order.customer_name || order.customerName || order.customer || '',
    goods: lines.map(({ title, name, quantity }) => ({ name: title || name || '', quantity: toAmount(quantity) })),
    services: order.services ?? [],
    itemCount: sumBy(lines, (line) => toAmount(line.quantity)) || lines.length,
    total,
    /** What the company has earned by it: nothing until it is paid, and less than its total once a part came back. */
    earned: paymentStatus === 'paid' ? toAmount(order.kept_amount ?? total) : 0,
    paymentStatus,
    status: order.order_status || order.status || 'pending',
    createdAt: order.created_at || order.createdAt,
  };
}
