import type { LoanBalances, LoanFacts, Payment } from '#contract/microfinance/loan.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import type { BookLine, LoanEvent, LoanTerms } from './loan-book.ts';

/** The balances and `lines` follow from `terms` and `events`, and are kept so that a list need not play every loan. */
export interface StoredLoan extends LoanFacts, LoanBalances {
  terms: LoanTerms;
  events: LoanEvent[];
  lines: BookLine[];
}

export const loans = defineCollection<StoredLoan, 'loanId'>({
  name: 'mf-loans',
  module: 'microfinance',
  noun: 'loan',
  idField: 'loanId',
  byBranch: true,
  indexes: ['clientId'],
});

export const payments = defineCollection<Payment & { isRecovery?: boolean }, 'paymentId'>({
  name: 'mf-payments',
  module: 'microfinance',
  noun: 'payment',
  idField: 'paymentId',
  idPrefix: 'repayment',
  byBranch: true,
  indexes: ['loanId'],
});
