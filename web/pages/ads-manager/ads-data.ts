import { computed, signal } from '@preact/signals';
import type { AdsScope } from '#contract/ads-manager/account.ts';
import type { AgencyClient } from '#contract/agency/agency.ts';
import type { OfTenant } from '#contract/requests.ts';
import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { withClientId } from '#features/agency/agency-words.ts';

/** Not stored: every page load starts with all clients. Kept whole, since the list of clients may fail to load again. */
export const chosenClient = signal<AgencyClient>();
export const activeClientId = computed(() => chosenClient.value?.clientId);

export const adsScope = (): AdsScope => ({ tenantId: tenantId(), clientId: activeClientId.peek() });

/** Every call carries the company and the chosen client. A delete takes them in its body: `{ bare: true, body: adsScope() }`. */
export const adsData = createModuleData({
  supplies: (): OfTenant => adsScope(),
  changes: {
    '/ads-manager/connections/check': [],
    '/ads-manager/connection-intents': [],
    '/ads-manager/x': [],
    '/ads-manager/ai': [],
    '/ads-manager/ai/setup': ['/ads-manager'],
    '/ads-manager/budget/plan': [],
    '/ads-manager/media': [],
    '/ads-manager/insights': [],
  },
});

/** Made afresh for each client, so that no list or late reply ever shows under another. */
export function perClient<Held>(make: () => Held): () => Held {
  let held: { clientId: string | undefined; value: Held } | undefined;
  return () => {
    const clientId = activeClientId.value;
    if (!held || held.clientId !== clientId) held = { clientId, value: make() };
    return held.value;
  };
}

/** Always all of them, also while one is chosen: it is from this list that another is picked. */
export const clients = follow(
  createResource(async () =>
    mapResult(await adsData.rows('GET /ads-manager/clients', 'clients?', { query: { clientId: undefined } }), (rows) =>
      rows.map(withClientId),
    ),
  ),
  '/ads-manager/clients',
);

export const activeClient = computed(
  () => clients.data?.find(({ clientId }) => clientId === activeClientId.value) ?? chosenClient.value,
);

export const accounts = perClient(() => adsData.list('GET /ads-manager/accounts', 'accounts?'));
export const connections = perClient(() => adsData.list('GET /ads-manager/connections', 'connections?'));
export const campaigns = perClient(() => adsData.list('GET /ads-manager/campaigns', 'campaigns?'));
export const funnels = perClient(() => adsData.list('GET /ads-manager/pipelines', 'pipelines?'));

export const openRecommendations = perClient(() =>
  follow(
    createResource(async () =>
      mapResult(await adsData.rows('GET /ads-manager/recommendations', 'recommendations?'), (rows) =>
        rows.filter(({ status }) => !status || status === 'open'),
      ),
    ),
    '/ads-manager/recommendations',
  ),
);

/** The platform last signed in to, whose account a new campaign starts with. */
export const PREFERRED_PLATFORM_KEY = 'adsm.prefPlatform';
