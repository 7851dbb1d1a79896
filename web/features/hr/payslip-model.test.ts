import { expect, test } from 'vitest';
import { payPeriod, payslipModel } from './payslip-model.ts';

test.for([
  { period: '2026-12', payDate: undefined, month: 'December 2026' },
  { period: undefined, payDate: '2026-11-28', month: 'November 2026' },
  { period: 'Mid-December 2026', payDate: undefined, month: 'Mid-December 2026' },
])('a payslip names its month: $month', ({ period, payDate, month }) => {
  expect(payPeriod({ period, payDate, status: 'paid', payslip: {} })).toBe(month);
});

test.each([
  [60_000, 'NSSF (Pension 10%)'],
  [30_000, 'NSSF (Pension)'],
])('a pension of %d on 600,000 is called %s', (nssfAmount, label) => {
  const { deductions } = payslipModel({ status: 'paid', payslip: { grossPay: 600_000, nssfAmount } }, {}, {});
  expect(deductions).toContainEqual({ label, amount: nssfAmount });
});
