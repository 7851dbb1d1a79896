import { today } from '#contract/calendar-day.ts';
import { inPeriodOrUndated } from '#contract/ledger/report-period.ts';
import { mapResult } from '#core/requests/request.ts';
import { fetchJournalEntries } from '../journals/journal-requests.ts';
import { timeframeResource } from '../timeframe/timeframe-books.ts';
import { firstChartedDay, monthlySeries } from './monthly-series.ts';

const RECENT_COUNT = 8;

/** What the overview takes from the journal: a year of monthly sums, and the timeframe's latest entries. */
export const overviewLedger = timeframeResource(async (range) => {
  const lastDay = range && range.end < today() ? range.end : today();
  const firstDay = firstChartedDay(lastDay);
  const result = await fetchJournalEntries(
    range && { start: range.start < firstDay ? range.start : firstDay, end: range.end },
  );
  return mapResult(result, (entries) => ({
    series: monthlySeries(entries, lastDay),
    recent: entries
      .filter((entry) => entry.status === 'posted' && inPeriodOrUndated(entry.postedAt, range))
      .toSorted((first, second) => second.postedAt.localeCompare(first.postedAt))
      .slice(0, RECENT_COUNT),
  }));
});
