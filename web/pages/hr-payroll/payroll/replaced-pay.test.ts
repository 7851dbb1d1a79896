/*
 * Checks which differences between two runs get named, and which cancelled run counts as having
 * paid a month.
 */
import { expect, test } from 'vitest';
import { changesSince, paidBefore } from './replaced-pay.ts';

/**
 * The name doubles as the id, by which the two runs' payslips are matched.
 */
const slip = (employeeName: string, netPay: number, branchId?: string) => ({
  employeeId: employeeName,
  employeeName,
  netPay,
  branchId,
});

test('a corrected run names whoever it pays otherwise, and nobody else', () => {
  const run = { payrollRunId: 'run', payrollRunNumber: 'PAY-2025-0001', status: 'cancelled' } as const;
  const former = {
    ...run,
    payslips: [slip('Asha', 500, 'a'), slip('Juma', 500, 'a'), slip('Neema', 500), slip('Ali', 500)],
  };
  // Neema had no branch before, so gaining one is no move. Ali has no payslip here and counts as
  // paid 0.
  const next = { ...run, payslips: [slip('Asha', 600, 'a'), slip('Juma', 500, 'b'), slip('Neema', 500, 'b')] };
  expect(changesSince(former, next)).toContain(
    ': Asha (TSh 600, was TSh 500); Juma (another branch); Ali (TSh 0, was TSh 500). ',
  );
  expect(changesSince(former, former)).toBe('');
});

test('the run that has paid a month in full is told of, also after one that was cancelled half paid', () => {
  const run = { payrollRunId: 'run', periodStart: '2025-12-01', status: 'cancelled' } as const;
  const paid = { ...run, paidAmount: 516_000, payDate: '2025-12-31' };
  const begun = { ...run, paidAmount: 20_000 };
  const otherMonth = { ...paid, periodStart: '2025-11-01' };
  // `begun` stands before `paid` in the list, so a pay date has to outrank the order.
  expect(paidBefore(run, [run, begun, paid, otherMonth])).toBe(paid);
  expect(paidBefore(run, [run, begun, otherMonth])).toBe(begun);
  expect(paidBefore(run, [run, otherMonth])).toBeUndefined();
});
