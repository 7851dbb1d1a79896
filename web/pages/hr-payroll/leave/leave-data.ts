import type { LeaveBalance, LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { formatCalendarDate } from '#core/dates.ts';
import { createResource } from '#core/resource.ts';
import { readList } from '#core/session/tenant-api.ts';

export const leaveRequests = createResource(() =>
  readList<LeaveRequest>('/hr-payroll/leave-requests', 'leaveRequests'),
);

export const leaveBalances = createResource(() => readList<LeaveBalance>('/hr-payroll/leave-balances', 'balances'));

export function reloadLeave(): void {
  leaveRequests.invalidate();
  leaveBalances.invalidate();
}

export const isPending = (request: LeaveRequest) => request.status === 'pending';

export const leaveDates = (start: string, end = start) => `${formatCalendarDate(start)} – ${formatCalendarDate(end)}`;
