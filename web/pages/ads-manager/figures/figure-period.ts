import { signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import { externalIdOf } from '#contract/ads-manager/account.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { ALL_TIME } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import type { Resource } from '#core/requests/resource.ts';
import { monthName } from '#core/time/dates.ts';
import { chosenPeriod, initialPeriod, lastDays, periodLabel, PERIODS } from '#ui/period/period-options.ts';
import { chosenAccount, insightsFor, platformFilter } from './figure-scope.ts';
import type { Insights } from './figures.ts';

/** The dates outlast a switch of client, as the platform does. */
export const periodChoice = signal(initialPeriod('all'));

export const periodOptions = () => [
  PERIODS.all(),
  ...[7, 14, 30, 90].map((days) => lastDays(days)),
  PERIODS.monthToDate(),
  PERIODS.lastMonth(),
  PERIODS.custom(),
];

/** Worked out at each reading, since the page may stay open past midnight. */
export const dateRange = () => chosenPeriod(periodOptions(), periodChoice.value);

export const dayLabel = (day: string) => `${monthName(Number(day.slice(5, 7)), 'short')} ${Number(day.slice(8, 10))}`;

/** "Mar 3 – Mar 9, 2026"; empty for all time. */
export function rangeLabel(): string {
  const range = dateRange();
  if (!range) return '';
  const { start, end } = range;
  if (start === ALL_TIME.start || end === ALL_TIME.end) return periodLabel(range);
  const [startYear, endYear] = [start.slice(0, 4), end.slice(0, 4)];
  return `${dayLabel(start)}${startYear === endYear ? '' : `, ${startYear}`} – ${dayLabel(end)}, ${endYear}`;
}

export const rangeText = () => rangeLabel() || lang('All time', 'Muda wote');

export function insightsInView(): Resource<Insights> {
  const account = chosenAccount();
  const { start, end } = dateRange() ?? ALL_TIME;
  return insightsFor({
    platform: platformFilter.value || undefined,
    externalAccountId: account && externalIdOf(account),
    since: start === ALL_TIME.start ? undefined : start,
    until: end === ALL_TIME.end ? undefined : end,
  });
}

/** For a screen: read again when it opens, and when a filter returns to figures that were read before. */
export function useInsightsInView(): Resource<Insights> {
  const insights = insightsInView();
  useLayoutEffect(() => insights.renew(MINUTE_MS), [insights]);
  return insights;
}
