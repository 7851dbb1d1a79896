/*
 * Holds the employee collection and the checks a record passes before it is stored. Creating runs
 * those checks, inserts the record and then writes the audit entry, which needs the new id. The
 * small helpers give other modules the active staff, or the id and name that tie their own records
 * to an employee.
 */
import { today } from '#contract/calendar-day.ts';
import { nextEmployeeNumber } from '#contract/hr-payroll/employee-number.ts';
import type { Employee, EmployeeInput, OfEmployee } from '#contract/hr-payroll/employee.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const employees = defineCollection<Employee, 'employeeId'>({
  name: 'hr-employees',
  module: 'hr_payroll',
  noun: 'employee',
  idField: 'employeeId',
  indexes: ['userId'],
});

export function activeEmployees(context: TenantContext): Employee[] {
  return employees.list(context, { status: 'active' });
}

export function ofEmployee({ employeeId, fullName }: Employee): OfEmployee {
  return { employeeId, employeeName: fullName };
}

/** The fields that tie a new record to an employee; refuses when there is no such employee. */
export function forEmployee(context: TenantContext, employeeId: string): OfEmployee {
  return ofEmployee(employees.get(context, employeeId));
}

/** Numbers an employee who has no number, and checks the number and the manager. */
export function checkedEmployee(context: TenantContext, input: EmployeeInput, previous?: Employee) {
  const { managerId } = input;
  // Only a newly chosen manager is looked up, so a record whose manager has since disappeared can
  // still be saved with that field untouched.
  if (managerId && managerId !== previous?.managerId) employees.get(context, managerId);
  // A new employee has no `previous` and so no id to name as manager; the check matters on
  // updates.
  if (managerId && managerId === previous?.employeeId) {
    refuse(400, 'own_manager', [
      'An employee cannot report to themselves.',
      'Mfanyakazi hawezi kuwa msimamizi wake mwenyewe.',
    ]);
  }

  // An empty string counts as no number. The number sent wins, then the one already held, and only
  // then is the next one derived from all employees and the current year, such as `2025`.
  const employeeNumber =
    input.employeeNumber ||
    previous?.employeeNumber ||
    nextEmployeeNumber(employees.list(context), today().slice(0, 4));
  const holder = employees.findBy(context, { employeeNumber });
  // On an update the holder may be the employee being saved, which is fine. On creation there is
  // no previous id, so whoever holds the number causes a refusal.
  if (holder && holder.employeeId !== previous?.employeeId) {
    refuse(409, 'employee_number_taken', [
      `Another employee has the number ${employeeNumber}.`,
      `Mfanyakazi mwingine ana namba ${employeeNumber}.`,
    ]);
  }
  // The settled number replaces whatever the input carried, including a blank.
  return { ...input, employeeNumber };
}

export function createEmployee(context: TenantContext, input: EmployeeInput): Employee {
  const employee = employees.insert(context, checkedEmployee(context, input));
  recordAudit(context, {
    entityType: 'employee',
    entityId: employee.employeeId,
    action: 'created',
    summary: employee.fullName,
  });
  return employee;
}
