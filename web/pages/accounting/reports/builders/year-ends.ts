/*
 * Splits a period at its book years, and adds to a ledger's entries the postings that close
 * revenue and costs at each year end passed. `withYearEnds` keeps a running balance for the
 * accounts of the result, and hands what is open to `yearEnd` when a posting or the period's end
 * falls in a later year. Entries must come oldest first, as the year moves only forward.
 */
import { addDays, calendarDay } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Account } from '#contract/ledger/account.ts';
import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { STANDARD_CHART } from '#contract/ledger/standard-accounts.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { isResult } from '#contract/ledger/year-balance.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { bookYearOf } from '#features/financial-data/year-trial-balance.ts';

/** The period from its first posting on, year by year. */
export function yearsIn({ start, end }: Period, firstPosting: string): Period[] {
  const last = bookYearOf(end);
  const years: Period[] = [];
  // The first piece begins at the period's start, however late the first posting is, so empty
  // years before it join that piece.
  let from = start;
  for (let year = bookYearOf(firstPosting); year.start < last.start; year = bookYearOf(from)) {
    years.push({ start: from, end: year.end });
    from = addDays(year.end, 1);
  }
  // The last piece stops at the period's end, even in the middle of a book year.
  return [...years, { start: from, end }];
}

/**
 * The balance is debits less credits, so revenue stands below zero.
 */
type Open = Pick<JournalLine, 'accountId' | 'accountCode' | 'accountName'> & { balance: number };

/**
 * Posts the opposite of the balance: -120 gives a debit of 120, and 50 a credit of 50.
 */
function lineOf({ balance, ...account }: Open): JournalLine {
  return { ...account, description: '', debitAmount: Math.max(-balance, 0), creditAmount: Math.max(balance, 0) };
}

/**
 * The entries, oldest first, with one more at the end of each year that they go beyond. It does what the trial balance
 * does: revenue and costs start afresh, and what was earned stands in Retained Earnings.
 */
export function withYearEnds(
  opening: TrialBalance,
  entries: readonly JournalEntry[],
  { start, end }: Period,
  chart: readonly Account[],
): JournalEntry[] {
  const categories = new Map(chart.map(({ accountCode, category }) => [accountCode, category]));
  const isOfYear = ({ accountCode }: { accountCode: string }) =>
    isResult({ accountCode, category: categories.get(accountCode) });
  const open = new Map<string, Open>();
  const add = (account: Omit<Open, 'balance'>, amount: number) => {
    // Picks these fields so that nothing else of a trial balance row gets into the year-end lines.
    const { accountId, accountCode, accountName } = account;
    const balance = roundMoney((open.get(accountCode)?.balance ?? 0) + amount);
    open.set(accountCode, { accountId, accountCode, accountName, balance });
  };
  // The opening balances of revenue and costs count as part of the first year's result.
  for (const row of opening.rows.filter(isOfYear)) add(row, row.signedBalance);

  let year = bookYearOf(start);
  const all: JournalEntry[] = [];
  function goOnTo(day: string): void {
    // An entry without a date stays in the current year.
    const next = day ? bookYearOf(day) : year;
    if (next.start <= year.start) return;
    // Years skipped without postings get no entry of their own: from 2022 straight to 2024 there
    // is one, at the end of 2022.
    const closed = [...open.values()].filter(({ balance }) => balance !== 0);
    if (closed.length > 0) all.push(yearEnd(year, closed, chart));
    open.clear();
    year = next;
  }
  for (const entry of entries) {
    // Must come before the entry's lines are added, or they would be closed with the year before.
    goOnTo(calendarDay(entry.postedAt));
    for (const line of entry.lines.filter(isOfYear)) add(line, line.debitAmount - line.creditAmount);
    all.push(entry);
  }
  // Closes a year that the period goes beyond without a later posting. The year in which the
  // period ends stays open.
  goOnTo(end);
  return all;
}

function yearEnd(
  { end, label }: ReturnType<typeof bookYearOf>,
  closed: Open[],
  chart: readonly Account[],
): JournalEntry {
  const accountCode = ACCOUNT.retainedEarnings;
  const known = chart.find((account) => account.accountCode === accountCode);
  const [standardName = ''] = STANDARD_CHART[accountCode] ?? [];
  // Balances the entry: revenue of -120 and costs of 80 add up to -40, so 40 is credited here.
  // Without the account in the chart, the id is empty and the name is the standard one.
  const earned = {
    accountId: known?.accountId ?? '',
    accountCode,
    accountName: known?.name ?? standardName,
    balance: -roundMoney(sumBy(closed, ({ balance }) => balance)),
  };
  const lines = [...closed, earned].map(lineOf);
  return {
    journalEntryId: `year-end-${end}`,
    journalEntryNumber: '',
    postedAt: end,
    narration: lang(`Result of ${label}, to Retained Earnings`, `Matokeo ya ${label}, kwenda Faida Iliyobakizwa`),
    status: 'posted',
    branchId: '',
    projectId: null,
    referenceType: null,
    referenceId: null,
    totalDebit: sumBy(lines, (line) => line.debitAmount),
    totalCredit: sumBy(lines, (line) => line.creditAmount),
    lines,
  };
}
