import { addDays, today } from '#contract/calendar-day.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { ALL_TIME, inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { mapResult } from '#core/requests/request.ts';
import { fetchJournalEntries } from '../journals/journal-requests.ts';
import { timeframeResource } from '../timeframe/timeframe-books.ts';
import { firstChartedDay, monthlySeries } from './monthly-series.ts';

const RECENT_COUNT = 8;

const lastDayOf = (range: Period | undefined) => (range && range.end < today() ? range.end : today());

function latestOf(entries: JournalEntry[], range: Period | undefined): JournalEntry[] {
  return entries
    .filter((entry) => entry.status === 'posted' && inPeriodOrUndated(entry.postedAt, range))
    .toSorted((first, second) => second.postedAt.localeCompare(first.postedAt))
    .slice(0, RECENT_COUNT);
}

/** The timeframe's latest entries. A week of a busy journal holds them, and a quiet journal is soon read whole. */
export const recentEntries = timeframeResource(async (range) => {
  const { start, end } = range ?? ALL_TIME;
  const weekAgo = addDays(lastDayOf(range), -7);
  const week = await fetchJournalEntries({ start: weekAgo, end });
  const latest = mapResult(week, (entries) => latestOf(entries, range));
  if (!latest.ok || latest.data.length === RECENT_COUNT || weekAgo <= start) return latest;
  return mapResult(await fetchJournalEntries(range), (entries) => latestOf(entries, range));
});

/** A year of monthly sums. Beside a timeframe's own figures they only decorate the cards, so they come last. */
export const monthlySums = timeframeResource(async (range) => {
  if (range) await afterFirstReads();
  const lastDay = lastDayOf(range);
  const firstDay = firstChartedDay(lastDay);
  const result = await fetchJournalEntries({ start: firstDay, end: range?.end ?? ALL_TIME.end });
  return mapResult(result, (entries) => monthlySeries(entries, lastDay));
});
