import { inBoth } from '#contract/both-languages.ts';
import type { PayrollRun } from '#contract/hr-payroll/payroll-run.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy, toMinorUnits } from '#contract/money.ts';
import { credit, debit, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { bookStaffExpense, unbookStaffExpense } from '../staff-expense.ts';

const sourceOf = ({ payrollRunId }: PayrollRun) => ({ type: 'payroll_run', id: payrollRunId });

const MONTH = new Intl.DateTimeFormat('en-GB', { month: 'long', year: 'numeric', timeZone: 'UTC' });
const MONTH_SW = new Intl.DateTimeFormat('sw', { month: 'long', year: 'numeric', timeZone: 'UTC' });

/**
 * The net pay leaves the bank as one expense. What was withheld, and the employer's own
 * contributions, are costs of the same month that stay owed to the authorities.
 */
export function bookPayroll(context: TenantContext, run: PayrollRun, payDate: string): void {
  const title = inBoth([
    `Salaries for ${MONTH.format(new Date(run.periodStart))} (${run.payrollRunNumber})`,
    `Mishahara ya ${MONTH_SW.format(new Date(run.periodStart))} (${run.payrollRunNumber})`,
  ]);
  bookStaffExpense(context, {
    issueDate: payDate,
    customerName: inBoth(['Staff salaries', 'Mishahara ya wafanyakazi']),
    paymentMethod: 'bank_transfer',
    sourceRecordId: run.payrollRunId,
    lines: [{ description: title, quantity: 1, unitPrice: run.totalNetPay, taxRate: 0, accountCode: ACCOUNT.salaries }],
  });

  const levies = run.totalSdl + run.totalWcf;
  const otherDeductions = sumBy(run.payslips, ({ deductionAmount }) => deductionAmount);
  postEntry(context, {
    date: payDate,
    narration: inBoth([`Deductions and contributions · ${title}`, `Makato na michango · ${title}`]),
    source: sourceOf(run),
    lines: [
      debit(ACCOUNT.salaries, toMinorUnits(run.totalDeductions)),
      debit(ACCOUNT.employerContributions, toMinorUnits(run.totalNssfEmployer + levies)),
      credit(ACCOUNT.payePayable, toMinorUnits(run.totalPaye)),
      credit(ACCOUNT.pensionPayable, toMinorUnits(run.totalNssf + run.totalNssfEmployer)),
      credit(ACCOUNT.payrollLeviesPayable, toMinorUnits(levies)),
      credit(
        ACCOUNT.accruedExpenses,
        toMinorUnits(run.totalDeductions - run.totalPaye - run.totalNssf - otherDeductions),
        inBoth(['NHIF and HESLB', 'NHIF na HESLB']),
      ),
      credit(ACCOUNT.accruedExpenses, toMinorUnits(otherDeductions), inBoth(['Other deductions', 'Makato mengine'])),
    ],
  });
}

/** Takes the salaries and the deductions of a paid run out of the books. Of any other run there is nothing in them. */
export function unbookPayroll(context: TenantContext, run: PayrollRun): void {
  unbookStaffExpense(context, run.payrollRunId);
  reverseEntries(context, sourceOf(run));
}
