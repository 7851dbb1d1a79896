import type { LoanBalances, LoanFacts, Payment } from '#contract/microfinance/loans/loan.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import type { BookLine, Parts } from './book-lines.ts';
import type { LoanEvent, LoanTerms } from './loan-book.ts';

/** The balances and `lines` follow from `terms` and `events`, and are kept so that a list need not play every loan. */
export interface StoredLoan extends LoanFacts, LoanBalances {
  terms: LoanTerms;
  events: LoanEvent[];
  lines: BookLine[];
  /** What was moved between its parts without a repayment, by the day on which it was booked. */
  transfers?: Record<string, Parts>;
  /** The branch that paid it out, once it has moved to another. */
  bookedBranchId?: string;
  /** The day of the last promise to pay, which older ones lack. */
  promisedOn?: string;
  /** What had been repaid by then on that day; for an older promise, in all. */
  repaidWhenPromised?: number;
}

export const loans = defineCollection<StoredLoan, 'loanId'>({
  name: 'mf-loans',
  module: 'microfinance',
  noun: 'loan',
  idField: 'loanId',
  byBranch: true,
  indexes: ['clientId'],
});

export function loanInPath(context: MemberContext & { params: { loanId: string } }): StoredLoan {
  return getInScope(context, loans, context.params.loanId);
}

interface StoredPayment extends Payment {
  isRecovery?: boolean;
  /** The branch that took the money, once its loan has moved to another. */
  bookedBranchId?: string;
}

export const payments = defineCollection<StoredPayment, 'paymentId'>({
  name: 'mf-payments',
  module: 'microfinance',
  noun: 'payment',
  idField: 'paymentId',
  idPrefix: 'repayment',
  byBranch: true,
  indexes: ['loanId'],
});

/** For a record that may name one of its client's loans. */
export function requireLoanOf(context: MemberContext, clientId: string, loanId: string | undefined): void {
  if (!loanId || getInScope(context, loans, loanId).clientId === clientId) return;
  refuse(400, 'loan_of_another_client', ['This loan belongs to another client.', 'Mkopo huu ni wa mteja mwingine.']);
}
