import type { LeaveRequest, ServedLeave } from '#contract/hr-payroll/leave.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';

function leaveFrom({ id = '', start = '', end, ...served }: ServedLeave): LeaveRequest {
  const { leaveRequestId = id, startDate = start, endDate = end || startDate, requestedDays } = served;
  return {
    ...served,
    leaveRequestId,
    startDate,
    endDate,
    // What HR last saved may come back as the text that it was typed as.
    days: Number(served.days),
    ...(requestedDays != null && { requestedDays: Number(requestedDays) }),
  };
}

export const leaveRequests = follow(
  createResource(async () =>
    mapResult(await hrData.rows('GET /hr-payroll/leave-requests', 'leaveRequests?'), (all) => all.map(leaveFrom)),
  ),
  '/hr-payroll/leave-requests',
);
export const leaveBalances = hrData.list('GET /hr-payroll/leave-balances', 'balances');

export const isPending = (request: LeaveRequest) => request.status === 'pending';

export const leaveDates = (start: string, end = start) => `${formatCalendarDate(start)} – ${formatCalendarDate(end)}`;
