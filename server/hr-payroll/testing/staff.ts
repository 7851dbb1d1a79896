import { today } from '#contract/calendar-day.ts';
import type { Employee, EmployeeInput } from '#contract/hr-payroll/employee.ts';
import type { PayrollRun } from '#contract/hr-payroll/payroll-run.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { createRun, processRun } from '../payroll/payroll-runs.ts';

export const HR = '/api/hr-payroll';

export function hire({ api }: SignedIn, employee: Partial<EmployeeInput> = {}): Promise<Employee> {
  return api.post(`${HR}/employees`, { fullName: 'Asha Mrisho', baseSalary: 600_000, ...employee });
}

/** An employee whose own login is signed in. */
export async function hireWithLogin(company: SignedIn, details: Partial<EmployeeInput> = {}) {
  const login = company.addMember({ roles: ['employee'] });
  const { employeeId } = await hire(company, { ...details, email: login.member.email });
  return { login, employee: await company.api.post<Employee>(`${HR}/employees/${employeeId}/portal-login`) };
}

/** This month's payroll, processed, with these other deductions by employee id. */
export function processPayroll({ context }: SignedIn, deductions: Record<string, number> = {}): PayrollRun {
  const adjustments = Object.entries(deductions).map(([employeeId, deductionAmount]) => ({
    employeeId,
    deductionAmount,
    allowanceAmount: 0,
    overtimeAmount: 0,
  }));
  return processRun(context, createRun(context, { month: today().slice(0, 7), adjustments }));
}
