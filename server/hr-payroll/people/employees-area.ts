import { employeeInput, type Employee } from '#contract/hr-payroll/employee.ts';
import { defineArea } from '#server/platform/area.ts';
import { collectionRoutes } from '#server/platform/collection-routes.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import { reply, route } from '#server/platform/route.ts';
import { HR_AREA, STAFFING_AREA } from '../hr-access.ts';
import { checkedEmployee, createEmployee, employees } from './employees.ts';

/** What a member outside HR may know of a colleague: never pay, bank or personal details. */
function directoryEntry({ employeeId, employeeNumber, fullName, department, jobTitle, status, userId }: Employee) {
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
    route('GET /employees', (context) => {
      const all = employees.list(context);
      if (holdsModule(context, HR_AREA.modules)) return { employees: all };
      return { employees: all.map(holdsModule(context, ['teamwork']) ? teammateEntry : directoryEntry) };
    }),
    route('POST /employees', { body: employeeInput }, (context) => reply(201, createEmployee(context, context.body))),
  ],
});

export const employeesArea = defineArea({
  ...HR_AREA,
  routes: collectionRoutes(employees, {
    path: '/employees',
    listKey: 'employees',
    omit: ['list', 'create'],
    body: employeeInput,
    prepare: checkedEmployee,
    beforeDelete(context, { employeeId }) {
      for (const report of employees.list(context, { managerId: employeeId })) {
        employees.update(context, report.employeeId, { managerId: '' });
      }
    },
  }),
});
