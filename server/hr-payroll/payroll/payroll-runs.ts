import { today } from '#contract/calendar-day.ts';
import { paidIn } from '#contract/hr-payroll/earned-salary.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import {
  computePay,
  LEGAL_DEFAULTS,
  payrollTotals,
  type PayrollTotals,
  type StatutoryDefaults,
} from '#contract/hr-payroll/pay-rules.ts';
import type { IssuedPayslip, PayrollRun, PayrollRunInput, Payslip } from '#contract/hr-payroll/payroll-run.ts';
import { roundMoney } from '#contract/money.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, type Changes } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { employees, ofEmployee } from '../people/employees.ts';
import { leaveRequests } from '../time/leave.ts';
import { bookPayroll, payingBranches, unbookPayroll } from './payroll-books.ts';

export const statutoryDefaults = defineCompanyValue('hr-statutory-defaults', LEGAL_DEFAULTS, { module: 'hr_payroll' });

export const payrollRuns = defineCollection<PayrollRun, 'payrollRunId'>({
  name: 'hr-payroll-runs',
  module: 'hr_payroll',
  noun: 'payroll run',
  idField: 'payrollRunId',
});

export const periodOf = (run: PayrollRun) => run.periodStart.slice(0, 7);

export const isFinalised = ({ status }: PayrollRun) => status !== 'draft' && status !== 'cancelled';

export function runsNewestFirst(context: TenantContext): PayrollRun[] {
  return payrollRuns
    .list(context)
    .toReversed()
    .toSorted((first, second) => second.periodStart.localeCompare(first.periodStart));
}

export function runOfMonth(context: TenantContext, month: string): PayrollRun | undefined {
  return payrollRuns.list(context, { periodStart: `${month}-01` }).find(({ status }) => status !== 'cancelled');
}

export function employeesToPay(context: TenantContext, month: string) {
  return paidIn(month, employees.list(context), leaveRequests.list(context, { leaveType: 'unpaid' }));
}

function audited(context: TenantContext, run: PayrollRun, action: string): PayrollRun {
  recordAudit(context, {
    entityType: 'payroll_run',
    entityId: run.payrollRunId,
    action,
    summary: run.payrollRunNumber,
  });
  return run;
}

/** A month's payslips and their sums, from what HR knows today and what was typed for the month. */
function figuresFor(
  context: TenantContext,
  month: string,
  typed: readonly PayrollRunInput['adjustments'][number][],
  rates: StatutoryDefaults,
): Pick<PayrollRun, 'payslips' | keyof PayrollTotals> {
  const typedFor = new Map(typed.map((adjustment) => [adjustment.employeeId, adjustment]));
  const branchFor = payingBranches(context);
  const payslips = employeesToPay(context, month).map((employee): Payslip => {
    const { allowanceAmount, overtimeAmount, deductionAmount } = typedFor.get(employee.employeeId) ?? {};
    return {
      ...ofEmployee(employee),
      employeeNumber: employee.employeeNumber,
      department: employee.department ?? '',
      branchId: branchFor(employee),
      ...computePay({ ...employee, allowanceAmount, overtimeAmount, deductionAmount }, rates),
    };
  });
  return { ...payrollTotals(payslips, rates), payslips };
}

function requirePayable({ payslips, totalNetPay }: Pick<PayrollRun, 'payslips' | 'totalNetPay'>): void {
  const overdrawn = payslips.find(({ netPay }) => netPay < 0);
  if (overdrawn)
    refuse(400, 'deductions_exceed_pay', [
      `The deductions of ${overdrawn.employeeName} (${overdrawn.employeeNumber}) exceed the pay.`,
      `Makato ya ${overdrawn.employeeName} (${overdrawn.employeeNumber}) yanazidi mshahara.`,
    ]);
  if (totalNetPay === 0)
    refuse(409, 'nobody_to_pay', [
      'There are no active employees to pay in this month.',
      'Hakuna wafanyakazi walio kazini wa kulipa mwezi huu.',
    ]);
}

/** A draft follows HR's records until it is processed. What was typed for it stays, and so do its rates. */
export function upToDate<Run extends PayrollRun>(context: TenantContext, run: Run): Run {
  return run.status === 'draft' ? { ...run, ...figuresFor(context, periodOf(run), run.payslips, run.rates) } : run;
}

export function createRun(context: TenantContext, { month, adjustments }: PayrollRunInput): PayrollRun {
  if (runOfMonth(context, month))
    refuse(409, 'payroll_run_exists', [
      'This month already has a payroll run.',
      'Mishahara ya mwezi huu imeshaandaliwa.',
    ]);
  const rates = statutoryDefaults.read(context);
  const figures = figuresFor(context, month, adjustments, rates);
  requirePayable(figures);

  const run = payrollRuns.insert(context, {
    ...figures,
    payrollRunNumber: nextNumber(context, `PAY-${month.slice(0, 4)}-`),
    periodStart: `${month}-01`,
    status: 'draft',
    paidAmount: 0,
    preparedByName: members.find(context, context.userId)?.fullName ?? '',
    rates,
  });
  return audited(context, run, 'created');
}

