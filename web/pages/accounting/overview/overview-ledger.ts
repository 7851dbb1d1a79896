/*
 * Provides two resources that follow the timeframe: the latest posted journal entries and a year
 * of monthly sums. The first tries a short read and widens it when that yields too few entries.
 * The second reads one cumulative trial balance per charted day and hands them to `monthlySeries`.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { ALL_TIME, inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { fetchTrialBalance } from '#features/financial-data/statement-requests.ts';
import { fetchJournalEntries } from '../journals/journal-requests.ts';
import { timeframeResource } from '../timeframe/timeframe-books.ts';
import { chartedDays, monthlySeries } from './monthly-series.ts';

const RECENT_COUNT = 8;
/** Among so many are eight that are posted. */
const ENOUGH_ENTRIES = 100;

/**
 * A range that ended earlier keeps its own end; one that runs past today, or no range, gives
 * today.
 */
const lastDayOf = (range: Period | undefined) => (range && range.end < today() ? range.end : today());

/**
 * Filtering comes before the cut, so unposted entries do not use up any of the eight places. The
 * swapped arguments put the newest first.
 */
function latestOf(entries: JournalEntry[], range: Period | undefined): JournalEntry[] {
  return entries
    .filter((entry) => entry.status === 'posted' && inPeriodOrUndated(entry.postedAt, range))
    .toSorted((first, second) => inOrder(second.postedAt, first.postedAt))
    .slice(0, RECENT_COUNT);
}

/** The timeframe's latest entries. A week of a busy journal holds them; a quiet one is asked for more. */
export const recentEntries = timeframeResource(async (range) => {
  const { start, end } = range ?? ALL_TIME;
  const weekAgo = addDays(lastDayOf(range), -7);
  const week = await fetchJournalEntries({ start: weekAgo, end }, ENOUGH_ENTRIES);
  const latest = mapResult(week, (entries) => latestOf(entries, range));
  // The week's answer stands if it failed, if it filled all eight places, or if the week already
  // reaches back to the start of the range. Otherwise the whole range is read.
  if (!latest.ok || latest.data.length === RECENT_COUNT || weekAgo <= start) return latest;
  return mapResult(await fetchJournalEntries(range, ENOUGH_ENTRIES), (entries) => latestOf(entries, range));
});

/** A year of monthly sums. Beside a timeframe's own figures they only decorate the cards, so they come last. */
export const monthlySums = timeframeResource(async (range) => {
  // Without a range these sums also feed the results chart, so they are read without waiting.
  if (range) await afterFirstReads();
  const lastDay = lastDayOf(range);
  const isWithin = (day: string) => !range || day <= range.end;
  const reads = chartedDays(lastDay).map((day) =>
    fetchTrialBalance({ start: ALL_TIME.start, end: isWithin(day) ? day : lastDay }),
  );
  const balances: TrialBalance[] = [];
  // `Promise.all` keeps the order of the days, which `monthlySeries` is given as is. One failed
  // read fails the whole series.
  for (const balance of await Promise.all(reads)) {
    if (!balance.ok) return balance;
    balances.push(balance.data);
  }
  return succeed(monthlySeries(balances, lastDay));
});
