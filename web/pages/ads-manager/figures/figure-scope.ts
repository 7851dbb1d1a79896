/*
 * Holds the platform and account that the ads figures are limited to, and one insights resource
 * for each query. Screens test their records with isInView and get figures from insightsFor. A
 * sync does not touch the held resources itself: it announces a change on the path that they
 * follow.
 */
import { signal } from '@preact/signals';
import type { AdAccount } from '#contract/ads-manager/account.ts';
import { platformOf } from '#contract/ads-manager/campaign.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { QueryOf } from '#contract/requests.ts';
import { announceChanges, follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { accounts, adsData, perClient } from '../ads-data.ts';
import { type Insights, sumInsights } from './figures.ts';

export const metricCatalogue = createResource(() => adsData.call('GET /ads-manager/metrics-catalog'));

/** The platform outlasts a switch of client; the account does not. */
export const platformFilter = signal('');
export const accountFilter = perClient(() => signal(''));

export const accountsInView = (): AdAccount[] =>
  (accounts().data ?? []).filter(({ platform }) => !platformFilter.value || platform === platformFilter.value);

/**
 * Looks only among the accounts in view, so a choice lapses while the platform filter excludes it.
 * The stored id stays, and the choice counts again once that filter is lifted.
 */
export function chosenAccount(): AdAccount | undefined {
  const chosen = accountFilter().value;
  return chosen ? accountsInView().find(({ adAccountId }) => adAccountId === chosen) : undefined;
}

/**
 * An empty filter lets every record through; when both are set, both must match.
 */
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

/**
 * One map for each client, so the keys need not name the client.
 */
const heldInsights = perClient(() => new Map<string, Resource<Insights>>());

export function insightsFor(query: InsightQuery): Resource<Insights> {
  const read = async () =>
    mapResult(await adsData.call('GET /ads-manager/insights', { query }), (reply) =>
      sumInsights(reply.insights, reply.periods),
    );
  // JSON.stringify drops undefined fields, so a query with all filters empty has the key "{}" and
  // shares its resource with allInsights. The order of fields counts: the same filters in another
  // order would be held twice.
  const key = JSON.stringify(query);
  // The same query has to give the same object: useInsightsInView lists the resource as an effect
  // dependency, and a new one at each call would run that effect at every render.
  const resource = heldInsights().get(key) ?? follow(createResource(read), '/ads-manager/insights');
  heldInsights().set(key, resource);
  return resource;
}

/** Everything of the client, over all time. */
export const allInsights = () => insightsFor({});

/** `anyway` reads the figures again also when nothing was new, as after a sync that somebody asked for. */
export async function syncInsights(anyway = false) {
  const result = await adsData.call('POST /ads-manager/insights/sync');
  if (anyway || (result.ok && result.data.synced)) announceChanges('/ads-manager/insights');
  return result;
}