function changeRun(context: TenantContext, run: PayrollRun, action: string, changes: Changes<PayrollRun>): PayrollRun {
  return audited(context, payrollRuns.update(context, run.payrollRunId, changes), action);
}

export function processRun(context: TenantContext, run: PayrollRun): PayrollRun {
  if (run.status !== 'draft')
    refuse(409, 'payroll_run_not_draft', [
      'Only a draft payroll run can be processed.',
      'Ni rasimu ya mishahara pekee inayoweza kuthibitishwa.',
    ]);
  const { payslips, ...rest } = upToDate(context, run);
  requirePayable({ payslips, ...rest });
  return changeRun(context, run, 'processed', { ...payrollTotals(payslips, run.rates), payslips, status: 'processed' });
}

/** Whatever was paid. What the run has booked leaves the books with it, so a locked period refuses it as a whole. */
export function cancelRun(context: TenantContext, run: PayrollRun): PayrollRun {
  if (run.status === 'cancelled')
    refuse(409, 'payroll_run_cancelled', ['This payroll run is already cancelled.', 'Mishahara hii imeshaghairiwa.']);
  unbookPayroll(context, run);
  return changeRun(context, run, 'cancelled', { status: 'cancelled' });
}

/** The cancelled run of the same month that was paid last. */
function formerRun(context: TenantContext, { periodStart }: PayrollRun): PayrollRun | undefined {
  return payrollRuns
    .list(context, { periodStart, status: 'cancelled' })
    .filter(({ payDate }) => payDate)
    .at(-1);
}

/**
 * Part payments only add up. The books move once, with the payment that settles the run: on the day on which the run
 * that it replaces was paid, so that a corrected salary moves no wages into another month. A locked day stays as it is.
 */
export function payRun(context: TenantContext, run: PayrollRun, amount: number, dayOfPayment?: string): PayrollRun {
  if (run.status !== 'processed')
    refuse(409, 'payroll_run_not_processed', [
      'Only a processed payroll run can be paid.',
      'Ni mishahara iliyothibitishwa pekee inayoweza kulipwa.',
    ]);
  const paidAmount = roundMoney(run.paidAmount + amount);
  if (paidAmount > run.totalNetPay)
    refuse(400, 'amount_exceeds_outstanding', ['Amount exceeds outstanding balance', 'Kiasi kinazidi kilichobaki']);
  if (paidAmount < run.totalNetPay) return changeRun(context, run, 'partly paid', { paidAmount });

  const former = formerRun(context, run);
  const formerDay = former?.payDate && isOpenDay(context, former.payDate) ? former.payDate : undefined;
  const payDate = dayOfPayment ?? formerDay ?? today();
  bookPayroll(context, run, payDate, former);
  // Somebody may have been transferred since the run was processed.
  const branchFor = payingBranches(context);
  const payslips = run.payslips.map((payslip) => ({
    ...payslip,
    branchId: branchFor(employees.find(context, payslip.employeeId)),
  }));
  return changeRun(context, run, 'paid', { paidAmount, payDate, payslips, status: 'paid' });
}

/**
 * Whoever was paid is needed again when that month is corrected. The month's last paid run counts, even while it is
 * cancelled: a person entered twice can go once a correction has left them out.
 */
export function requireNeverPaid(context: TenantContext, { employeeId, fullName }: Employee): void {
  const paid = payrollRuns.list(context).filter(({ paidAmount }) => paidAmount > 0);
  const lastOfMonth = new Map(paid.map((run) => [run.periodStart, run]));
  const run = lastOfMonth.values().find(({ payslips }) => payslips.some((slip) => slip.employeeId === employeeId));
  if (run)
    refuse(409, 'employee_was_paid', [
      `${fullName} was paid in ${run.payrollRunNumber}, so the record must stay. Press Edit, and set the status to "Terminated".`,
      `${fullName} alilipwa kwenye ${run.payrollRunNumber}, kwa hiyo rekodi lazima ibaki. Bonyeza Hariri, kisha weka hali "Ameacha kazi".`,
    ]);
}

/** One employee's payslips, newest first. Drafts and cancelled runs are not theirs to see. */
export function payslipsOf(context: TenantContext, employeeId: string): IssuedPayslip[] {
  return runsNewestFirst(context)
    .filter(isFinalised)
    .flatMap((run) => {
      const { payrollRunNumber, status, payDate, createdByUserId, preparedByName } = run;
      const payslip = run.payslips.find((slip) => slip.employeeId === employeeId);
      return payslip
        ? [{ payrollRunNumber, period: periodOf(run), status, payDate, createdByUserId, preparedByName, payslip }]
        : [];
    });
}
