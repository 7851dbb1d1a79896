import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import { type SavingsAccount, type SavingsTransaction, signedAmount } from '#contract/microfinance/savings.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { reverseEntries } from '#server/ledger/posting.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, logChange } from '../change-log.ts';
import { shillings } from '../client-messages.ts';
import { creditShillings, debitShillings, MONEY_ACCOUNTS, post } from '../loans/loan-postings.ts';

const DAYS_A_YEAR = 365;

interface StoredAccount extends SavingsAccount {
  /** The last day for which interest has been worked out. */
  interestThrough?: string;
}

export const savingsAccounts = defineCollection<StoredAccount, 'savingsAccountId'>({
  name: 'mf-savings-accounts',
  module: 'microfinance',
  noun: 'savings account',
  idField: 'savingsAccountId',
  byBranch: true,
  indexes: ['clientId'],
});

export const savingsTransactions = defineCollection<SavingsTransaction & { branchId?: string }, 'transactionId'>({
  name: 'mf-savings-transactions',
  module: 'microfinance',
  noun: 'savings transaction',
  idField: 'transactionId',
  byBranch: true,
  indexes: ['savingsAccountId'],
});

type Movement = Omit<SavingsTransaction, 'transactionId' | 'transactionNumber' | 'savingsAccountId' | 'clientId'>;

const sourceOf = ({ transactionId }: SavingsTransaction) => ({ type: 'mf_savings', id: transactionId });

function standingTransactions(context: TenantContext, savingsAccountId: string): SavingsTransaction[] {
  return savingsTransactions.list(context, { savingsAccountId, status: 'confirmed' }, { orderBy: 'transactionDate' });
}

export function restateBalances(
  context: TenantContext,
  { savingsAccountId, minimumBalance }: SavingsAccount,
): SavingsAccount {
  const standing = standingTransactions(context, savingsAccountId);
  const currentBalance = roundMoney(sumBy(standing, signedAmount));
  return savingsAccounts.update(context, savingsAccountId, {
    currentBalance,
    availableBalance: Math.max(0, roundMoney(currentBalance - minimumBalance)),
    totalDeposits: roundMoney(
      sumBy(standing, ({ transactionType, amount }) => (transactionType === 'deposit' ? amount : 0)),
    ),
  });
}

function book(context: TenantContext, account: SavingsAccount, movement: Movement): SavingsTransaction {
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
  const [debited, credited] =
    signedAmount(booked) > 0 ? [other, ACCOUNT.clientSavings] : [ACCOUNT.clientSavings, other];
  post(context, account, sourceOf(booked), {
    date: booked.transactionDate,
    narration: `Savings ${booked.transactionType.replace('_', ' ')} ${transactionNumber}, account ${accountNumber}`,
    lines: [debitShillings(debited, booked.amount), creditShillings(credited, booked.amount)],
  });
  restateBalances(context, account);
  return booked;
}

export function moveSavings(context: TenantContext, account: SavingsAccount, movement: Movement): SavingsTransaction {
  const amount = roundMoney(movement.amount);
  if (amount <= 0) refuse(400, 'invalid_amount', 'Enter an amount above zero.');
  if (account.status !== 'active')
    refuse(409, 'account_not_active', `Account ${account.accountNumber} is ${account.status}.`);
  if (movement.transactionDate > today()) refuse(400, 'future_date', 'A transaction cannot be dated in the future.');
  if (movement.transactionType === 'withdrawal' && amount > account.availableBalance) {
    const kept =
      account.minimumBalance > 0 ? ` The account keeps a minimum of ${shillings(account.minimumBalance)}.` : '';
    refuse(409, 'insufficient_balance', `Only ${shillings(account.availableBalance)} can be withdrawn.${kept}`);
  }
  const after = book(context, account, { ...movement, amount });
  logChange(context, savingsTransactions, { action: 'created', after });
  return after;
}

export function reverseSavings(context: TenantContext, transaction: SavingsTransaction, reason: string): void {
  if (transaction.status === 'reversed') refuse(409, 'invalid_status', 'This transaction has already been reversed.');
  const account = savingsAccounts.get(context, transaction.savingsAccountId);
  if (account.status === 'closed') refuse(409, 'account_not_active', `Account ${account.accountNumber} is closed.`);
  if (signedAmount(transaction) > account.currentBalance) {
    refuse(409, 'insufficient_balance', 'That money has been withdrawn since. Reverse the withdrawal first.');
  }
  const changes = { status: 'reversed', reversalReason: reason } as const;
  changeRecord(context, savingsTransactions, transaction.transactionId, changes, { action: 'reversed', reason });
  reverseEntries(context, sourceOf(transaction));
  restateBalances(context, account);
}

/**
 * Credits the interest of every day up to `lastDay` that has had none, on that day's closing balance, and answers it.
 * 60,000 at 7.3% earn 12 a day.
 */
export function creditInterest(context: TenantContext, account: StoredAccount, lastDay: string): number {
  const { savingsAccountId, interestThrough, interestRatePerAnnum } = account;
  const standing = standingTransactions(context, savingsAccountId);
  const firstDay = interestThrough ? addDays(interestThrough, 1) : standing[0]?.transactionDate;
  if (!firstDay || firstDay > lastDay) return 0;

  // Each amount earns from its own day, or from the first day without interest.
  const balanceDays = sumBy(standing, (transaction) => {
    const from = transaction.transactionDate > firstDay ? transaction.transactionDate : firstDay;
    return signedAmount(transaction) * Math.max(0, daysBetween(from, lastDay) + 1);
  });
  const amount = Math.max(0, roundMoney((balanceDays * interestRatePerAnnum) / 100 / DAYS_A_YEAR));
  savingsAccounts.update(context, savingsAccountId, { interestThrough: lastDay });
  if (amount > 0) {
    book(context, account, {
      transactionType: 'interest_credit',
      amount,
      transactionDate: lastDay,
      performedByUserId: 'system',
    });
  }
  return amount;
}
