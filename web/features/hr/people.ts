import type { Employee, OfEmployee } from '#contract/hr-payroll/employee.ts';
import type { ServedEmployee } from '#contract/hr-payroll/staff-requests.ts';
import { toAmount } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { hrData } from './hr-data.ts';

/** A record as a server gives it: it may lack whatever was left empty, and have times on its days. */
export function employeeFrom(served: Partial<ServedEmployee>): Employee {
  return {
    ...served,
    employeeId: served.employeeId ?? '',
    employeeNumber: served.employeeNumber ?? '',
    fullName: served.fullName ?? '',
    baseSalary: toAmount(served.baseSalary),
    status: served.status ?? '',
    dateOfBirth: served.dateOfBirth?.slice(0, 10),
    hiredAt: served.hiredAt?.slice(0, 10),
    contractEndDate: served.contractEndDate?.slice(0, 10),
  };
}

export const employees = follow(
  createResource(async () =>
    mapResult(await hrData.rows('GET /hr-payroll/employees', 'employees?'), (all) => all.map(employeeFrom)),
  ),
  '/hr-payroll/employees',
);
export const departments = hrData.list('GET /hr-payroll/departments', 'departments?');
export const jobTitles = hrData.list('GET /hr-payroll/job-titles', 'jobTitles?');

export const isActive = (employee: Employee) => employee.status === 'active';

export const titleOf = (employee: Partial<Employee>) => employee.jobTitle || employee.position || '';

/** What tells two employees of one name apart. */
export const jobAndNumber = (employee: Partial<Employee>) => dotted(titleOf(employee), employee.employeeNumber);

/** Finds an employee of the loaded list by their own id or by their login's. */
export function findEmployee(id: string | undefined): Employee | undefined {
  return id ? employees.data?.find(({ employeeId, userId }) => employeeId === id || userId === id) : undefined;
}

/** Two workers may share a name, so their records tell the number as well. */
export const numberOf = ({ employeeId }: OfEmployee) => findEmployee(employeeId)?.employeeNumber;

/** For where there is room for a name alone. */
export function distinctName(record: OfEmployee): string {
  const namesakes = (employees.data ?? []).filter(({ fullName }) => fullName === record.employeeName);
  return namesakes.length > 1 ? nameAndNumber(record) : record.employeeName;
}

export const nameAndNumber = (record: OfEmployee) => dotted(record.employeeName, numberOf(record));
