import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { type SavingsAccount, type SavingsTransaction, signedAmount } from '#contract/microfinance/office/savings.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { creditShillings, debitShillings, MONEY_ACCOUNTS, post, takeOver } from '../loans/loan-postings.ts';

export interface StoredAccount extends SavingsAccount {
  /** The branch where it was opened, once it has moved to another. */
  bookedBranchId?: string;
  /** The last day for which interest has been worked out. */
  interestThrough?: string;
  /** What is still to be settled of the interest of those days. */
  interestAdjustment?: number;
  /** The rates that held before the present one, each with its last day. */
  earlierRates?: { through: string; rate: number }[];
}

interface StoredTransaction extends SavingsTransaction {
  branchId?: string;
  /** It changes the interest of days that have had theirs. */
  isCorrection?: boolean;
}

export const savingsAccounts = defineCollection<StoredAccount, 'savingsAccountId'>({
  name: 'mf-savings-accounts',
  module: 'microfinance',
  noun: 'savings account',
  idField: 'savingsAccountId',
  byBranch: true,
  indexes: ['clientId'],
});

export const savingsTransactions = defineCollection<StoredTransaction, 'transactionId'>({
  name: 'mf-savings-transactions',
  module: 'microfinance',
  noun: 'savings transaction',
  idField: 'transactionId',
  byBranch: true,
  indexes: ['savingsAccountId'],
});

export type Movement = Omit<StoredTransaction, 'transactionId' | 'transactionNumber' | 'savingsAccountId' | 'clientId'>;

export const savingsSource = ({ transactionId }: SavingsTransaction) => ({ type: 'mf_savings', id: transactionId });

export function standingTransactions(context: TenantContext, savingsAccountId: string): SavingsTransaction[] {
  return savingsTransactions.list(context, { savingsAccountId, status: 'confirmed' }, { orderBy: 'transactionDate' });
}

/** For an account that has moved to another branch. */
export function takeOverSavings(context: TenantContext, account: StoredAccount): void {
  const { savingsAccountId, branchId, bookedBranchId, accountNumber: number } = account;
  if (!branchId || !bookedBranchId) return;
  const booked = savingsTransactions.list(context, { savingsAccountId }).map(({ transactionId }) => transactionId);
  takeOver(context, { id: savingsAccountId, branchId, number }, ACCOUNT.clientSavings, booked);
}

export function restateBalances(
  context: TenantContext,
  { savingsAccountId, minimumBalance }: SavingsAccount,
): SavingsAccount {
  const standing = standingTransactions(context, savingsAccountId);
  const currentBalance = roundMoney(sumBy(standing, signedAmount));
  const restated = savingsAccounts.update(context, savingsAccountId, {
    currentBalance,
    availableBalance: Math.max(0, roundMoney(currentBalance - minimumBalance)),
    totalDeposits: roundMoney(
      sumBy(standing, ({ transactionType, amount }) => (transactionType === 'deposit' ? amount : 0)),
    ),
  });
  takeOverSavings(context, restated);
  return restated;
}

export function book(context: TenantContext, account: SavingsAccount, movement: Movement): SavingsTransaction {
  const { savingsAccountId, clientId, branchId, accountNumber } = account;
  const transactionNumber = nextNumber(context, 'ST-', 5);
  const booked = savingsTransactions.insert(context, {
    ...movement,
    savingsAccountId,
    clientId,
    branchId,
    transactionNumber,
    status: 'confirmed',
  });
  const other = booked.method ? MONEY_ACCOUNTS[booked.method] : ACCOUNT.interestExpense;
  const change = signedAmount(booked);
  post(context, account, savingsSource(booked), {
    date: booked.transactionDate,
    narration: inBoth([
      `Savings ${booked.transactionType.replace('_', ' ')} ${transactionNumber}, account ${accountNumber}`,
      `Muamala wa akiba ${transactionNumber}, akaunti ${accountNumber}`,
    ]),
    lines: [debitShillings(other, change), creditShillings(ACCOUNT.clientSavings, change)],
  });
  restateBalances(context, account);
  return booked;
}
