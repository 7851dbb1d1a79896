/*
 * Checks how raw orders become rows and how those rows are counted, mostly by running `toOrderRow`
 * first and the figures after it.
 */
import { expect, test } from 'vitest';
import { toOrderRow } from '../orders/order-row.ts';
import { conversionRate, dailySeries, monthlySeries } from './store-figures.ts';

// Quantities may be text; lines without any count one each; unreadable text counts none.
test.each([
  ['[{"quantity":2},{"quantity":"3"}]', 5],
  [[{}, {}], 2],
  ['not a list', 0],
])('the items %j count as %i', (items, count) => expect(toOrderRow({ items }).itemCount).toBe(count));

test('every order is counted on its day in East Africa, and only a paid one earns', () => {
  // 22:00 UTC on 28 February is already 1 March in East Africa, so the 9000 falls in March. The
  // third order earns 0 because `total_amount` wins over `total` even when zero. The undated order
  // lands in no month.
  const orders = [
    { created_at: '2026-02-28T22:00:00Z', total_amount: 9000, payment_status: 'paid' },
    { createdAt: '2026-03-01T09:00:00Z', total: 4000 },
    { created_at: '2026-02-10T09:00:00Z', total_amount: 0, total: 5000, paymentStatus: 'paid' },
    { total: 1 },
    { createdAt: '2026-03-01T10:00:00Z', total: 7000, status: 'cancelled' },
  ].map(toOrderRow);
  expect(monthlySeries(orders, '2026-03-01')).toMatchObject({
    revenue: [0, 0, 0, 0, 0, 9000],
    counts: [0, 0, 0, 0, 1, 2],
  });
  expect(dailySeries(orders, '2026-03-01').counts.at(-1)).toBe(2);
});

test('a customer who orders again does not raise the conversion rate', () => {
  // Three distinct buyers: 3 of 8 is 37.5%, and against 2 customers they are capped at 2.
  const orders = ['ann', 'ann', 'ben', 'cleo'].map((customer_id) => toOrderRow({ customer_id }));
  expect([8, 2, 0].map((customers) => conversionRate(orders, customers))).toEqual(['37.5%', '100.0%', '—']);
});
