import { computed, signal } from '@preact/signals';
import { type AdAccount, externalIdOf } from '#contract/ads-manager/account.ts';
import { platformOf } from '#contract/ads-manager/campaign.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { QueryOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { announceChanges, follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { monthName } from '#core/time/dates.ts';
import { chosenPeriod, initialPeriod, lastDays, PERIODS } from '#ui/period/period-options.ts';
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

export const dateRange = computed(() => chosenPeriod(periodOptions(), periodChoice.value));

export const dayLabel = (day: string) => `${monthName(Number(day.slice(5, 7)), 'short')} ${Number(day.slice(8, 10))}`;

/** "Mar 3 – Mar 9, 2026"; empty for all time. */
export function rangeLabel(): string {
  if (!dateRange.value) return '';
  const { start, end } = dateRange.value;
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
  return insightsFor({
    platform: platformFilter.value || undefined,
    externalAccountId: account && externalIdOf(account),
    since: dateRange.value?.start,
    until: dateRange.value?.end,
  });
}

export async function syncInsights() {
  const result = await adsData.call('POST /ads-manager/insights/sync');
  if (result.ok && result.data.synced) announceChanges('/ads-manager/insights');
  return result;
}
