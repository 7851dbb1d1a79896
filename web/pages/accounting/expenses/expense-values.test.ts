/*
 * Checks that changing the amount of a stored expense works out a new unit price and drops the
 * total the server had given.
 */
import { expect, test } from 'vitest';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { expenseInputOf, expenseValues } from './expense-values.ts';

test('a corrected line is sent without its former totals', () => {
  const line = { description: 'Fuel', quantity: 1, unitPrice: 1000, taxRate: 0.18, accountCode: '6100' };
  const expense = documentFrom({ invoiceId: 'e', documentType: 'expense', lines: [{ ...line, lineTotal: 1180 }] });
  // The new amount includes 18% tax: 2360 / 1.18 / 1 gives the unit price of 2000.
  const { lines } = expenseInputOf({ ...expenseValues(expense), amount: 2360 }, expense);
  expect(lines).toEqual([{ ...line, unitPrice: 2000 }]);
});
