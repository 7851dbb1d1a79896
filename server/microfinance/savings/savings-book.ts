import { inBoth } from '#contract/both-languages.ts';
import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { type SavingsAccount, type SavingsTransaction, signedAmount } from '#contract/microfinance/office/savings.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { reverseEntries } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { statusInEnglish, statusInSwahili } from '#server/platform/status-words.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, logChange } from '../change-log.ts';
import { shillings } from '../client-messages.ts';
import { creditShillings, debitShillings, MONEY_ACCOUNTS, post } from '../loans/loan-postings.ts';

const DAYS_A_YEAR = 365;

interface StoredAccount extends SavingsAccount {
  /** The last day for which interest has been worked out. */
  interestThrough?: string;
  /** What later entries and reversals have changed in the interest of those days. The next credit settles it. */
  interestAdjustment?: number;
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
    narration: inBoth([
      `Savings ${booked.transactionType.replace('_', ' ')} ${transactionNumber}, account ${accountNumber}`,
      `Muamala wa akiba ${transactionNumber}, akaunti ${accountNumber}`,
    ]),
    lines: [debitShillings(debited, booked.amount), creditShillings(credited, booked.amount)],
  });
  restateBalances(context, account);
  return booked;
}

/** The least that the account has held at the close of this day or a later one. */
function lowestBalanceSince(context: TenantContext, { savingsAccountId }: SavingsAccount, firstDay: string): number {
  const closingBalances = new Map([[firstDay, 0]]);
  let balance = 0;
  for (const transaction of standingTransactions(context, savingsAccountId)) {
    balance = roundMoney(balance + signedAmount(transaction));
    closingBalances.set(transaction.transactionDate > firstDay ? transaction.transactionDate : firstDay, balance);
  }
  return Math.min(...closingBalances.values());
}

function interestOn(amount: number, { interestRatePerAnnum }: SavingsAccount, firstDay: string, lastDay: string) {
  return (amount * Math.max(0, daysBetween(firstDay, lastDay) + 1) * interestRatePerAnnum) / 100 / DAYS_A_YEAR;
}

/** For a change of the balance on a day that has had its interest. */
function adjustInterest(context: TenantContext, account: StoredAccount, change: number, day: string): void {
  const { savingsAccountId, interestThrough, interestAdjustment = 0 } = account;
  if (!interestThrough) return;
  const missed = interestOn(change, account, day, interestThrough);
  savingsAccounts.update(context, savingsAccountId, { interestAdjustment: interestAdjustment + missed });
}

function requireFunds(context: TenantContext, account: SavingsAccount, amount: number, day: string): void {
  const { minimumBalance, availableBalance } = account;
  const available = Math.max(0, roundMoney(lowestBalanceSince(context, account, day) - minimumBalance));
  if (amount <= available) return;
  const [when, siku] = available < availableBalance ? [' on that date', ' siku hiyo'] : ['', ''];
  const minimum = shillings(minimumBalance);
  const [kept, kinachobaki] =
    minimumBalance > 0
      ? [` The account keeps a minimum of ${minimum}.`, ` Akaunti hubaki na angalau ${minimum}.`]
      : ['', ''];
  refuse(409, 'insufficient_balance', [
    `Only ${shillings(available)} can be withdrawn${when}.${kept}`,
    `Ni ${shillings(available)} tu zinazoweza kutolewa${siku}.${kinachobaki}`,
  ]);
}

export function moveSavings(context: TenantContext, account: StoredAccount, movement: Movement): SavingsTransaction {
  const amount = roundMoney(movement.amount);
  if (amount <= 0) refuse(400, 'invalid_amount', ['Enter an amount above zero.', 'Weka kiasi zaidi ya sifuri.']);
  if (account.status !== 'active')
    refuse(409, 'account_not_active', [
      `Account ${account.accountNumber} is ${statusInEnglish(account.status)}.`,
      `Hali ya akaunti ${account.accountNumber} ni "${statusInSwahili(account.status)}".`,
    ]);
  if (movement.transactionDate > today())
    refuse(400, 'future_date', [
      'A transaction cannot be dated in the future.',
      'Muamala hauwezi kuwa na tarehe ya baadaye.',
    ]);
  if (movement.transactionType === 'withdrawal') requireFunds(context, account, amount, movement.transactionDate);
  const after = book(context, account, { ...movement, amount });
  adjustInterest(context, account, signedAmount(after), after.transactionDate);
  logChange(context, savingsTransactions, { action: 'created', after });
  return after;
}

export function reverseSavings(context: TenantContext, transaction: SavingsTransaction, reason: string): void {
  if (transaction.status === 'reversed')
    refuse(409, 'invalid_status', ['This transaction has already been reversed.', 'Muamala huu umeshabatilishwa.']);
  const account = savingsAccounts.get(context, transaction.savingsAccountId);
  if (account.status === 'closed')
    refuse(409, 'account_not_active', [
      `Account ${account.accountNumber} is closed.`,
      `Akaunti ${account.accountNumber} imefungwa.`,
    ]);
  if (signedAmount(transaction) > account.currentBalance) {
    refuse(409, 'insufficient_balance', [
      'That money has been withdrawn since. Reverse the withdrawal first.',
      'Fedha hizo zimeshatolewa. Batilisha utoaji huo kwanza.',
    ]);
  }
  const changes = { status: 'reversed', reversalReason: reason } as const;
  changeRecord(context, savingsTransactions, transaction.transactionId, changes, { action: 'reversed', reason });
  reverseEntries(context, sourceOf(transaction));
  if (transaction.transactionType === 'interest_credit') {
    // Interest that is taken back by hand is not withheld from the next credit as well.
    const { interestAdjustment: owed = 0 } = account;
    const interestAdjustment = Math.max(owed, Math.min(0, owed + transaction.amount));
    savingsAccounts.update(context, account.savingsAccountId, { interestAdjustment });
  } else adjustInterest(context, account, -signedAmount(transaction), transaction.transactionDate);
  restateBalances(context, account);
}

/**
 * Credits the interest of every day up to `lastDay` that has had none, on that day's closing balance, and answers it.
 * 60,000 at 7.3% earn 12 a day.
 */
export function creditInterest(context: TenantContext, account: StoredAccount, lastDay: string): number {
  const { savingsAccountId, interestThrough, interestAdjustment = 0 } = account;
  const standing = standingTransactions(context, savingsAccountId);
  const firstDay = interestThrough ? addDays(interestThrough, 1) : standing[0]?.transactionDate;
  if (!firstDay || firstDay > lastDay) return 0;

  // Each amount earns from its own day, or from the first day without interest.
  const earned = sumBy(standing, (transaction) => {
    const from = transaction.transactionDate > firstDay ? transaction.transactionDate : firstDay;
    return interestOn(signedAmount(transaction), account, from, lastDay);
  });
  const due = roundMoney(earned + interestAdjustment);
  const amount = Math.max(0, due);
  savingsAccounts.update(context, savingsAccountId, { interestThrough: lastDay, interestAdjustment: Math.min(0, due) });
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
