import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { isConnected, takesPosts } from '#contract/social-media/connection.ts';
import { engagementsIn, METRICS, metricTotal } from '#contract/social-media/post.ts';
import type { ChannelFilter, ClientScope, TimeWindow } from '#contract/social-media/social-requests.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { type Account, channelsInScope, ofChannelsInScope } from './connections.ts';
import { snapshots } from './posts.ts';

const STATS_DAYS = 30;

function snapshotsFor(context: TenantContext, query: ClientScope & ChannelFilter & Partial<TimeWindow>) {
  return snapshots.list(context, {
    ...ofChannelsInScope(context, query),
    periodEnd: { from: query.periodStart },
    periodStart: { to: query.periodEnd },
  });
}

function statsOf(context: TenantContext, { connectionId, provider, displayName, accountHandle, followers }: Account) {
  const periodStart = new Date(now().getTime() - STATS_DAYS * DAY_MS).toISOString();
  const recent = snapshotsFor(context, { connectionId, periodStart });
  return {
    provider,
    displayName,
    accountHandle,
    followers,
    impressions: metricTotal(recent, 'impressions'),
    engagement: engagementsIn(recent),
  };
}

export const socialAnalyticsArea = defineArea({
  modules: ['social_media'],
  routes: [
    serve('GET /social-media/connections/stats', (context) => ({
      stats: channelsInScope(context, context.query)
        .filter((account) => isConnected(account) && takesPosts(account.provider))
        .map((account) => statsOf(context, account)),
    })),

    serve('GET /social-media/analytics/snapshots', (context) => ({ snapshots: snapshotsFor(context, context.query) })),

    serve('GET /social-media/analytics/summary', (context) => {
      const { periodStart, periodEnd } = context.query;
      const rows = snapshotsFor(context, context.query);
      const totalsOf = (some: typeof rows) =>
        Object.fromEntries(METRICS.map((metric) => [metric, metricTotal(some, metric)]));
      const byProvider = Array.from(
        Map.groupBy(rows, ({ provider }) => provider),
        ([provider, own]) => ({ provider, ...totalsOf(own) }),
      );
      return { sandbox: true, periodStart, periodEnd, totals: totalsOf(rows), byProvider };
    }),
  ],
});
