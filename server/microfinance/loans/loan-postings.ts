/*
 * Keeps the ledger in step with a loan. Payout, repayment, correction and write-off each build
 * balanced lines and hand them to post under a source, a type and id that follow from the record.
 * As the same record gives the same source, posting again replaces the entry instead of adding a
 * second, and removal finds it without a stored reference. takeOver carries balances along when a
 * record changes branch, and removePostings clears what the others booked.
 */
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Payment } from '#contract/microfinance/loans/loan.ts';
import { toMinorUnits } from '#contract/money.ts';
import { ensureStandardAccounts } from '#server/ledger/accounts.ts';
import {
  credit,
  debit,
  deleteEntries,
  heldByBranch,
  moveBetweenBranches,
  type PostingLine,
  replaceEntry,
} from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { nothing } from './book-lines.ts';
import type { StoredLoan } from './loan-records.ts';

/**
 * Keyed by the payment methods of the contract, so a method added there does not compile until it
 * has an account here.
 */
export const MONEY_ACCOUNTS: Record<Payment['method'], string> = {
  cash: ACCOUNT.cash,
  mobile_money: ACCOUNT.mobileMoney,
  bank_transfer: ACCOUNT.bank,
  cheque: ACCOUNT.bank,
  standing_order: ACCOUNT.bank,
  direct_debit: ACCOUNT.bank,
};

type Source = { type: string; id: string };

const payoutSource = ({ loanId }: StoredLoan): Source => ({ type: 'mf_loan', id: loanId });
const writeOffSource = ({ loanId }: StoredLoan): Source => ({ type: 'mf_write_off', id: loanId });
/**
 * The day is part of the id, so a loan has one correction entry a day, while payout and write-off
 * have one for the whole loan.
 */
const transferSource = ({ loanId }: StoredLoan, day: string): Source => ({
  type: 'mf_transfer',
  id: `${loanId}/${day}`,
});
export const repaymentSource = ({ paymentId }: Payment): Source => ({ type: 'mf_repayment', id: paymentId });

/** Other ids than those of the records, whose own entries are replaced and removed apart from these. */
const moveSource = (id: string): Source => ({ type: 'mf_branch_move', id: `${id}/branch` });

/**
 * The ledger counts in minor units and loans in shillings. The default of 0 lets callers pass
 * optional amounts as they are.
 */
export const debitShillings = (account: string, amount = 0) => debit(account, toMinorUnits(amount));
export const creditShillings = (account: string, amount = 0) => credit(account, toMinorUnits(amount));

/** Money stays in the books of the branch that paid it out or took it. */
const bookedAt = ({ branchId, bookedBranchId = branchId }: { branchId?: string; bookedBranchId?: string }) => ({
  branchId: bookedBranchId,
});

interface LoanEntry {
  date: string;
  narration: string;
  lines: PostingLine[];
}

export function post(
  context: TenantContext,
  { branchId }: { branchId?: string },
  source: Source,
  entry: LoanEntry,
): void {
  const codes = entry.lines.map(({ accountCode }) => accountCode);
  // The accounts are ensured before the entry that names them is written.
  ensureStandardAccounts(context, codes);
  // branchId comes after the spread and so decides the branch of the entry.
  replaceEntry(context, source, { ...entry, branchId });
}

/** After a move, what another branch still holds of a record is taken over by the present one. */
export function takeOver(
  context: TenantContext,
  { id, branchId, number }: { id: string; branchId: string; number: string },
  accountCode: string,
  sourceIds: readonly string[],
): void {
  const source = moveSource(id);
  const narration = inBoth([`${number} moved to another branch`, `${number} umehamia tawi lingine`]);
  // Earlier moves are counted along with the original entries, so a second move starts from where
  // the balance lies now, not from the branch that first booked it.
  for (const { branchId: from, minorUnits } of heldByBranch(context, [...sourceIds, source.id], accountCode))
    moveBetweenBranches(context, { source, narration }, { accountCode, minorUnits, from, to: branchId });
}

export function postPayout(context: TenantContext, loan: StoredLoan): void {
  // The client owes the full principal, though fees may be held back: of 600,000 with 588,000
  // handed over, 12,000 is credited to loan fees. Without netDisbursed the whole principal counts
  // as handed over and the fee is 0.
  const { principalAmount, netDisbursed = principalAmount, disbursementMethod = 'cash' } = loan;
  post(context, bookedAt(loan), payoutSource(loan), {
    date: loan.disbursedAt,
    narration: inBoth([`Loan ${loan.loanNumber} paid out`, `Mkopo ${loan.loanNumber} umetolewa`]),
    lines: [
      debitShillings(ACCOUNT.clientLoans, principalAmount),
      creditShillings(MONEY_ACCOUNTS[disbursementMethod], netDisbursed),
      creditShillings(ACCOUNT.loanFees, principalAmount - netDisbursed),
    ],
  });
}

