/*
 * Books deposits and withdrawals on savings accounts, reverses them, and checks and empties an
 * account that is to be closed. Each exported function makes its refusals first and writes
 * afterwards, so a refused request ends before anything is booked. After a move, or the reversal
 * of one, the entry itself is settled first, then correctInterest gets its signed amount and date,
 * and creditOnceEmpty comes last. Those two take the account's id, since the account in hand was
 * read before the booking.
 */
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { today } from '#contract/calendar-day.ts';
import { type SavingsAccount, type SavingsTransaction, signedAmount } from '#contract/microfinance/office/savings.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { reverseEntries } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { statusInEnglish, statusInSwahili } from '#server/platform/status-words.ts';
import { changeRecord, logChange } from '../change-log.ts';
import { shillings } from '../client-messages.ts';
import {
  book,
  type Movement,
  restateBalances,
  savingsAccounts,
  savingsSource,
  savingsTransactions,
  standingTransactions,
} from './savings-book.ts';
import { correctInterest, creditOnceEmpty, interestDue, returnCents, yesterday } from './savings-interest.ts';

/** The least that the account has held at the close of this day or a later one. */
function lowestBalanceSince(context: TenantContext, { savingsAccountId }: SavingsAccount, firstDay: string): number {
  // One closing balance is kept for each date, and the first day starts at zero, so money that
  // arrives only later cannot cover a withdrawal on that day.
  const closingBalances = new Map([[firstDay, 0]]);
  let balance = 0;
  for (const transaction of standingTransactions(context, savingsAccountId)) {
    balance = roundMoney(balance + signedAmount(transaction));
    // Everything up to the first day shares its key, and a later entry of the same date overwrites
    // the earlier one, so the transactions must come in date order. With 30,000 paid in nine days
    // ago and 100,000 two days ago, asking from five days ago gives closings of 30,000 and
    // 130,000, and the answer is 30,000.
    closingBalances.set(transaction.transactionDate > firstDay ? transaction.transactionDate : firstDay, balance);
  }
  return Math.min(...closingBalances.values());
}

/** Answers what is taken, to the cent. */
function requireFunds(context: TenantContext, account: SavingsAccount, typed: number, day: string): number {
  const { minimumBalance, availableBalance } = account;
  const available = Math.max(0, roundMoney(lowestBalanceSince(context, account, day) - minimumBalance));
  // A saver types the balance as it is shown, in whole shillings, so 100,181 typed against
  // 100,180.82 becomes 100,180.82 here. Comparing the typed figure itself would refuse it.
  const amount = exactPayment(typed, available, BASE_CURRENCY);
  if (amount <= available) return amount;
  // The date is mentioned only if the chosen day allows less than the account does now; otherwise
  // the message would point at the wrong cause.
  const [when, siku] = available < availableBalance ? [' on that date', ' siku hiyo'] : ['', ''];
  const minimum = shillings(minimumBalance);
  const [kept, kinachobaki] =
    minimumBalance > 0
      ? [` The account keeps a minimum of ${minimum}.`, ` Akaunti hubaki na angalau ${minimum}.`]
      : ['', ''];
  return refuse(409, 'insufficient_balance', [
    `Only ${shillings(available)} can be withdrawn${when}.${kept}`,
    `Ni ${shillings(available)} tu zinazoweza kutolewa${siku}.${kinachobaki}`,
  ]);
}

/** `interestCredited` is what a saver who takes all can be paid as well. */
export function moveSavings(context: TenantContext, account: SavingsAccount, movement: Movement) {
  const { transactionType, transactionDate } = movement;
  // Rounding comes before the check, so an amount that rounds to zero is refused as well.
  const typed = roundMoney(movement.amount);
  if (typed <= 0) refuse(400, 'invalid_amount', ['Enter an amount above zero.', 'Weka kiasi zaidi ya sifuri.']);
  if (account.status !== 'active')
    refuse(409, 'account_not_active', [
      `Account ${account.accountNumber} is ${statusInEnglish(account.status)}.`,
      `Hali ya akaunti ${account.accountNumber} ni "${statusInSwahili(account.status)}".`,
    ]);
  if (transactionDate > today())
    refuse(400, 'future_date', [
      'A transaction cannot be dated in the future.',
      'Muamala hauwezi kuwa na tarehe ya baadaye.',
    ]);
  const isWithdrawal = transactionType === 'withdrawal';
  const amount = isWithdrawal ? requireFunds(context, account, typed, transactionDate) : typed;
  const after = book(context, account, { ...movement, amount });
  logChange(context, savingsTransactions, { action: 'created', after });
  // A back-dated entry changes the balance of days whose interest may be credited already, so the
  // difference is settled from its own date.
  correctInterest(context, account.savingsAccountId, signedAmount(after), transactionDate);
  return { ...after, interestCredited: creditOnceEmpty(context, account.savingsAccountId) };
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
  // Only an entry that added money can fail here, as a withdrawal has a negative signed amount.
  // After 100,000 in and 40,000 out, undoing the deposit would take 100,000 from 60,000.
  if (signedAmount(transaction) > account.currentBalance) {
    refuse(409, 'insufficient_balance', [
      'That money has been withdrawn since. Reverse the withdrawal first.',
      'Fedha hizo zimeshatolewa. Batilisha utoaji huo kwanza.',
    ]);
  }
  const changes = { status: 'reversed', reversalReason: reason } as const;
  changeRecord(context, savingsTransactions, transaction.transactionId, changes, { action: 'reversed', reason });
  reverseEntries(context, savingsSource(transaction));
  restateBalances(context, account);
  if (transaction.transactionType === 'interest_credit') {
    // Interest that is taken back by hand is not withheld from the next credit as well.
    const { interestAdjustment: owed = 0 } = account;
    // A negative adjustment is interest still to be withheld, and the reversed credit pays it off,
    // at most down to zero: -100 with a credit of 30 becomes -70, and -30 with a credit of 100
    // becomes 0. A positive adjustment stays as it is.
    const interestAdjustment = Math.max(owed, Math.min(0, owed + transaction.amount));
    savingsAccounts.update(context, account.savingsAccountId, { interestAdjustment });
    return;
  }
  correctInterest(context, account.savingsAccountId, -signedAmount(transaction), transaction.transactionDate);
  creditOnceEmpty(context, account.savingsAccountId);
}

/** The cents that are left go back to the interest that they came from. */
export function closeAccount(context: TenantContext, account: SavingsAccount): void {
  // Judged in whole shillings: 0.49 left over passes and is returned below, while 0.50 rounds to 1
  // and is refused.
  if (Math.round(account.currentBalance) > 0)
    refuse(409, 'account_not_empty', [
      'Pay the balance out before closing the account.',
      'Toa salio lote kabla ya kufunga akaunti.',
    ]);
  const interest = Math.round(interestDue(context, account, yesterday()) ?? 0);
  if (interest > 0)
    refuse(409, 'interest_due', [
      `The saver still has ${shillings(interest)} of interest to come. Run the end of day, and pay it out first.`,
      `Mteja bado anadai riba ya ${shillings(interest)}. Endesha EOD, kisha umlipe kwanza.`,
    ]);
  returnCents(context, account);
}
