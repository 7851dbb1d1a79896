import { signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import { type AdAccount, externalIdOf } from '#contract/ads-manager/account.ts';
import { platformOf } from '#contract/ads-manager/campaign.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { ALL_TIME } from '#contract/ledger/report-period.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { QueryOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { announceChanges, follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { monthName } from '#core/time/dates.ts';
import { chosenPeriod, initialPeriod, lastDays, periodLabel, PERIODS } from '#ui/period/period-options.ts';
import { accounts, adsData, perClient } from '../ads-data.ts';
import { type Insights, sumInsights } from './figures.ts';

export const metricCatalogue = createResource(() => adsData.call('GET /ads-manager/metrics-catalog'));

/** The platform and the dates outlast a switch of client; the account does not. */
export const platformFilter = signal('');
export const accountFilter = perClient(() => signal(''));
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

export const accountsInView = (): AdAccount[] =>
  (accounts().data ?? []).filter(({ platform }) => !platformFilter.value || platform === platformFilter.value);

export function chosenAccount(): AdAccount | undefined {
  const chosen = accountFilter().value;
  return chosen ? accountsInView().find(({ adAccountId }) => adAccountId === chosen) : undefined;
}

export function isInView(record: { platform?: string; adAccountId: string }): boolean {
  const account = chosenAccount();
  return (
    (!platformFilter.value || platformOf(record) === platformFilter.value) &&
    (!account || record.adAccountId === account.adAccountId)
  );
}

/** What a zero is shown in. */
export const scopeCurrency = () =>
  accountsInView()
    .find(({ currency }) => currency)
    ?.currency?.toUpperCase() ?? BASE_CURRENCY;

type InsightQuery = Omit<QueryOf<'GET /ads-manager/insights'>, 'tenantId'>;

const heldInsights = perClient(() => new Map<string, Resource<Insights>>());

function insightsFor(query: InsightQuery): Resource<Insights> {
  const read = async () =>
    mapResult(await adsData.call('GET /ads-manager/insights', { query }), (reply) =>
      sumInsights(reply.insights, reply.periods),
    );
  const key = JSON.stringify(query);
  const resource = heldInsights().get(key) ?? follow(createResource(read), '/ads-manager/insights');
  heldInsights().set(key, resource);
  return resource;
}

/** Everything of the client, over all time. */
export const allInsights = () => insightsFor({});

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

/** `anyway` reads the figures again also when nothing was new, as after a sync that somebody asked for. */
export async function syncInsights(anyway = false) {
  const result = await adsData.call('POST /ads-manager/insights/sync');
  if (anyway || (result.ok && result.data.synced)) announceChanges('/ads-manager/insights');
  return result;
}
