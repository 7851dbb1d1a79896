import type { LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';

export const leaveRequests = hrData.list('GET /hr-payroll/leave-requests', 'leaveRequests?');
export const leaveBalances = hrData.list('GET /hr-payroll/leave-balances', 'balances');

export const isPending = (request: LeaveRequest) => request.status === 'pending';

export const leaveDates = (start: string, end = start) => `${formatCalendarDate(start)} – ${formatCalendarDate(end)}`;
