/*
 * Turns a payroll run into a CSV response for one kind of export. The type picks a schedule, which
 * supplies the last headers and the matching cells for each payslip; period, employee number and
 * name go in front of them all. Pay figures come from the run, while tax, membership and account
 * numbers come from the employee's record as it stands at export time.
 */
import { CSV_MEDIA_TYPE, writeCsv, type CsvCell } from '#contract/files/csv.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { earnedBasic } from '#contract/hr-payroll/pay-rules.ts';
import type { ExportType, PayrollRun, Payslip } from '#contract/hr-payroll/payroll-run.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readable } from '#server/platform/language.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { employees } from '../people/employees.ts';
import { leviesOf, type LevyRate } from './payroll-books.ts';
import { periodOf } from './payroll-runs.ts';

/**
 * `cells` must return its values in the order of `headers`, since nothing pairs the two by name.
 */
interface Schedule {
  headers: string[];
  /** Nothing for an employee whom the schedule does not concern. */
  cells: (slip: Payslip, employee: Partial<Employee>, levyOf: (rate: LevyRate) => number) => CsvCell[] | undefined;
}

const SCHEDULES: Record<ExportType, Schedule> = {
  paye: {
    headers: ['TIN', 'Gross Pay', 'NSSF', 'Taxable Pay', 'PAYE'],
    // Taxable pay is worked out here and not read from the payslip: gross 1,000,000 less NSSF
    // 100,000 gives 900,000.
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
    // The levy amount comes through `levyOf`, not from a field of the payslip.
    cells: ({ grossPay }, { taxId }, levyOf) => [taxId, grossPay, levyOf('sdlRate')],
  },
  wcf: {
    headers: ['WCF Number', 'Basic Pay', 'Gross Pay', 'WCF'],
    cells: (slip, { wcfMemberNumber }, levyOf) => [
      wcfMemberNumber,
      earnedBasic(slip),
      slip.grossPay,
      levyOf('wcfRate'),
    ],
  },
  nhif: {
    headers: ['NHIF Number', 'Basic Pay', 'NHIF'],
    // A payslip without this deduction leaves no row at all, so the file lists contributors only.
    cells: (slip, { nhifMemberNumber }) =>
      slip.nhifAmount > 0 ? [nhifMemberNumber, earnedBasic(slip), slip.nhifAmount] : undefined,
  },
  heslb: {
    headers: ['National ID', 'Basic Pay', 'HESLB'],
    cells: (slip, { nationalId }) =>
      slip.heslbAmount > 0 ? [nationalId, earnedBasic(slip), slip.heslbAmount] : undefined,
  },
  bank: {
    headers: ['Bank or Wallet', 'Account', 'Account Name', 'Net Pay'],
    cells({ employeeName, netPay }, employee) {
      // Nothing to transfer means no row, which also keeps a negative net pay out of the payment
      // file.
      if (netPay <= 0) return undefined;
      // A bank name decides for the bank account; without one the row falls back to mobile money.
      // A blank account name is replaced by the employee's name on the payslip.
      return employee.bankName
        ? [employee.bankName, employee.bankAccountNumber, employee.bankAccountName || employeeName, netPay]
        : [employee.mobileMoneyProvider, employee.mobileMoneyNumber, employeeName, netPay];
    },
  },
};

export function statutoryExport(context: TenantContext, run: PayrollRun, type: string): Response {
  // The type is a plain string, and the Map holds only the schedules' own keys, so an inherited
  // name such as `constructor` finds nothing and is refused like any other unknown type.
  const schedule = new Map(Object.entries(SCHEDULES)).get(type) ?? refuseAsMissing('export');
  const levies = leviesOf(run);
  const rows = run.payslips.flatMap((slip, index) => {
    // Levies are matched to payslips by position, so `run.payslips` must not be filtered or sorted
    // before this step. When the employee is not found, an empty object stands in: the amounts are
    // still exported, and only the fields read from the record are undefined.
    const cells = schedule.cells(slip, employees.find(context, slip.employeeId) ?? {}, levies[index]!);
    return cells ? [[periodOf(run), slip.employeeNumber, slip.employeeName, ...cells]] : [];
  });
  const csv = writeCsv([['Period', 'Employee Number', 'Name', ...schedule.headers], ...rows]);
  return new Response(readable(csv), { headers: { 'content-type': CSV_MEDIA_TYPE } });
}
