/*
 * Checks the open quantities and the money owed on an order, with one table for each. Every row
 * starts from the single line of `orderOf` and overrides only what its case needs.
 */
import { expect, test } from 'vitest';
import { poInvoiceableLines, poPayable, poRemainingLines, remainingOnOrder } from './order-progress.ts';
import type { OrderLine } from './purchase-order.ts';

/**
 * 2.5 × 200 with 18% tax gives the 590 of `lineTotal`. `totalAmount` is 0, so the order's total
 * has to come from its lines.
 */
function orderOf(line: Partial<OrderLine>) {
  const named = { purchaseOrderLineId: 'line', itemName: 'Nails', description: 'Nails' };
  const figures = { quantityOrdered: 2.5, quantityReceived: 0, unitCost: 200, taxRate: 0.18, lineTotal: 590 };
  return { totalAmount: 0, lines: [{ ...named, ...figures, ...line }] };
}

// In the last row 2.5 − 2.4996 leaves 0.0004, which rounds to 0 and drops the line.
test.each([
  ['goods that have not come', { itemId: 'nails' }, [2.5], []],
  ['goods partly come and invoiced', { itemId: 'nails', quantityReceived: 2.2, quantityInvoiced: 1.1 }, [0.3], [1.1]],
  ['a one-off line', {}, [2.5], [2.5]],
  ['less than half a thousandth', { quantityReceived: 2.4996, quantityInvoiced: 2.4996 }, [], []],
])('what is open on %s', (_name, line, toReceive, toInvoice) => {
  expect(poRemainingLines(orderOf(line)).map(({ open }) => open)).toEqual(toReceive);
  expect(poInvoiceableLines(orderOf(line)).map(({ open }) => open)).toEqual(toInvoice);
});

// Once all is invoiced at 500, paying 200 leaves 300, not 590 − 200 = 390.
test.each([
  ['nothing invoiced yet', { invoicedAmount: 0 }, 0, 590],
  ['an older order without invoices', {}, 590, 590],
  ['tax withheld', { invoicedAmount: 590, withholdingTaxAmount: 25, amountPaid: 500 }, 65, 65],
  [
    'all of it invoiced at a lower price',
    { ...orderOf({ quantityInvoiced: 2.5 }), invoicedAmount: 500, amountPaid: 200 },
    300,
    300,
  ],
  ['settled at a lower price', { invoicedAmount: 500, amountPaid: 500, paymentStatus: 'paid' as const }, 0, 0],
])('what is owed and what remains with %s', (_name, money, balance, remaining) => {
  const order = { ...orderOf({}), ...money };
  expect([poPayable(order).balance, remainingOnOrder(order)]).toEqual([balance, remaining]);
});
