import { addDays, daysBetween, endOfMonth, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import type { Employee } from './employee.ts';
import type { LeaveRequest } from './leave.ts';

/** An employee whose `baseSalary` is what one month earned them. */
export interface PaidEmployee extends Employee {
  daysPaid: number;
  daysOfMonth: number;
}

type Leave = Pick<LeaveRequest, 'employeeId' | 'leaveType' | 'status' | 'startDate' | 'days'>;

/** Payroll for a month pays leavers whose contract ended by then, or has ended since. */
const latestEnd = (month: string) => {
  const monthEnd = endOfMonth(`${month}-01`);
  return today() > monthEnd ? today() : monthEnd;
};

export const hasLeft = ({ status }: Pick<Employee, 'status'>) => status === 'terminated' || status === 'inactive';

/**
 * Whoever left before the end of a contract keeps that end until their last day at work takes its place. Nobody can tell
 * before then up to which day they are paid.
 */
export const lacksLastDay = (employee: Pick<Employee, 'status' | 'contractEndDate'>, month: string) =>
  hasLeft(employee) && (employee.contractEndDate ?? '') > latestEnd(month);

/** Who belongs to the staff in a month, but has a status that payroll leaves out, such as "suspended". */
export const isHeldBack = ({ status, hiredAt = '' }: Pick<Employee, 'status' | 'hiredAt'>, month: string) =>
  status !== 'active' && !hasLeft({ status }) && hiredAt <= endOfMonth(`${month}-01`);

/**
 * Whose contract ended within a month that is paid only up to then, though their status says that they are still at work.
 */
export const outlastsContract = (employee: Pick<Employee, 'status' | 'hiredAt' | 'contractEndDate'>, month: string) => {
  const { status, hiredAt = '', contractEndDate = '' } = employee;
  const isWithin = contractEndDate >= `${month}-01` && contractEndDate < endOfMonth(`${month}-01`);
  return status === 'active' && isWithin && contractEndDate >= hiredAt && contractEndDate < today();
};

/**
 * Who works in a month: the active staff, and the leavers whose contract ended in it. A month that is paid late, or
 * once more, also has those who have left since. The days before the first one at work, those after the end of a
 * contract and those of unpaid leave are not paid: 620,000 for 20 of 31 days is 400,000. Days are calendar days, as
 * leave is counted.
 */
export function paidIn(month: string, staff: readonly Employee[], leave: readonly Leave[]): PaidEmployee[] {
  const monthStart = `${month}-01`;
  const monthEnd = endOfMonth(monthStart);
  const daysOfMonth = daysBetween(monthStart, monthEnd) + 1;
  const lastEnd = latestEnd(month);
  const worked = ({ status, contractEndDate = '' }: Employee) =>
    status === 'active' || (contractEndDate >= monthStart && contractEndDate <= lastEnd);
  const unpaidLeave = leave.filter(({ leaveType, status }) => leaveType === 'unpaid' && status === 'approved');

  return staff
    .filter((employee) => worked(employee) && (employee.hiredAt ?? '') <= monthEnd)
    .map((employee) => {
      const { employeeId, baseSalary, hiredAt = '', contractEndDate = '' } = employee;
      const firstDay = hiredAt > monthStart ? hiredAt : monthStart;
      // Whoever is still at work after a contract that ended in an earlier month has stayed on.
      const lastDay = contractEndDate >= firstDay && contractEndDate < monthEnd ? contractEndDate : monthEnd;
      const daysWithin = (start: string, end: string) =>
        Math.max(0, daysBetween(start > firstDay ? start : firstDay, end < lastDay ? end : lastDay) + 1);
      const onLeave = unpaidLeave.filter((request) => request.employeeId === employeeId);
      const daysPaid =
        daysWithin(firstDay, monthEnd) -
        sumBy(onLeave, ({ startDate, days }) => daysWithin(startDate, addDays(startDate, days - 1)));
      const earned = daysPaid === daysOfMonth ? baseSalary : Math.round((baseSalary * daysPaid) / daysOfMonth);
      return { ...employee, baseSalary: earned, daysPaid, daysOfMonth };
    });
}
