/*
 * Loads the figures of the connected accounts for the client in scope and keeps the last good
 * answer on the device. While a request is still loading, statsAtOnce offers that stored answer
 * under the same shape as the live resource, and otherwise returns the resource itself.
 */
import type { AccountStats } from '#contract/social-media/post.ts';
import { follow } from '#core/requests/changes.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyCopy } from '#core/storage/tenant-storage.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { activeClientId, perClient, socialData } from '../social-data.ts';

const cache = companyCopy<{ stats?: AccountStats[]; ts: number; clientId: string | undefined }>('vexla_sm_stats_');

export const accountStats = perClient((query) =>
  follow(
    createResource(async () => {
      const result = await socialData.rows('GET /social-media/connections/stats', 'stats?', { query });
      if (!result.ok) return result;
      // There is one entry, replaced by each success and untouched by a failure. The client id
      // comes from the query that was sent, since the scope may have changed while the request
      // ran.
      cache.write({ stats: result.data, ts: Date.now(), clientId: query.clientId });
      return succeed(result.data);
    }),
    '/social-media/connections/stats',
  ),
);

/** While they load, the figures last seen on this device stand in, but never another client's. */
export function statsAtOnce(): Loadable<AccountStats[]> {
  const resource = accountStats();
  const cached = cache.read();
  // With no client in scope, an empty cache also compares equal, undefined to undefined. That is
  // why the next line still checks that there are stats.
  const isUsable = resource.state.value.status === 'loading' && cached?.clientId === activeClientId.value;
  return isUsable && cached?.stats
    ? { state: { value: { status: 'loaded', data: cached.stats } }, reload: () => resource.reload() }
    : resource;
}
