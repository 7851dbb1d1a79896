import type { Employee } from '#contract/hr-payroll/employee.ts';
import { computePay, LEGAL_DEFAULTS, payrollTotals } from '#contract/hr-payroll/pay-rules.ts';

type Staff = readonly Pick<Employee, 'status' | 'baseSalary' | 'department'>[];

/** A month of the active staff's base salaries at the legal rates, whatever the company's own. */
export function estimatePayroll(staff: Staff) {
  const payslips = staff
    .filter(({ status }) => status === 'active')
    .map(({ baseSalary }) => computePay({ baseSalary }, LEGAL_DEFAULTS));
  return payrollTotals(payslips, LEGAL_DEFAULTS);
}

/** Largest first; an empty name stands for those without a department. */
export function headcounts(staff: Staff): { name: string; count: number }[] {
  return [...Map.groupBy(staff, ({ department }) => department ?? '')]
    .map(([name, members]) => ({ name, count: members.length }))
    .toSorted((first, second) => second.count - first.count);
}
