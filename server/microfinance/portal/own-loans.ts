/*
 * Turns loans and payments into the shapes a borrower is shown, and adds up what is owed.
 * installmentsOf is the base: arrears and summaries are worked out from its lines, and totalsOf
 * then adds the summaries. Statuses are read and not worked out here, so a loan must come with its
 * schedule already brought up to date.
 */
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import type {
  BorrowerInstallment,
  BorrowerPayment,
  BorrowerTotals,
  LoanSummary,
} from '#contract/microfinance/portal/borrower-portal.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { only } from '#server/platform/only.ts';
import { amountToAsk } from '../collections/reminders.ts';

/**
 * A loan without a schedule gives no lines. A missing totalPaid counts as 0, since otherwise the
 * subtraction in unpaidOf would give NaN.
 */
export function installmentsOf({ schedule = [] }: Loan): BorrowerInstallment[] {
  return schedule.map(
    ({ installmentNumber, dueDate, principal, interest, fees, total, totalPaid = 0, status, daysOverdue }) => ({
      installmentNumber,
      dueDate,
      principalDue: principal,
      interestDue: interest,
      feesDue: fees,
      totalDue: total,
      totalPaid,
      status,
      daysOverdue,
    }),
  );
}

/**
 * Two lines of 100, one with 40 paid, leave 160.
 */
const unpaidOf = (lines: BorrowerInstallment[]) =>
  roundMoney(sumBy(lines, ({ totalDue, totalPaid }) => totalDue - totalPaid));
const overdueLines = (loan: Loan) => installmentsOf(loan).filter(({ status }) => status === 'overdue');

export const arrearsOf = (loan: Loan) => unpaidOf(overdueLines(loan));

/** Of a late loan, the next payment is all that has fallen due. */
export function summaryOf(loan: Loan): LoanSummary & { loanId: string } {
  const installments = installmentsOf(loan);
  // An amount of 0 to ask for becomes undefined, so that the field is absent when nothing is to be
  // paid. The outstanding balance comes from the schedule lines, but totalPaid from the loan
  // itself.
  return {
    ...only(loan, 'loanId', 'loanNumber', 'productName', 'status'),
    ...only(loan, 'principalAmount', 'daysInArrears', 'disbursedAt', 'maturityDate'),
    totalRepayable: roundMoney(sumBy(installments, ({ totalDue }) => totalDue)),
    totalPaid: loan.totalRepaid,
    outstandingBalance: unpaidOf(installments),
    nextDueDate: loan.dueNowSince ?? loan.nextDueDate,
    nextDueAmount: amountToAsk(loan) || undefined,
    overdueInstallments: overdueLines(loan).length,
  };
}

export function totalsOf(summaries: readonly LoanSummary[]): BorrowerTotals {
  return {
    totalBorrowed: sumBy(summaries, ({ principalAmount }) => principalAmount),
    totalRepaid: sumBy(summaries, ({ totalPaid }) => totalPaid),
    outstandingBalance: sumBy(summaries, ({ outstandingBalance }) => outstandingBalance),
  };
}

export function asBorrowerPayment({
  loanId,
  paymentDate,
  totalAmount,
  method,
  reference,
  paymentNumber,
}: Payment): BorrowerPayment {
  return {
    loanId,
    paidAt: paymentDate,
    amount: totalAmount,
    paymentMethod: method,
    referenceNumber: reference || paymentNumber,
  };
}
