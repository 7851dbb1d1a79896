/*
 * Serves employee records and keeps what depends on them in step. Listing and creating sit in a
 * staffing area, where the caller's modules decide how much of each record is returned; the other
 * routes belong to HR. Saving there passes changes on to the login and to claims, and deleting
 * first releases the people who reported to the employee.
 */
import { employeeInput, type Employee } from '#contract/hr-payroll/employee.ts';
import { defineArea } from '#server/platform/area.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { reply } from '#server/platform/route.ts';
import { onceFor } from '#server/platform/scheduler.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { takeClaimsAlong } from '../claims/claims-area.ts';
import { HR_AREA, STAFFING_AREA } from '../hr-access.ts';
import { requireNeverPaid } from '../payroll/payroll-runs.ts';
import { followContact, followStatus } from '../portal/login-address.ts';
import { activeEmployees, checkedEmployee, createEmployee, employees } from './employees.ts';
import { staffing } from './staffing.ts';

/** What a member outside HR may know of a colleague: never pay, bank or personal details. */
function directoryEntry({ employeeId, employeeNumber, fullName, department, jobTitle, status, userId }: Employee) {
  // Fields are named one by one so that a field added to `Employee` later stays hidden until it is
  // listed here.
  return { employeeId, employeeNumber, fullName, department, jobTitle, status, userId };
}

/** Whoever assigns a colleague a task also tells them of it. */
function teammateEntry(employee: Employee) {
  return { ...directoryEntry(employee), email: employee.email, phone: employee.phone };
}

export const staffListArea = defineArea({
  ...STAFFING_AREA,
  readModules: ['dashboard', 'teamwork'],
  routes: [
    serve('GET /hr-payroll/employees', (context) => {
      const all = employees.list(context);
      // The order runs from the widest view to the narrowest: HR gets whole records, teamwork adds
      // email and phone, and everyone else gets the directory entry.
      if (holdsModule(context, HR_AREA.modules)) return { employees: all };
      return { employees: all.map(holdsModule(context, ['teamwork']) ? teammateEntry : directoryEntry) };
    }),
    serve('POST /hr-payroll/employees', { ...staffing, body: employeeInput }, (context) =>
      reply(201, createEmployee(context, context.body)),
    ),
  ],
});

/** Dismissals used to leave the login as it was. Whoever has come back under a new record goes on with the old login. */
function closeDismissed(context: TenantContext): void {
  onceFor(context, 'logins follow dismissals', () => {
    // Emails are compared in lower case, so a terminated record is skipped even when the active
    // one spells the same address with capitals.
    const atWork = new Set(activeEmployees(context).map(({ email }) => email?.toLowerCase()));
    for (const employee of employees.list(context, { status: 'terminated' }))
      if (!employee.email || !atWork.has(employee.email.toLowerCase())) followStatus(context, employee);
  });
}

/**
 * `list` and `create` are omitted because the staff list area above answers those addresses.
 */
export const employeesArea = defineArea({
  ...HR_AREA,
  dueWork: [closeDismissed],
  routes: serveCollection(employees, {
    path: '/hr-payroll/employees',
    listKey: 'employees',
    omit: ['list', 'read', 'create'],
    body: employeeInput,
    prepare: checkedEmployee,
    // `previous` is the record before the save. A terminated status is passed on at every save,
    // even an unchanged one, while other statuses are passed on only when they change. Claims move
    // only when an existing employee changes branch.
    afterSave(context, employee, previous) {
      if (employee.email !== previous?.email || employee.phone !== previous?.phone) followContact(context, employee);
      if (employee.status === 'terminated' || employee.status !== previous?.status) followStatus(context, employee);
      if (previous && employee.branchId !== previous.branchId) takeClaimsAlong(context, employee);
    },
    beforeDelete(context, employee) {
      // Must come first: once an employee has been paid the deletion is refused, and by then no
      // report may have lost their manager.
      requireNeverPaid(context, employee);
      const { employeeId } = employee;
      for (const report of employees.list(context, { managerId: employeeId })) {
        // Without this, the reports would keep the id of a manager who no longer exists.
        employees.update(context, report.employeeId, { managerId: '' });
      }
    },
  }),
});
