/*
 * Checks the month a payslip names, the label of its pension line and the gross that a salary
 * letter quotes.
 */
import { expect, test } from 'vitest';
import { monthlyGross } from './letters/open-letter.ts';
import { payPeriod, payslipModel } from './payslip-model.ts';

// The period is preferred to the pay date, and one that does not begin with year and month is
// shown as it stands.
test.for([
  { period: '2026-12', payDate: undefined, month: 'December 2026' },
  { period: undefined, payDate: '2026-11-28', month: 'November 2026' },
  { period: 'Mid-December 2026', payDate: undefined, month: 'Mid-December 2026' },
])('a payslip names its month: $month', ({ period, payDate, month }) => {
  expect(payPeriod({ period, payDate, status: 'paid', payslip: {} })).toBe(month);
});

// 60,000 is a tenth of 600,000, so the rate is named; 30,000 is not, so the label leaves it out.
test.each([
  [60_000, 'NSSF (Pension 10%)'],
  [30_000, 'NSSF (Pension)'],
])('a pension of %d on 600,000 is called %s', (nssfAmount, label) => {
  const { deductions } = payslipModel({ status: 'paid', payslip: { grossPay: 600_000, nssfAmount } }, {}, {});
  expect(deductions).toContainEqual({ label, amount: nssfAmount });
});

// For 20 of 31 days, 620,000 × 20 / 31 gives the 400,000 of base pay; the other 80,000 of the
// gross is left whole.
test.each([
  ['a whole month', { grossPay: 700_000, baseSalary: 620_000 }, 700_000],
  ['20 of 31 days', { grossPay: 480_000, baseSalary: 400_000 }, 700_000],
  ['three days off the allowances', { grossPay: 560_000, baseSalary: 620_000, allowanceAmount: -60_000 }, 620_000],
  ['a payslip without its salary', { grossPay: 480_000 }, 480_000],
  ['no payslip', undefined, undefined],
])('the salary that a letter confirms after %s', (_case, payslip, gross) => {
  const employee = { employeeId: '1', employeeNumber: '1', fullName: 'Asha', status: 'active', baseSalary: 620_000 };
  expect(monthlyGross(employee, payslip && { status: 'paid', payslip })).toBe(gross);
});
