import * as v from 'valibot';
import { optionalLongText } from '#contract/field-shapes.ts';
import { leaveChanges, type LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { route } from '#server/platform/route.ts';
import { sharedBookings } from '#server/teamwork/shared-bookings.ts';
import { HR_AREA } from '../hr-access.ts';
import { activeEmployees } from '../people/employees.ts';
import { approveLeave, changeLeave, leaveBalanceOf, leaveRequests } from './leave.ts';

function requestIn(context: TenantContext & { params: { id: string } }, ...statuses: LeaveRequest['status'][]) {
  const request = leaveRequests.get(context, context.params.id);
  if (!statuses.includes(request.status))
    refuse(409, `leave_${request.status}`, `This request is already ${request.status}.`);
  return request;
}

export const leaveArea = defineArea({
  ...HR_AREA,
  routes: [
    route('GET /leave-requests', (context) => ({
      leaveRequests: leaveRequests.list(context, { employeeId: context.query.employeeId }).toReversed(),
    })),

    route('GET /leave-balances', (context) => ({
      balances: activeEmployees(context).map((employee) => leaveBalanceOf(context, employee)),
    })),

    route('POST /leave-requests/:id/approve', { body: leaveChanges }, (context) =>
      approveLeave(context, requestIn(context, 'pending'), context.body),
    ),

    route('POST /leave-requests/:id/update', { body: leaveChanges }, (context) =>
      changeLeave(context, requestIn(context, 'pending', 'approved'), context.body),
    ),

    route('POST /leave-requests/:id/reject', { body: v.object({ rejectionReason: optionalLongText }) }, (context) =>
      leaveRequests.update(context, requestIn(context, 'pending').leaveRequestId, {
        ...context.body,
        status: 'rejected',
        reviewedByUserId: context.userId,
      }),
    ),

    route('POST /leave-requests/:id/delete', (context) => {
      leaveRequests.remove(context, requestIn(context, 'pending', 'rejected', 'cancelled').leaveRequestId);
      return { ok: true };
    }),

    route('GET /bookings', (context) => ({
      bookings: sharedBookings(context, context.query).filter(({ sourceModule }) => sourceModule !== 'hr'),
    })),
  ],
});
