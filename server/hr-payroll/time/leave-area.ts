import * as v from 'valibot';
import { optionalLongText } from '#contract/field-shapes.ts';
import { leaveChanges, type LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { defineArea } from '#server/platform/area.ts';
import { auditChange } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { sharedBookings } from '#server/teamwork/shared-bookings.ts';
import { HR_AREA } from '../hr-access.ts';
import { activeEmployees } from '../people/employees.ts';
import { approveLeave, changeLeave, leaveBalanceOf, leaveRequests } from './leave.ts';

function requestIn(
  context: TenantContext & { params: { leaveRequestId: string } },
  ...statuses: LeaveRequest['status'][]
) {
  const request = leaveRequests.get(context, context.params.leaveRequestId);
  if (!statuses.includes(request.status))
    refuse(409, `leave_${request.status}`, [
      `This request is already ${request.status}.`,
      `Hali ya ombi hili tayari ni "${statusInSwahili(request.status)}".`,
    ]);
  return request;
}

export const leaveArea = defineArea({
  ...HR_AREA,
  routes: [
    serve('GET /hr-payroll/leave-requests', (context) => ({
      leaveRequests: leaveRequests.list(context).toReversed(),
    })),

    serve('GET /hr-payroll/leave-balances', (context) => ({
      balances: activeEmployees(context).map((employee) => leaveBalanceOf(context, employee)),
    })),

    serve('POST /hr-payroll/leave-requests/:leaveRequestId/approve', { body: leaveChanges }, (context) =>
      approveLeave(context, requestIn(context, 'pending'), context.body),
    ),

    serve('POST /hr-payroll/leave-requests/:leaveRequestId/update', { body: leaveChanges }, (context) =>
      auditChange(
        context,
        leaveRequests,
        'updated',
        changeLeave(context, requestIn(context, 'pending', 'approved'), context.body),
      ),
    ),

    serve(
      'POST /hr-payroll/leave-requests/:leaveRequestId/reject',
      { body: v.object({ rejectionReason: optionalLongText }) },
      (context) => {
        const rejected = leaveRequests.update(context, requestIn(context, 'pending', 'approved').leaveRequestId, {
          ...context.body,
          status: 'rejected',
          reviewedByUserId: context.userId,
        });
        return auditChange(context, leaveRequests, 'rejected', rejected);
      },
    ),

    serve('POST /hr-payroll/leave-requests/:leaveRequestId/delete', (context) => {
      const request = requestIn(context, 'pending', 'rejected', 'cancelled');
      leaveRequests.remove(context, request.leaveRequestId);
      auditChange(context, leaveRequests, 'deleted', request);
      return { ok: true };
    }),

    serve('GET /hr-payroll/bookings', (context) => ({
      bookings: sharedBookings(context, context.query).filter(({ sourceModule }) => sourceModule !== 'hr'),
    })),
  ],
});
