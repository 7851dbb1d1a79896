/*
 * Checks who is paid for March 2026 and for how many days, with 31 days and a salary of 620,000,
 * so that each day is worth 20,000. Contract ends are compared with the real `today()`, which must
 * lie after the 2026 dates used here.
 */
import { expect, test } from 'vitest';
import { isHeldBack, lacksLastDay, outlastsContract, paidIn } from './earned-salary.ts';
import type { LeaveRequest } from './leave.ts';

const ASHA = { employeeId: 'asha', employeeNumber: '1', fullName: 'Asha', status: 'active', baseSalary: 620_000 };

/**
 * Approved and unpaid unless `change` says otherwise, since only such leave lowers the pay.
 */
const leave = (startDate: string, days: number, change: Partial<LeaveRequest> = {}) => ({
  employeeId: 'asha',
  leaveType: 'unpaid' as const,
  status: 'approved' as const,
  startDate,
  days,
  ...change,
});

// An active employee whose contract ended before March has stayed on and gets the full month.
test.each([
  ['2026-03-20', 20, 400_000],
  ['2026-02-28', 31, 620_000],
])('a contract until %s pays %d days of March', (contractEndDate, daysPaid, baseSalary) => {
  expect(paidIn('2026-03', [{ ...ASHA, contractEndDate }], [])).toMatchObject([{ daysPaid, baseSalary }]);
});

// A leaver needs an end between 1 March and `latestEnd`. The one of 10 April counts because that
// day has passed, and 2999 is the only end still to come.
test.each([
  ['2026-03-20', 20],
  ['2026-04-10', 31],
  ['2026-02-28', undefined],
  ['2999-12-31', undefined],
  [undefined, undefined],
])('who left with a contract until %s is paid %s days of March', (contractEndDate, daysPaid) => {
  const leaver = { ...ASHA, status: 'terminated', contractEndDate };
  expect(paidIn('2026-03', [leaver], [])[0]?.daysPaid).toBe(daysPaid);
  expect(lacksLastDay(leaver, '2026-03')).toBe(contractEndDate === '2999-12-31');
});

// Four days from 27 February leave two in March: 31 - 2 = 29 days, or 580,000. Someone away all
// month stays in the list with 0.
test.each([
  ['a whole month', undefined, [], 31, 620_000],
  ['hired on the first', '2026-03-01', [], 31, 620_000],
  ['hired on the 12th', '2026-03-12', [], 20, 400_000],
  ['a leave across two months', '2020-01-01', [leave('2026-02-27', 4)], 29, 580_000],
  [
    'a leave that is paid, not granted or a colleague’s',
    undefined,
    [
      leave('2026-03-02', 5, { leaveType: 'annual' }),
      leave('2026-03-09', 5, { status: 'pending' }),
      leave('2026-03-16', 5, { employeeId: 'juma' }),
    ],
    31,
    620_000,
  ],
  ['away all month', undefined, [leave('2026-02-20', 60)], 0, 0],
] as const)('%s', (_case, hiredAt, requests, daysPaid, baseSalary) => {
  expect(paidIn('2026-03', [{ ...ASHA, hiredAt }], requests)).toMatchObject([{ daysPaid, baseSalary }]);
  expect(paidIn('2026-03', [{ ...ASHA, hiredAt: '2026-04-01' }], requests)).toEqual([]);
});

// An end on 31 March cuts nothing off, and one before `hiredAt` belongs to an earlier employment.
test.each([
  ['2026-03-20', {}, true],
  ['2026-03-31', {}, false],
  ['2026-02-28', {}, false],
  ['2026-03-20', { status: 'terminated' }, false],
  ['2026-03-20', { hiredAt: '2026-03-25' }, false],
])('a contract until %s, with %j, is outlasted in March: %s', (contractEndDate, change, isOutlasted) => {
  expect(outlastsContract({ ...ASHA, contractEndDate, ...change }, '2026-03')).toBe(isOutlasted);
});

test('a suspended employee is not paid, and is told of', () => {
  // The end in 2999 keeps `paidIn` from taking them for a leaver, as it looks at dates for any
  // status but `active`.
  const suspended = { ...ASHA, status: 'suspended', contractEndDate: '2999-12-31' };
  expect(paidIn('2026-03', [suspended], [])).toEqual([]);
  const told = [suspended, ASHA, { ...ASHA, status: 'terminated' }, { ...suspended, hiredAt: '2026-04-01' }];
  expect(told.map((employee) => isHeldBack(employee, '2026-03'))).toEqual([true, false, false, false]);
});
