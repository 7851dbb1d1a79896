import { daysBetween, today } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { LeaveBalance, LeaveChanges, LeaveRequest, LeaveType } from '#contract/hr-payroll/leave.ts';
import { sumBy } from '#contract/money.ts';
import { auditChange } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { LEAVE_APPROVED, LEAVE_REQUESTED } from '../notifications/hr-notifications.ts';
import { notify, notifyEmployer } from '../notifications/send-notification.ts';
import { employees, ofEmployee } from '../people/employees.ts';

/** The legal minimum, in consecutive days: weekends and holidays inside a leave count. */
const ENTITLEMENT = { annual: 28, sick: 126 };
const LONGEST_LEAVE_DAYS = 366;

export const leaveRequests = defineCollection<LeaveRequest, 'leaveRequestId'>({
  name: 'hr-leave-requests',
  module: 'hr_payroll',
  noun: 'leave request',
  idField: 'leaveRequestId',
  indexes: ['employeeId'],
});

type Asked = Pick<LeaveRequest, 'leaveType' | 'startDate' | 'endDate' | 'reason'>;

function daysSpanned({ startDate, endDate }: Asked): number {
  const days = daysBetween(startDate, endDate) + 1;
  if (days < 1)
    refuse(400, 'end_before_start', [
      'The end date is before the start date.',
      'Tarehe ya kumaliza iko kabla ya kuanza.',
    ]);
  if (days > LONGEST_LEAVE_DAYS)
    refuse(400, 'leave_too_long', ['A leave cannot be longer than a year.', 'Likizo haiwezi kuzidi mwaka mmoja.']);
  return days;
}

function placeholders({ employeeName, days, startDate, endDate }: LeaveRequest) {
  return { employee_name: employeeName, days: String(days), start_date: startDate, end_date: endDate };
}

export function requestLeave(context: TenantContext, employee: Employee, asked: Asked): LeaveRequest {
  const request = leaveRequests.insert(context, {
    ...asked,
    ...ofEmployee(employee),
    days: daysSpanned(asked),
    status: 'pending',
  });
  notifyEmployer(context, LEAVE_REQUESTED, placeholders(request));
  return auditChange(context, leaveRequests, 'created', request);
}

function requireNoOverlap(
  context: TenantContext,
  { leaveRequestId, employeeId, startDate, endDate }: LeaveRequest,
): void {
  const overlaps = leaveRequests
    .list(context, { employeeId, status: 'approved' })
    .some(
      (other) => other.leaveRequestId !== leaveRequestId && other.startDate <= endDate && startDate <= other.endDate,
    );
  if (overlaps)
    refuse(409, 'leave_overlap', [
      'The employee already has approved leave on these dates.',
      'Mfanyakazi tayari ana likizo iliyoidhinishwa tarehe hizi.',
    ]);
}

export function changeLeave(context: TenantContext, stored: LeaveRequest, changes: LeaveChanges): LeaveRequest {
  const next = { ...stored, ...changes };
  const isMoved = next.startDate !== stored.startDate || next.endDate !== stored.endDate;
  const span = daysSpanned(next);
  next.days = changes.days ?? (isMoved ? span : stored.days);
  if (next.days > span)
    refuse(400, 'days_exceed_dates', [
      'There are more days than the dates cover.',
      'Siku ni nyingi kuliko tarehe ulizochagua.',
    ]);
  if (next.status === 'approved') requireNoOverlap(context, next);

  if (next.days !== stored.days) next.requestedDays ??= stored.days;
  if (isMoved) {
    next.requestedStartDate ??= stored.startDate;
    next.requestedEndDate ??= stored.endDate;
  }
  return leaveRequests.update(context, stored.leaveRequestId, next);
}

export function approveLeave(context: TenantContext, pending: LeaveRequest, changes: LeaveChanges): LeaveRequest {
  const approved = changeLeave(context, { ...pending, status: 'approved', reviewedByUserId: context.userId }, changes);
  notify(context, LEAVE_APPROVED, employees.find(context, approved.employeeId) ?? {}, placeholders(approved));
  return auditChange(context, leaveRequests, 'approved', approved);
}

/** A leave belongs to the year in which it starts. */
export function leaveBalanceOf(context: TenantContext, employee: Employee, day = today()): LeaveBalance {
  const taken = leaveRequests
    .list(context, { employeeId: employee.employeeId, status: 'approved' })
    .filter(({ startDate }) => startDate.startsWith(day.slice(0, 4)));
  const used = (type: LeaveType) => sumBy(taken, ({ leaveType, days }) => (leaveType === type ? days : 0));
  const [usedAnnual, usedSick] = [used('annual'), used('sick')];
  return {
    ...ofEmployee(employee),
    ...ENTITLEMENT,
    usedAnnual,
    usedSick,
    usedOther: sumBy(taken, ({ days }) => days) - usedAnnual - usedSick,
    remainingAnnual: ENTITLEMENT.annual - usedAnnual,
    remainingSick: ENTITLEMENT.sick - usedSick,
  };
}

/**
 * A year's leave is earned day by day, so a leaver is owed the part up to the last day, less what was taken. Below zero,
 * days of the year before were taken too.
 */
export function accruedLeaveOf(context: TenantContext, employee: Employee, hiredAt: string, lastDay: string): number {
  const yearStart = `${lastDay.slice(0, 4)}-01-01`;
  const daysServed = daysBetween(hiredAt > yearStart ? hiredAt : yearStart, lastDay) + 1;
  const { annual, usedAnnual } = leaveBalanceOf(context, employee, lastDay);
  return Math.round((annual * daysServed) / 365) - usedAnnual;
}
