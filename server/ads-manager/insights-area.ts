/*
 * Serves the figures, the sync that reveals them, and the activity list. Played days start out
 * unsynced, and the insights route reads synced days only, so new delivery shows up after a call
 * to the sync route.
 */
import { inBoth } from '#contract/both-languages.ts';
import { defineArea } from '#server/platform/area.ts';
import { members } from '#server/platform/company/members.ts';
import { serve } from '#server/platform/serve.ts';
import { activityLog, logActivity } from './activity-log.ts';
import { playedDays, summariseDays, syncedDays } from './insights.ts';
import { METRIC_CATALOGUE } from './metric-catalogue.ts';
import { accounts } from './records.ts';
import { inScope, onlyScope } from './scope.ts';

const ACTIVITY_SHOWN = 200;

export const adsInsightsArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/metrics-catalog', () => METRIC_CATALOGUE),

    serve('GET /ads-manager/insights', (context) => {
      const { platform, externalAccountId, since: from, until: to } = context.query;
      const account = externalAccountId ? accounts.findBy(context, { externalAccountId }) : undefined;
      const days = syncedDays(context, {
        platform: platform || undefined,
        adAccountId: externalAccountId ? (account?.adAccountId ?? '') : undefined,
        date: { from, to },
      });
      // Days are cut down to the caller's scope before they are summed, because the summed rows no
      // longer say which day records they came from.
      return summariseDays(inScope(context, days));
    }),

    serve('POST /ads-manager/insights/sync', onlyScope, (context) => {
      // The flag is the only thing a sync changes. A second sync finds none of these days, answers
      // 0 and writes no activity line.
      const fresh = inScope(context, playedDays.list(context, { isSynced: false }));
      for (const { dayId } of fresh) playedDays.update(context, dayId, { isSynced: true });
      if (fresh.length > 0) logActivity(context, 'Figures synced', { name: String(fresh.length) });
      return { synced: fresh.length };
    }),

    serve('GET /ads-manager/activity', (context) => {
      const names = new Map(members.list(context).map(({ userId, fullName }) => [userId, fullName]));
      // Scope comes before the cut, so the 200 are counted among rows the caller may see; the last
      // one listed is shown first.
      const latest = inScope(context, activityLog.list(context)).slice(-ACTIVITY_SHOWN).toReversed();
      return {
        activity: latest.map(({ action, target, type, platform, actor, createdAt, userId }) => ({
          action,
          target,
          type,
          platform,
          status: 'done',
          actor: actor ?? names.get(userId ?? '') ?? inBoth(['System', 'Mfumo']),
          time: createdAt,
        })),
      };
    }),
  ],
});
