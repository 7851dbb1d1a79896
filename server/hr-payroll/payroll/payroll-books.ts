/*
 * Moves a paid payroll run into the ledger and takes it out again. The run is split by the branch
 * that bears each employee's pay; a branch then gets an expense for its net pay and a journal
 * entry for the deductions and the employer's contributions. Both carry the run's id, which is how
 * a cancellation finds them and how a replacement run picks up the project, account and payment
 * method of the run before it.
 */
import { inBoth } from '#contract/both-languages.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { payrollTotals, type PayrollTotals, shareOf } from '#contract/hr-payroll/pay-rules.ts';
import type { PayrollRun } from '#contract/hr-payroll/payroll-run.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { credit, debit, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import { branches, headOffice } from '#server/platform/company/locations.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { employees } from '../people/employees.ts';
import { bookStaffExpense, unbookStaffExpense } from '../staff-expense.ts';

export type LevyRate = 'sdlRate' | 'wcfRate';

/**
 * Posting and reversal must name the same source, or a cancelled run would leave its deductions in
 * the ledger.
 */
const sourceOf = ({ payrollRunId }: PayrollRun) => ({ type: 'payroll_run', id: payrollRunId });

/**
 * `periodStart` is a bare date, which JavaScript reads as midnight UTC. Formatted in a time zone
 * west of that, 1 March would be named February.
 */
const MONTH = new Intl.DateTimeFormat('en-GB', { month: 'long', year: 'numeric', timeZone: 'UTC' });
const MONTH_SW = new Intl.DateTimeFormat('sw', { month: 'long', year: 'numeric', timeZone: 'UTC' });

/** A levy is rounded once, on the whole payroll, so each employee's part is what they add to the rounded sum. */
export function leviesOf({ payslips, rates }: PayrollRun) {
  // Running gross of the payslips so far. At 3.5%, three payslips of 333,333 reach 11,667, 23,333
  // and 35,000, so the parts are 11,667, 11,666 and 11,667. Rounded one by one they would add up
  // to 35,001.
  let gross = 0;
  return payslips.map(({ grossPay }) => {
    const before = gross;
    gross = roundMoney(before + grossPay);
    // The returned function runs after the loop has ended, when `gross` holds the final sum, so it
    // needs its own copy of the value at this step.
    const upTo = gross;
    return (rate: LevyRate) => shareOf(upTo, rates[rate]) - shareOf(before, rates[rate]);
  });
}

/** Which branch bears an employee's pay. Whoever's branch is unknown is paid by the head office. */
export function payingBranches(context: TenantContext): (employee: Pick<Employee, 'branchId'> | undefined) => string {
  const known = new Set(branches.list(context).map(({ branchId }) => branchId));
  const main = headOffice(context).branchId;
  // The defaults cover both an employee who is not found and one without a branch; an id that is
  // not in the company's list also ends at the head office.
  return ({ branchId = main } = {}) => (known.has(branchId) ? branchId : main);
}

type Part = Pick<PayrollRun, 'payslips' | keyof PayrollTotals>;

/** What each branch bears of a run. */
function partsOf(context: TenantContext, run: PayrollRun): Map<string, Part> {
  // Worked out over the whole run before it is split, so that the branches' levies add up to the
  // levy of the run.
  const levies = leviesOf(run);
  const branchFor = payingBranches(context);
  // Levies and payslips are matched by position, so both must keep the order of `run.payslips`.
  // The branch comes from the employee's record as it is now, not from the payslip; `payRun`
  // stores the same choice on the payslips after booking.
  const placed = run.payslips.map((payslip, index) => {
    const levyOf = (rate: LevyRate) => levies[index]?.(rate) ?? 0;
    return { payslip, levyOf, branchId: branchFor(employees.find(context, payslip.employeeId)) };
  });
  const parts = [...Map.groupBy(placed, ({ branchId }) => branchId)].map(([branchId, staff]): [string, Part] => {
    const payslips = staff.map(({ payslip }) => payslip);
    const levy = (rate: LevyRate) => sumBy(staff, ({ levyOf }) => levyOf(rate));
    // The summed levies must come after the spread: they replace the ones that `payrollTotals`
    // would round for this branch alone.
    const totals = { ...payrollTotals(payslips, run.rates), totalSdl: levy('sdlRate'), totalWcf: levy('wcfRate') };
    return [branchId, { ...totals, payslips }];
  });
  return new Map(parts);
}

/** What Accounting had settled for a branch's part of a paid run that was cancelled: its project, account and bank. */
function settledBefore(context: TenantContext, { payrollRunId }: PayrollRun, branchId: string) {
  // Each branch has its own expense and its own journal entry, and Accounting may have given them
  // different projects, so the two are looked up separately. A branch that had no part in the
  // earlier run finds neither.
  const expense = documents
    .list(context, { documentType: 'expense', sourceRecordId: payrollRunId })
    .find((own) => own.branchId === branchId);
  const journal = listEntries(context, { referenceId: payrollRunId }).find((own) => own.branchId === branchId);
  return { expense, deductionsProjectId: journal?.projectId ?? undefined };
}

