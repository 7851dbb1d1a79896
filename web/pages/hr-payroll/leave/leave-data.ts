/*
 * Holds the leave requests and balances that the tables, calendars, editor and actions share.
 */
import { leaveFrom, type LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';

/**
 * Each raw row passes through leaveFrom once, here, so users of the list get finished requests. A
 * failed read stays a failure.
 */
export const leaveRequests = follow(
  createResource(async () =>
    mapResult(await hrData.rows('GET /hr-payroll/leave-requests', 'leaveRequests?'), (all) => all.map(leaveFrom)),
  ),
  '/hr-payroll/leave-requests',
);
export const leaveBalances = hrData.list('GET /hr-payroll/leave-balances', 'balances');

export const isPending = (request: LeaveRequest) => request.status === 'pending';

/**
 * Without an end, the start is printed on both sides of the dash.
 */
export const leaveDates = (start: string, end = start) => `${formatCalendarDate(start)} – ${formatCalendarDate(end)}`;
