/*
 * Checks the parsing of pasted items, the counting of orders and the sharing out of material cost
 * on small hand-made inputs.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '#contract/durations.ts';
import { parsePastedItems } from '../forms/form-details.ts';
import { countOrders } from './orders/order-terms.ts';
import { smartRatios } from './products/sale-lines.ts';

test('pasted lines become items, whatever parts them', () => {
  // The blank line and the nameless one are dropped. Salt has no unit and gets an empty one, while
  // "some" is no number and gives null.
  expect(parsePastedItems('Sugar, 25, kg\r\n  \nSalt;2\n, 4, kg\nYeast\tsome\tpack')).toEqual([
    { name: 'Sugar', qty: 25, unit: 'kg' },
    { name: 'Salt', qty: 2, unit: '' },
    { name: 'Yeast', qty: null, unit: 'pack' },
  ]);
});

test('orders are counted by any spelling of their status, and are due for twelve hours ahead', () => {
  const order = (status: string, hours: number) => {
    return {
      orderId: '',
      orderNumber: '',
      productName: '',
      createdAt: '',
      status,
      dueAt: new Date(hours * HOUR_MS).toISOString(),
    };
  };
  const orders = [order('IN_PROGRESS', 13), order('open', -1), order('on-hold', 12), order('closed', 3)];
  // With the time at 0, the order an hour late and the one at exactly 12 are due; 13 is too far
  // ahead and the closed one is left out.
  expect(countOrders(orders, 0)).toEqual({ active: 2, blocked: 1, dueSoon: 2 });
});

test('the eight best sellers carry the whole cost of materials', () => {
  const sales = [30, 10, 10, 10, 1, 5, 5, 5, 5].map((qty, place) => ({
    name: `P${place}`,
    qty,
    count: 1,
    paid: 0,
    revenue: 0,
    day: '',
  }));
  const ratios = smartRatios(sales, 160_000);
  expect(ratios).toHaveLength(8);
  // Without P4, which sold 1, the quantities add up to 80, so 160,000 / 80 = 2000 a unit and 30
  // units carry 60,000.
  expect(ratios[0]).toEqual({ name: 'P0', qty: 30, cost: 60_000, perUnit: 2000 });
});
