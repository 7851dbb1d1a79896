import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import { signedAmount } from '#contract/microfinance/office/savings.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { eodRuns } from '../office/eod-runs.ts';
import {
  book,
  savingsAccounts,
  savingsTransactions,
  standingTransactions,
  type StoredAccount,
} from './savings-book.ts';

const DAYS_A_YEAR = 365;

export const yesterday = () => addDays(today(), -1);

/** 60,000 at 7.3% earn 12 a day. Each day has the rate that held on it. */
function interestOn(amount: number, account: StoredAccount, firstDay: string, lastDay: string): number {
  const { interestRatePerAnnum, earlierRates = [] } = account;
  let [from, percentDays] = [firstDay, 0];
  for (const { through, rate } of [...earlierRates, { through: lastDay, rate: interestRatePerAnnum }]) {
    const to = through < lastDay ? through : lastDay;
    if (to < from) continue;
    percentDays += (daysBetween(from, to) + 1) * rate;
    from = addDays(to, 1);
  }
  return (amount * percentDays) / 100 / DAYS_A_YEAR;
}

/** A negative amount takes interest back. In a locked month it is booked today. */
function bookInterest(
  context: TenantContext,
  account: StoredAccount,
  amount: number,
  day: string,
  isCorrection = true,
) {
  if (amount === 0) return;
  book(context, account, {
    transactionType: 'interest_credit',
    amount,
    transactionDate: day < transactionLock.read(context).date ? today() : day,
    performedByUserId: 'system',
    isCorrection,
  });
}

/** What the days up to `lastDay` that have had no interest have earned, each on its closing balance. */
export function interestDue(context: TenantContext, account: StoredAccount, lastDay: string): number | undefined {
  const { savingsAccountId, interestThrough, interestAdjustment = 0 } = account;
  const firstDay = interestThrough ? addDays(interestThrough, 1) : '';
  if (firstDay > lastDay) return undefined;
  const earned = sumBy(standingTransactions(context, savingsAccountId), (transaction) => {
    const from = transaction.transactionDate > firstDay ? transaction.transactionDate : firstDay;
    return interestOn(signedAmount(transaction), account, from, lastDay);
  });
  return roundMoney(earned + interestAdjustment);
}

/** Credits it, and answers how much that was. */
export function creditInterest(context: TenantContext, account: StoredAccount, lastDay: string): number {
  const due = interestDue(context, account, lastDay);
  if (due === undefined) return 0;
  const { savingsAccountId } = account;
  savingsAccounts.update(context, savingsAccountId, { interestThrough: lastDay, interestAdjustment: Math.min(0, due) });
  const amount = Math.max(0, due);
  bookInterest(context, account, amount, lastDay, false);
  return amount;
}

/**
 * What a change of the balance on this day would have earned in the credits since, with interest on the interest. A credit
 * that was reversed by hand stays so.
 */
function missedInterest(context: TenantContext, account: StoredAccount, change: number, day: string): number {
  const { savingsAccountId, interestThrough = '' } = account;
  const credits = savingsTransactions
    .list(context, { savingsAccountId, transactionType: 'interest_credit' })
    .filter(({ isCorrection }) => !isCorrection);
  const reversed = new Set(
    credits.flatMap(({ status, transactionDate }) => (status === 'reversed' ? transactionDate : [])),
  );
  const runDays = eodRuns.list(context).map(({ runDate = '' }) => runDate);
  const creditDays = new Set([...runDays, ...credits.map(({ transactionDate }) => transactionDate), interestThrough]);
  let [from, grown] = [day, change];
  for (const to of [...creditDays].filter((one) => one >= day && one <= interestThrough).sort()) {
    if (!reversed.has(to)) grown += interestOn(grown, account, from, to);
    from = addDays(to, 1);
  }
  return grown - change;
}

/**
 * After a change of the balance: puts right the interest of the days that have had theirs, as if it had been entered in
 * time. What has been withdrawn since is withheld from the next credit.
 */
export function correctInterest(context: TenantContext, savingsAccountId: string, change: number, day: string): void {
  const account = savingsAccounts.get(context, savingsAccountId);
  const { interestThrough = '', interestAdjustment = 0, currentBalance } = account;
  if (day > interestThrough) return;
  const due = interestAdjustment + missedInterest(context, account, change, day);
  const amount = Math.max(roundMoney(due), -currentBalance);
  savingsAccounts.update(context, savingsAccountId, { interestAdjustment: due - amount });
  bookInterest(context, account, amount, interestThrough);
}

/** A saver who has taken all gets what the days until yesterday have earned as well, and need not wait for a run. */
export function creditOnceEmpty(context: TenantContext, savingsAccountId: string): number {
  const account = savingsAccounts.get(context, savingsAccountId);
  const isOwed = account.currentBalance === 0 && (interestDue(context, account, yesterday()) ?? 0) > 0;
  return isOwed ? creditInterest(context, account, yesterday()) : 0;
}

/** Ends the days of the present rate, which have earned by it. */
export function endRate(context: TenantContext, account: StoredAccount): void {
  const { savingsAccountId, interestRatePerAnnum: rate, earlierRates = [] } = account;
  const [first] = standingTransactions(context, savingsAccountId);
  // A rate that was put right on the day of the first deposit has never held.
  if (!first || first.transactionDate > yesterday()) return;
  creditInterest(context, account, yesterday());
  const { interestThrough: through = '' } = savingsAccounts.get(context, savingsAccountId);
  savingsAccounts.update(context, savingsAccountId, { earlierRates: [...earlierRates, { through, rate }] });
}

/** Cents that no screen shows are not paid out. */
export function returnCents(context: TenantContext, account: StoredAccount): void {
  bookInterest(context, account, -account.currentBalance, today());
}
