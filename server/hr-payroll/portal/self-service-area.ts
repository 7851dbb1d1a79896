/*
 * Serves the portal pages on which employees see and file their own records. Each route first
 * turns the login of the request into an employee through self, then hands that employee to the
 * same functions and collections that HR's own routes use. Input therefore never decides whose
 * record is read or written. Refusing writes to a read-only token is not done here: the profile
 * only reports the flag.
 */
import * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import { clockInput } from '#contract/hr-payroll/attendance.ts';
import { photoAddress, type Employee } from '#contract/hr-payroll/employee.ts';
import { claimInput } from '#contract/hr-payroll/expense-claim.ts';
import { caseInput } from '#contract/hr-payroll/helpdesk-case.ts';
import { leaveInput } from '#contract/hr-payroll/leave.ts';
import type { SelfLeave, SelfProfile } from '#contract/hr-payroll/self-service.ts';
import { defineArea } from '#server/platform/area.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { claims, submitClaim } from '../claims/claims-area.ts';
import { payslipsOf } from '../payroll/payroll-runs.ts';
import { employees, ofEmployee } from '../people/employees.ts';
import { goals } from '../staff-care/goals-area.ts';
import { cases, openCase } from '../staff-care/helpdesk-area.ts';
import { clockIn, clockOut, listAttendance } from '../time/attendance.ts';
import { leaveBalanceOf, leaveRequests, requestLeave } from '../time/leave.ts';

/** The token alone says whose records these are: no request names an employee. */
function self(context: MemberContext): Employee {
  // Looks for the one record whose userId is the caller's. This is why a login that moves to a new
  // record must first be unlinked from the old one, or the old record could still be found here. A
  // member who is no employee gets the 404.
  return (
    employees.findBy(context, { userId: context.userId }) ??
    refuse(404, 'employee_not_linked', [
      'This login is not linked to an employee.',
      'Akaunti hii haijaunganishwa na mfanyakazi.',
    ])
  );
}

/**
 * The filter for the lists below. It goes through self, so an unlinked login is refused instead of
 * being shown an empty list.
 */
const own = (context: MemberContext) => ({ employeeId: self(context).employeeId });

/**
 * HR's clock input without the employee, since here that comes from the login.
 */
const placeInput = v.omit(clockInput, ['employeeId']);

/**
 * Open to any member, whatever modules they have. A dismissed employee, whose moduleAccess is
 * empty, can still reach their payslips because of this.
 */
export const selfServiceArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /hr-payroll/me', (context): SelfProfile => {
      // managerName stays undefined when there is no manager or the manager's record is not found.
      // Comparing readOnly with true turns a missing flag into false, so the portal always
      // receives a boolean.
      const employee = self(context);
      return {
        employee,
        managerName: employees.find(context, employee.managerId)?.fullName,
        companyName: companyOf(context).displayName,
        tenantId: context.tenantId,
        userId: context.userId,
        readOnly: context.grant.readOnly === true,
      };
    }),

    serve('POST /hr-payroll/me/photo', { body: v.object({ photoUrl: photoAddress }) }, (context) => ({
      employee: employees.update(context, self(context).employeeId, context.body),
    })),

    serve('GET /hr-payroll/me/payslips', (context) => ({ payslips: payslipsOf(context, self(context).employeeId) })),

    serve('GET /hr-payroll/me/leave', (context): SelfLeave => ({
      leaveRequests: leaveRequests.list(context, own(context)).toReversed(),
      balance: leaveBalanceOf(context, self(context)),
    })),
    serve('POST /hr-payroll/me/leave-requests', { body: leaveInput }, (context) =>
      reply(201, requestLeave(context, self(context), context.body)),
    ),

    serve('GET /hr-payroll/me/goals', (context) => ({ goals: goals.list(context, own(context)).toReversed() })),

    serve('GET /hr-payroll/me/expense-claims', (context) => ({
      expenseClaims: claims.list(context, own(context)).toReversed(),
    })),
    serve('POST /hr-payroll/me/expense-claims', { body: claimInput }, (context) =>
      reply(201, submitClaim(context, self(context), context.body)),
    ),

    serve('GET /hr-payroll/me/cases', (context) => ({ cases: cases.list(context, own(context)).toReversed() })),
    serve('POST /hr-payroll/me/cases', { body: caseInput }, (context) =>
      reply(201, openCase(context, ofEmployee(self(context)), context.body)),
    ),

    serve('GET /hr-payroll/me/attendance', (context) => {
      // An absent or empty month means the current one: the first seven characters of a day such
      // as 2020-01-31 give 2020-01.
      const month = context.query.month || today().slice(0, 7);
      return { month, attendance: listAttendance(context, { ...own(context), month }) };
    }),
    serve('POST /hr-payroll/me/attendance/clock-in', { body: placeInput }, (context) =>
      clockIn(context, self(context).employeeId, context.body),
    ),
    serve('POST /hr-payroll/me/attendance/clock-out', { body: placeInput }, (context) =>
      clockOut(context, self(context).employeeId, context.body),
    ),
    serve('GET /hr-payroll/me/attendance/today', (context) => {
      // Takes the first record of the day. The default of null matters on a day without one:
      // undefined would drop the key from the JSON answer, while null keeps it.
      const [record = null] = listAttendance(context, { ...own(context), date: today() });
      return { date: today(), record };
    }),
  ],
});
