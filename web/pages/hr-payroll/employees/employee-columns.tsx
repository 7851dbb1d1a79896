/*
 * Defines the employee table columns once, under keys, so that each table can pick the ones it
 * needs, as the department staff dialog does. Labels are looked up on each call.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { titleOf } from '#features/hr/people.ts';
import { employeeStatuses } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { personColumn } from '#ui/table/person-column.tsx';

/**
 * A missing salary is given to its column as 0, and an empty status is shown as inactive, so
 * neither cell is left without a value.
 */
export function employeeColumns() {
  return {
    name: personColumn<Employee>(
      WORDS.employee(),
      ({ fullName }) => fullName,
      ({ photoUrl }) => photoUrl,
    ),
    number: textColumn<Employee>(lang('Number', 'Namba'), (employee) => employee.employeeNumber, { nowrap: true }),
    title: textColumn<Employee>(lang('Job Title', 'Cheo'), titleOf),
    salary: amountColumn<Employee>(lang('Base Salary', 'Mshahara wa Msingi'), (employee) => employee.baseSalary ?? 0),
    status: badgeColumn<Employee>(WORDS.status(), (employee) => employeeStatuses.look(employee.status || 'inactive')),
  };
}