/**
 * The net pay leaves the bank as one expense of each branch. What was withheld, and the employer's own contributions,
 * are costs of the same month that stay owed to the authorities. `former` is the paid run that this one replaces.
 */
export function bookPayroll(context: TenantContext, run: PayrollRun, payDate: string, former?: PayrollRun): void {
  // Set only if the earlier run was paid on a day that is locked by now. It feeds the note on the
  // expense; the day of booking was already chosen by the caller.
  const lockedDay = former?.payDate && !isOpenDay(context, former.payDate) ? former.payDate : undefined;
  const parts = partsOf(context, run);
  // The branch is named only when the run is spread over several.
  const placeOf = (branchId: string) => (parts.size > 1 ? ` · ${branches.get(context, branchId).name}` : '');
  const titleOf = (branchId: string) => {
    const place = placeOf(branchId);
    return inBoth([
      `Salaries for ${MONTH.format(new Date(run.periodStart))} (${run.payrollRunNumber})${place}`,
      `Mishahara ya ${MONTH_SW.format(new Date(run.periodStart))} (${run.payrollRunNumber})${place}`,
    ]);
  };
  const notes =
    lockedDay &&
    inBoth([
      `First paid on ${formatDayFirst(lockedDay)}, in a period that has been locked since.`,
      `Ililipwa kwanza ${formatDayFirst(lockedDay)}, katika kipindi ambacho kimefungwa tangu hapo.`,
    ]);
  for (const [branchId, part] of parts) {
    const title = titleOf(branchId);
    // With no earlier run the fields below fall back to a bank transfer, the salaries account and
    // no project.
    const { expense, deductionsProjectId } = former ? settledBefore(context, former, branchId) : {};
    // A branch whose deductions use up the whole pay has no expense, but what was withheld is
    // still owed and is posted below.
    if (part.totalNetPay > 0) {
      bookStaffExpense(context, {
        branchId,
        issueDate: payDate,
        customerName: inBoth(['Staff salaries', 'Mishahara ya wafanyakazi']) + placeOf(branchId),
        paymentMethod: expense?.paymentMethod ?? 'bank_transfer',
        projectId: expense?.projectId,
        sourceRecordId: run.payrollRunId,
        notes,
        lines: [
          {
            description: title,
            quantity: 1,
            unitPrice: part.totalNetPay,
            taxRate: 0,
            accountCode: expense?.accountCode ?? ACCOUNT.salaries,
          },
        ],
      });
    }
    postDeductions(context, run, part, { date: payDate, branchId, title, projectId: deductionsProjectId });
  }
}

/**
 * Both sides of the entry come to the deductions plus the employer's contributions. For a gross of
 * 560,000 with 74,720 withheld, 56,000 of employer's NSSF and 22,400 of levies, the debits are
 * 74,720 and 78,400, and the credits 18,720 PAYE, 112,000 NSSF and 22,400 levies: 153,120 each.
 * With the net pay of 485,280 from the expense, the salaries account reaches the full gross.
 */
function postDeductions(
  context: TenantContext,
  run: PayrollRun,
  part: Part,
  { title, ...entry }: { date: string; branchId: string; title: string; projectId: string | undefined },
): void {
  const levies = part.totalSdl + part.totalWcf;
  // The amounts typed for the month. They are part of `totalDeductions`, so they are taken out of
  // the NHIF and HESLB remainder below and credited on a line of their own.
  const otherDeductions = sumBy(part.payslips, ({ deductionAmount }) => deductionAmount);
  postEntry(context, {
    ...entry,
    narration: inBoth([`Deductions and contributions · ${title}`, `Makato na michango · ${title}`]),
    source: sourceOf(run),
    lines: [
      debit(ACCOUNT.salaries, toMinorUnits(part.totalDeductions)),
      debit(ACCOUNT.employerContributions, toMinorUnits(part.totalNssfEmployer + levies)),
      credit(ACCOUNT.payePayable, toMinorUnits(part.totalPaye)),
      credit(ACCOUNT.pensionPayable, toMinorUnits(part.totalNssf + part.totalNssfEmployer)),
      credit(ACCOUNT.payrollLeviesPayable, toMinorUnits(levies)),
      credit(
        ACCOUNT.accruedExpenses,
        toMinorUnits(part.totalDeductions - part.totalPaye - part.totalNssf - otherDeductions),
        inBoth(['NHIF and HESLB', 'NHIF na HESLB']),
      ),
      credit(ACCOUNT.accruedExpenses, toMinorUnits(otherDeductions), inBoth(['Other deductions', 'Makato mengine'])),
    ],
  });
}

/** Takes the salaries and the deductions of a paid run out of the books. Of any other run there is nothing in them. */
export function unbookPayroll(context: TenantContext, run: PayrollRun): void {
  // `cancelRun` calls this before it changes the status, so a refusal for a locked period leaves
  // the run as paid.
  unbookStaffExpense(context, run.payrollRunId);
  reverseEntries(context, sourceOf(run));
}
