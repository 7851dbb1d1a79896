import { computed, signal } from '@preact/signals';
import type { AgencyClient } from '#contract/agency/agency.ts';
import type { ClientScope } from '#contract/social-media/social-requests.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { type FailureOptions, mapResult, type Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { withClientId, withPackageId } from '#features/agency/agency-words.ts';
import { toast } from '#ui/feedback/toast.tsx';

export const socialData = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  changes: {
    '/social-media/posts': ['/social-media/posts', '/social-media/analytics', '/social-media/connections/stats'],
    '/social-media/inbox': [],
    '/social-media/inbox/reply': ['/social-media/inbox'],
    '/social-media/whatsapp/messages': [],
    '/social-media/whatsapp/send': ['/social-media/inbox'],
    '/social-media/whatsapp/templates': ['/social-media/whatsapp/templates'],
    '/social-media/whatsapp/template-drafts': [
      '/social-media/whatsapp/templates',
      '/social-media/whatsapp/template-drafts',
    ],
    '/social-media/connection-intents': [],
    '/social-media/preferences': [],
    '/social-media/media': [],
  },
});

export const clients = follow(
  createResource(async () =>
    mapResult(await socialData.rows('GET /social-media/clients', 'clients?'), (rows) => rows.map(withClientId)),
  ),
  '/social-media/clients',
);

export const packages = follow(
  createResource(async () =>
    mapResult(await socialData.rows('GET /social-media/packages', 'packages?'), (rows) => rows.map(withPackageId)),
  ),
  '/social-media/packages',
);

/** Not stored: every page load starts with all clients. */
const chosenClient = signal<AgencyClient>();

export const activeClientId = computed(() => chosenClient.value?.clientId);

/** As last listed. When the list cannot be read the scope still holds, so its client must still be named. */
export const activeClient = computed(
  () => clients.data?.find(({ clientId }) => clientId === activeClientId.value) ?? chosenClient.value,
);

export const scope = (): ClientScope => ({ clientId: activeClientId.value });

const scopedResources: (() => Pick<Resource<unknown>, 'renew'>)[] = [];

/** One resource for each client, so that no list or late reply ever shows under another. */
export function perClient<Data>(make: (query: ClientScope) => Resource<Data>): () => Resource<Data> {
  const made = new Map<string | undefined, Resource<Data>>();
  function current() {
    const resource = made.get(activeClientId.value) ?? make(scope());
    made.set(activeClientId.value, resource);
    return resource;
  }
  scopedResources.push(current);
  return current;
}

function scopeTo(client?: AgencyClient): void {
  chosenClient.value = client;
  for (const current of scopedResources) current().renew(0);
}

/** For the client of whom only this is kept on the device. If they are gone since, all clients are shown again. */
export async function returnToClient({ clientId, name }: Pick<AgencyClient, 'clientId' | 'name'>): Promise<void> {
  scopeTo({ clientId, name });
  const listed = await clients.load();
  const isGone = listed.ok && !listed.data.some((known) => known.clientId === clientId);
  if (isGone && activeClientId.value === clientId) scopeTo();
}

export function smSetActiveClient(clientId?: string): void {
  const client = clients.data?.find((known) => known.clientId === clientId);
  scopeTo(client);
  if (client) toast(lang(`Scoped to ${client.name}`, `Sasa unaona ${client.name} pekee`), 'info');
}

export const connections = perClient((query) =>
  socialData.list('GET /social-media/connections', 'connections?', { query }),
);

export const posts = perClient((query) => socialData.list('GET /social-media/posts', 'posts?', { query }));

export const snapshots = perClient((query) =>
  socialData.list('GET /social-media/analytics/snapshots', 'snapshots?', { query }),
);

/** The profile chip that was pressed last. */
export const chosenProvider = signal('all');

/** What the chips narrow the overview and the calendar to: everything, once the chosen network has no account left. */
export const activeProvider = computed(() => {
  const accounts = connections().data;
  const isGone = accounts && !accounts.some(({ provider }) => provider === chosenProvider.value);
  return isGone ? 'all' : chosenProvider.value;
});

export const isOfActiveProvider = ({ provider }: { provider: string }) =>
  activeProvider.value === 'all' || activeProvider.value === provider;

export const networkError = () => lang('Network error', 'Hitilafu ya mtandao');

/** An opening, then the server's reason or the fallback. */
export function failedAs(opening: string, fallback: string, unreachable = networkError()): FailureOptions {
  return { opening, fallback, unreachable, order: ['detail', 'message', 'error'] };
}

/** A network's refusal may come under a status of success, without the flag that says it went well. */
export async function confirmedBy<Flag extends string, Data extends Partial<Record<Flag, boolean>>>(
  flag: Flag,
  reply: Promise<Result<Data>>,
): Promise<Result<Data>> {
  const result = await reply;
  return result.ok && !result.data[flag] ? { ok: false, status: result.status, data: { ...result.data } } : result;
}