/** Interest, fees and penalties are income when they are paid. */
export function postRepayment(context: TenantContext, loan: StoredLoan, payment: Payment & { isRecovery?: boolean }) {
  // Insurance is added to the debit and credited to other income, so it balances itself. The rest
  // balances when principal, interest, fees and penalty add up to totalAmount, as 200,000 and
  // 12,000 do for 212,000.
  const { totalAmount, insuranceApplied = 0 } = payment;
  // A bookedBranchId on the payment decides first, then the payment's own branchId, then that of
  // the loan.
  post(context, bookedAt({ branchId: loan.branchId, ...payment }), repaymentSource(payment), {
    date: payment.paymentDate,
    narration: inBoth([
      `Repayment ${payment.paymentNumber} of loan ${loan.loanNumber}`,
      `Rejesho ${payment.paymentNumber} la mkopo ${loan.loanNumber}`,
    ]),
    lines: [
      debitShillings(MONEY_ACCOUNTS[payment.method], totalAmount + insuranceApplied),
      creditShillings(payment.isRecovery ? ACCOUNT.loansRecovered : ACCOUNT.clientLoans, payment.principalApplied),
      creditShillings(ACCOUNT.interestIncome, payment.interestApplied),
      creditShillings(ACCOUNT.loanFees, payment.feesApplied),
      creditShillings(ACCOUNT.loanPenalties, payment.penaltyApplied),
      creditShillings(ACCOUNT.otherIncome, insuranceApplied),
    ],
  });
}

/** What counts as another part of the loan than it was booked as, with no money received. */
export function postTransfers(context: TenantContext, loan: StoredLoan, days = Object.keys(loan.transfers ?? {})) {
  for (const day of days) {
    // A day that no longer has a transfer is posted with empty parts, so that its former entry is
    // replaced and does not linger.
    const { principal, interest, fees, penalty } = loan.transfers?.[day] ?? nothing();
    // From the day of the write-off the principal is no longer in client loans, so a change to it
    // goes to loans recovered.
    const isRecovery = loan.writtenOffAt !== undefined && loan.writtenOffAt <= day;
    // The four lines are credits, so the parts must add up to zero: 1,000 more interest goes with
    // 1,000 less principal. No money moved, so the loan's present branch is used, not the one that
    // paid out.
    post(context, loan, transferSource(loan, day), {
      date: day,
      narration: inBoth([
        `Loan ${loan.loanNumber}: interest and principal corrected`,
        `Mkopo ${loan.loanNumber}: riba na mtaji vimerekebishwa`,
      ]),
      lines: [
        creditShillings(isRecovery ? ACCOUNT.loansRecovered : ACCOUNT.clientLoans, principal),
        creditShillings(ACCOUNT.interestIncome, interest),
        creditShillings(ACCOUNT.loanFees, fees),
        creditShillings(ACCOUNT.loanPenalties, penalty),
      ],
    });
  }
}

export function postWriteOff(context: TenantContext, loan: StoredLoan): void {
  // A loan that is not written off, or no longer is, loses its entry, so this can be called after
  // each change without asking first.
  if (!loan.writtenOffAt) return deleteEntries(context, writeOffSource(loan));
  post(context, loan, writeOffSource(loan), {
    date: loan.writtenOffAt,
    narration: inBoth([`Loan ${loan.loanNumber} written off`, `Mkopo ${loan.loanNumber} umefutwa kwenye vitabu`]),
    lines: [
      debitShillings(ACCOUNT.badDebts, loan.writtenOffAmount),
      creditShillings(ACCOUNT.clientLoans, loan.writtenOffAmount),
    ],
  });
}

export function sourcesOf(loan: StoredLoan, repayments: readonly Payment[]): Source[] {
  const transfers = Object.keys(loan.transfers ?? {}).map((day) => transferSource(loan, day));
  return [payoutSource(loan), writeOffSource(loan), ...transfers, ...repayments.map(repaymentSource)];
}

export function removePostings(context: TenantContext, loan: StoredLoan, repayments: readonly Payment[]): void {
  // Correction entries are found through loan.transfers and repayments through the list given, so
  // both must still be complete when this runs. The branch move is added here because sourcesOf
  // leaves it out.
  for (const source of [...sourcesOf(loan, repayments), moveSource(loan.loanId)]) deleteEntries(context, source);
}
