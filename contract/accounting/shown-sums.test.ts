/*
 * Checks that rounded amounts on show still add up, and that typing a rounded debt pays the exact
 * one.
 */
import { expect, test } from 'vitest';
import { exactPayment, shownSettlement, shownTotals } from './shown-sums.ts';

test('what is shown adds up, in whole shillings or in cents', () => {
  // In shillings the tax is what remains, 1183 - 1002 = 181, though 180.43 alone would round to
  // 180.
  const totals = { subtotalAmount: 1002.4, taxAmount: 180.43, totalAmount: 1182.83 };
  expect(shownTotals(totals, 'TZS')).toEqual({ subtotalAmount: 1002, taxAmount: 181, totalAmount: 1183 });
  expect(shownTotals(totals, 'USD')).toEqual(totals);
  // Likewise 101 - 50 gives 51 paid, though 50.3 alone would round to 50.
  const invoice = { totalAmount: 100.5, paidAmount: 50.3, creditedAmount: 0, outstandingAmount: 50.2 };
  expect(shownSettlement(invoice, 'TZS')).toMatchObject({ totalAmount: 101, paidAmount: 51, outstandingAmount: 50 });
  const returned = { totalAmount: 118_000, paidAmount: 118_000, creditedAmount: 118_000, outstandingAmount: 0 };
  expect(shownSettlement(returned, 'TZS')).toEqual({ ...returned, heldAmount: 118_000 });
});

// 78,666.67 shows as 78,667, so typing that settles it exactly; 78,666 is another sum and stays as
// typed. Dollars show cents, so 79 is not taken for 78.67.
test.each([
  [78_667, 78_666.67, 'TZS', 78_666.67],
  [78_666, 78_666.4, 'TZS', 78_666.4],
  [78_666, 78_666.67, 'TZS', 78_666],
  [79, 78.67, 'USD', 79],
])('%d typed where %d %s is owed pays %d', (typed, owed, currency, paid) => {
  expect(exactPayment(typed, owed, currency)).toBe(paid);
});
