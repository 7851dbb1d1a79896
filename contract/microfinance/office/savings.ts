/*
 * Describes savings accounts and their transactions, and gives the sign with which a transaction
 * moves a balance. The two constant lists are the source of the types for an account's kind and
 * status, so a value that is added to a list widens the type as well. `SavingsTerms` stands apart
 * from the account because the requests that open and change an account send it too.
 */
import type { PayoutMethod } from '../loans/loan.ts';

/**
 * Without `as const` the elements would widen to `string`, and `accountType` would accept any
 * text.
 */
export const SAVINGS_KINDS = ['voluntary', 'compulsory', 'fixed_deposit', 'group'] as const;
export const SAVINGS_STATUSES = ['active', 'frozen', 'closed'] as const;

export interface SavingsTerms {
  accountType: (typeof SAVINGS_KINDS)[number];
  minimumBalance: number;
  /** In percent. */
  interestRatePerAnnum: number;
  compulsoryAmount?: number;
}

export interface SavingsAccount extends SavingsTerms {
  savingsAccountId: string;
  accountNumber: string;
  clientId: string;
  clientName?: string;
  branchId?: string;
  linkedLoanId?: string;
  status: (typeof SAVINGS_STATUSES)[number];
  currentBalance: number;
  /** What can be withdrawn. */
  availableBalance: number;
  totalDeposits: number;
  createdAt?: string;
}

export interface SavingsTransaction {
  transactionId: string;
  transactionNumber: string;
  savingsAccountId: string;
  clientId: string;
  transactionType: 'deposit' | 'withdrawal' | 'interest_credit' | 'transfer_in' | 'transfer_out';
  amount: number;
  transactionDate: string;
  /** Interest has none. */
  method?: PayoutMethod;
  reference?: string;
  mobileMoneyTransactionId?: string;
  description?: string;
  performedByUserId?: string;
  status?: 'confirmed' | 'reversed';
  reversalReason?: string;
}

/** What it does to the balance, while it stands. */
export function signedAmount({ transactionType, amount }: SavingsTransaction): number {
  // Amounts are expected without a sign: a withdrawal of 5000 gives -5000, and an
  // `interest_credit` of 120 stays 120. A new outgoing type has to be named here, or it would
  // count as money in. `status` is not read, so a caller that adds up transactions has to leave
  // out the reversed ones first.
  return transactionType === 'withdrawal' || transactionType === 'transfer_out' ? -amount : amount;
}
