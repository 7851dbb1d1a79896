/*
 * Holds the rules for showing journal entries and for checking the lines typed into one. The
 * checks share hasAmount, so a line left blank counts neither as an error nor as one of the two
 * lines an entry needs. linesProblem builds on lineTotals, so the difference a form shows and the
 * one that blocks it come from the same sum.
 */
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Account } from '#contract/ledger/account.ts';
import type { EntryStatus, JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import { fromMinorUnits, sumBy, toMinorUnits } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The part of a line that the checks read, so they work on lines still being typed as well as on
 * stored ones.
 */
export type TypedLine = Pick<JournalLine, 'accountId' | 'description' | 'debitAmount' | 'creditAmount'>;

/**
 * Each status gives its English word, its Swahili word and the tone of its badge.
 */
export const entryStatuses = vocabulary<EntryStatus>({
  posted: ['Posted', 'Imeingizwa', 'success'],
  draft: ['Draft', 'Rasimu', 'warning'],
  voided: ['Voided', 'Imebatilishwa', 'neutral'],
});

export function entryBadge({ status }: JournalEntry) {
  return entryStatuses.look(status);
}

/**
 * Names are made unique after translation to their shown form, so two lines on one account give
 * its name once, and so do two accounts shown alike.
 */
export function accountsOn({ lines }: JournalEntry, side: 'debitAmount' | 'creditAmount'): string {
  return [...new Set(lines.filter((line) => line[side] > 0).map((line) => shownAccountName(line.accountName)))].join(
    ', ',
  );
}

export const hasAmount = (line: TypedLine) => line.debitAmount > 0 || line.creditAmount > 0;

/** Added in cents, as the ledger will, so that 0.1 + 0.2 balances 0.3. */
export function lineTotals(lines: readonly TypedLine[]) {
  const debits = sumBy(lines, (line) => toMinorUnits(line.debitAmount));
  const credits = sumBy(lines, (line) => toMinorUnits(line.creditAmount));
  return {
    debits: fromMinorUnits(debits),
    credits: fromMinorUnits(credits),
    difference: fromMinorUnits(Math.abs(debits - credits)),
  };
}

/**
 * Returns the first problem found, or false when the lines can be saved. A missing account is told
 * first, as it can be wrong even when the sums agree.
 */
export function linesProblem(lines: readonly TypedLine[]): string | false {
  const used = lines.filter(hasAmount);
  if (used.some((line) => !line.accountId))
    return lang('Choose an account on every line with an amount.', 'Chagua akaunti kwenye kila mstari wenye kiasi.');
  // Counts lines, not sides. Two debits of 50 pass here but are stopped below, where 100 stands
  // against 0.
  if (used.length < 2) return lang('An entry needs a debit and a credit.', 'Ingizo linahitaji debiti na krediti.');
  return lineTotals(used).difference > 0 && lang('Debits must equal credits.', 'Debiti lazima zilingane na krediti.');
}

/** Whether revenue or costs are moved to Retained Earnings, as at the end of a year. */
export function closesYear(lines: readonly TypedLine[], accounts: readonly Account[]): boolean {
  // Both kinds of account must carry an amount. A line whose account isn't in the given list has
  // no effect on the answer.
  const used = new Set(lines.filter(hasAmount).map(({ accountId }) => accountId));
  const chosen = accounts.filter(({ accountId }) => used.has(accountId));
  return (
    chosen.some(({ accountCode }) => accountCode === ACCOUNT.retainedEarnings) &&
    chosen.some(({ category }) => category === 'revenue' || category === 'expense')
  );
}
