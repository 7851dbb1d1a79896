/*
 * Pins down the rules by which bills and invoices count as settled, and by which a document counts
 * as staff pay.
 */
import { expect, test } from 'vitest';
import { isEmployeeExpenseDoc } from './invoice-rows.ts';
import { documentSettlement, invoiceSettlement } from './settlement.ts';

// Only the fields named in a case are compared. The second case has a total of 0 and 10 paid: it
// stays partially paid, because being paid in full by amount needs a total above zero.
test.each([
  ['partially_paid', 500, 500, 0, { balance: 0, status: 'paid' }],
  ['received', 0, 10, 0, { balance: 0, status: 'partially_paid' }],
  ['draft', 500, 0, 0, { balance: 500, status: 'draft' }],
  ['draft', 500, 200, 0, { balance: 300, status: 'partially_paid' }],
  ['overdue', 500, 0, 0, { balance: 500, status: 'unpaid' }],
  ['partially_paid', 500, 0, 200, { paid: 0, balance: 300 }],
  ['paid', 500, 0, 500, { paid: 0, balance: 0, status: 'credited' }],
] as const)(
  'a %s bill of %i with %i paid and %i credited',
  (status, totalAmount, paidAmount, creditedAmount, expected) => {
    expect(documentSettlement({ status, totalAmount, paidAmount, creditedAmount })).toMatchObject(expected);
  },
);

// 400 in cash and 50 withheld make 450 paid, which leaves 50 of 500.
test('withheld tax settles a purchase invoice as cash does', () => {
  const invoice = {
    totalAmount: 500,
    amountPaid: 400,
    withholdingTaxPaid: 50,
    paymentStatus: 'partially_paid',
  } as const;
  expect(invoiceSettlement(invoice)).toMatchObject({ paid: 450, balance: 50 });
});

// The cases come in near pairs, so that a looser match on names or categories would fail:
// "Salaried consultant" must not pass for salaries.
test.each([
  [{ customerName: 'Staff payroll May' }, true],
  [{ customerName: 'Payroll services Ltd' }, false],
  [{ lines: [{ category: 'Wages & salaries' }] }, true],
  [{ category: 'Salaried consultant' }, false],
  [{ sourceRecordType: 'expense_claim' }, true],
])('%j is an employee expense: %s', (document, expected) => {
  expect(isEmployeeExpenseDoc(document)).toBe(expected);
});
