/*
 * Gives the demo staff a year of payroll, some leave and a few absences. Everything is dated
 * relative to today, and runs and leave requests are made under a clock set back to the day they
 * would have happened. The staff demo must come first, since people are picked by job title or by
 * their place in the employee list.
 */
import { addDays, addMonths, endOfMonth, startOfDay, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import type { LeaveType } from '#contract/hr-payroll/leave.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { createRun, payRun, processRun } from '../payroll/payroll-runs.ts';
import { employees } from '../people/employees.ts';
import { markAttendance } from '../time/attendance.ts';
import { approveLeave, requestLeave } from '../time/leave.ts';
import { staffDemo } from './staff-demo.ts';

/** The number is the employee's place in the staff list. */
const LEAVE: [
  employee: number,
  type: LeaveType,
  startsInDays: number,
  days: number,
  reason: string,
  isApproved: boolean,
][] = [
  [0, 'annual', -75, 7, 'Family visit in Moshi', true],
  [7, 'annual', -16, 10, 'Harvest at home', true],
  [5, 'sick', -9, 3, 'Malaria', true],
  [6, 'annual', 2, 4, 'End of term with the children', true],
  [3, 'annual', 12, 5, "Sister's wedding in Tanga", false],
  [9, 'compassionate', 4, 3, 'Funeral in Morogoro', false],
];

const midnightOf = (day: string) => new Date(startOfDay(day));

function runPayrolls({ context }: DemoCompany): void {
  const drivers = employees.list(context, { jobTitle: 'Driver' });
  // Goes from the oldest month to the present one, twelve runs in all.
  for (let monthsAgo = 11; monthsAgo >= 0; monthsAgo -= 1) {
    const day = addMonths(today(), -monthsAgo);
    // Overtime cycles through three amounts so that the months differ: 11 months ago gives 11 % 3
    // + 1 = 3, so 45,000, then 30,000, then 15,000.
    const adjustments = drivers.map(({ employeeId }) => ({
      employeeId,
      allowanceAmount: 60_000,
      overtimeAmount: 15_000 * ((monthsAgo % 3) + 1),
      deductionAmount: 0,
    }));
    const prepare = () => processRun(context, createRun(context, { month: day.slice(0, 7), adjustments }));
    const run = asOf(midnightOf(day), prepare);
    const payDate = endOfMonth(day);
    // The present month is processed but left unpaid, because its pay date, the end of the month,
    // may still lie ahead.
    if (monthsAgo > 0) asOf(midnightOf(payDate), () => payRun(context, run, run.totalNetPay, payDate));
  }
}

export const payAndTimeDemo = defineDemo({
  name: 'hr-pay-and-time',
  needs: [staffDemo],
  fill(company) {
    const { context } = company;
    const staff = employees.list(context);
    runPayrolls(company);

    for (const [place, leaveType, startsInDays, days, reason, isApproved] of LEAVE) {
      const employee = staff[place];
      const startDate = addDays(today(), startsInDays);
      // A place beyond the end of the staff list is skipped.
      if (!employee) continue;
      // Both ends count as leave, hence the minus one: 7 days starting 75 days ago end 69 days
      // ago.
      const asked = { leaveType, reason, startDate, endDate: addDays(startDate, days - 1) };
      // Past leave is asked for three days before it starts, so a start 16 days ago is requested
      // 19 days ago. For leave still to come the minimum is 0, which puts the request three days
      // ago.
      const request = asOf(midnightOf(addDays(today(), Math.min(startsInDays, 0) - 3)), () =>
        requestLeave(context, employee, asked),
      );
      if (isApproved) approveLeave(context, request, {});
    }

    // After the slice the places restart at 0. The fourth employee is absent yesterday, the fifth
    // has a half day three days ago, and so on two days further back each time, alternating
    // between the two kinds.
    for (const [place, { employeeId }] of staff.slice(3).entries()) {
      const absence =
        place % 2 ? ({ status: 'half', notes: 'Clinic visit' } as const) : ({ status: 'absent' } as const);
      markAttendance(context, { employeeId, date: addDays(today(), -1 - place * 2), ...absence });
    }
  },
});
