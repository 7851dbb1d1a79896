import { CSV_MEDIA_TYPE, writeCsv, type CsvCell } from '#contract/files/csv.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { shareOf } from '#contract/hr-payroll/pay-rules.ts';
import type { ExportType, PayrollRun, Payslip } from '#contract/hr-payroll/payroll-run.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { employees } from '../people/employees.ts';
import { periodOf } from './payroll-runs.ts';

interface Schedule {
  headers: string[];
  /** Nothing for an employee whom the schedule does not concern. */
  cells: (slip: Payslip, employee: Partial<Employee>, run: PayrollRun) => CsvCell[] | undefined;
}

const SCHEDULES: Record<ExportType, Schedule> = {
  paye: {
    headers: ['TIN', 'Gross Pay', 'NSSF', 'Taxable Pay', 'PAYE'],
    cells: (slip, { taxId }) => [
      taxId,
      slip.grossPay,
      slip.nssfAmount,
      slip.grossPay - slip.nssfAmount,
      slip.payeAmount,
    ],
  },
  nssf: {
    headers: ['NSSF Number', 'Gross Pay', 'Employee Share', 'Employer Share', 'Total'],
    cells: ({ grossPay, nssfAmount, nssfEmployerAmount }, { nssfMemberNumber }) => [
      nssfMemberNumber,
      grossPay,
      nssfAmount,
      nssfEmployerAmount,
      nssfAmount + nssfEmployerAmount,
    ],
  },
  sdl: {
    headers: ['TIN', 'Gross Pay', 'SDL'],
    cells: ({ grossPay }, { taxId }, { rates }) => [taxId, grossPay, shareOf(grossPay, rates.sdlRate)],
  },
  wcf: {
    headers: ['WCF Number', 'Basic Pay', 'Gross Pay', 'WCF'],
    cells: ({ baseSalary, grossPay }, { wcfMemberNumber }, { rates }) => [
      wcfMemberNumber,
      baseSalary,
      grossPay,
      shareOf(grossPay, rates.wcfRate),
    ],
  },
  nhif: {
    headers: ['NHIF Number', 'Basic Pay', 'NHIF'],
    cells: ({ baseSalary, nhifAmount }, { nhifMemberNumber }) =>
      nhifAmount > 0 ? [nhifMemberNumber, baseSalary, nhifAmount] : undefined,
  },
  heslb: {
    headers: ['National ID', 'Basic Pay', 'HESLB'],
    cells: ({ baseSalary, heslbAmount }, { nationalId }) =>
      heslbAmount > 0 ? [nationalId, baseSalary, heslbAmount] : undefined,
  },
  bank: {
    headers: ['Bank or Wallet', 'Account', 'Account Name', 'Net Pay'],
    cells: ({ employeeName, netPay }, employee) =>
      employee.bankName
        ? [employee.bankName, employee.bankAccountNumber, employee.bankAccountName || employeeName, netPay]
        : [employee.mobileMoneyProvider, employee.mobileMoneyNumber, employeeName, netPay],
  },
};

export function statutoryExport(context: TenantContext, run: PayrollRun, type: string): Response {
  const schedule = new Map(Object.entries(SCHEDULES)).get(type) ?? refuseAsMissing('export');
  const rows = run.payslips.flatMap((slip) => {
    const cells = schedule.cells(slip, employees.find(context, slip.employeeId) ?? {}, run);
    return cells ? [[periodOf(run), slip.employeeNumber, slip.employeeName, ...cells]] : [];
  });
  const csv = writeCsv([['Period', 'Employee Number', 'Name', ...schedule.headers], ...rows]);
  return new Response(csv, { headers: { 'content-type': CSV_MEDIA_TYPE } });
}
