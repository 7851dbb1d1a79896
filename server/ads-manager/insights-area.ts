import { dayAndTimeOf } from '#contract/calendar-day.ts';
import { defineArea } from '#server/platform/area.ts';
import { members } from '#server/platform/company/members.ts';
import { serve } from '#server/platform/serve.ts';
import { activityLog, logActivity } from './activity-log.ts';
import { playedDays, summariseDays } from './insights.ts';
import { METRIC_CATALOGUE } from './metric-catalogue.ts';
import { accounts } from './records.ts';
import { inScope, onlyScope } from './scope.ts';

const ACTIVITY_SHOWN = 200;

export const adsInsightsArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/metrics-catalog', () => METRIC_CATALOGUE),

    serve('GET /ads-manager/insights', (context) => {
      const { platform, externalAccountId, since = '0000', until = '9999' } = context.query;
      const days = playedDays.list(context, { isSynced: true, date: { from: since, to: until } });
      const account = externalAccountId ? accounts.findBy(context, { externalAccountId }) : undefined;
      return summariseDays(
        inScope(context, days).filter(
          (day) =>
            (!platform || day.platform === platform) &&
            (!externalAccountId || day.adAccountId === account?.adAccountId),
        ),
      );
    }),

    serve('POST /ads-manager/insights/sync', onlyScope, (context) => {
      const fresh = inScope(context, playedDays.list(context, { isSynced: false }));
      for (const { dayId } of fresh) playedDays.update(context, dayId, { isSynced: true });
      if (fresh.length > 0) logActivity(context, 'Figures synced', { name: `${fresh.length} rows` });
      return { synced: fresh.length };
    }),

    serve('GET /ads-manager/activity', (context) => {
      const names = new Map(members.list(context).map(({ userId, fullName }) => [userId, fullName]));
      const latest = inScope(context, activityLog.list(context)).slice(-ACTIVITY_SHOWN).toReversed();
      return {
        activity: latest.map(({ action, target, type, platform, actor, createdAt, userId }) => ({
          action,
          target,
          type,
          platform,
          status: 'done',
          actor: actor ?? names.get(userId ?? '') ?? 'System',
          time: dayAndTimeOf(createdAt).replace('T', ' '),
        })),
      };
    }),
  ],
});
