import type { Department, JobTitle } from '#contract/hr-payroll/department.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { createResource } from '#core/resource.ts';
import { readList } from '#core/session/tenant-api.ts';

export const employees = createResource(() => readList<Employee>('/hr-payroll/employees', 'employees'));
export const departments = createResource(() => readList<Department>('/hr-payroll/departments', 'departments'));
export const jobTitles = createResource(() => readList<JobTitle>('/hr-payroll/job-titles', 'jobTitles'));

export const employeePath = ({ employeeId }: Pick<Employee, 'employeeId'>) =>
  `/hr-payroll/employees/${encodeURIComponent(employeeId)}`;

export const isActive = (employee: Employee) => employee.status === 'active';

export const titleOf = (employee: Partial<Employee>) => employee.jobTitle || employee.position || '';

/** Finds an employee of the loaded list by their own id or by their login's. */
export function findEmployee(id: string | undefined): Employee | undefined {
  return id ? employees.data?.find(({ employeeId, userId }) => employeeId === id || userId === id) : undefined;
}
