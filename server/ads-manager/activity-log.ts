/*
 * Records what people and the AI do in the ads manager, once as an activity of its own and once in
 * the platform's audit trail. The activity is inserted first, because the audit record points at
 * its new activityId.
 */
import type { ActivityTitle } from '#contract/ads-manager/activity-titles.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { adsCollection, type Owned } from './records.ts';
import { type AdsContext, chosenClientId } from './scope.ts';

interface Activity extends Owned {
  activityId: string;
  action: string;
  target: string;
  type: string;
  platform?: string | undefined;
  actor?: string | undefined;
  userId?: string | undefined;
}

export const activityLog = adsCollection<Activity, 'activityId'>('activity record', 'activityId');

export const AI_ACTOR = 'AI Operator';

type Subject = Owned & { name?: string | undefined; platform?: string | undefined };

/** `logActivity(context, 'Campaign created', campaign)`. The action's first word is its type. */
export function logActivity(context: AdsContext, action: ActivityTitle, subject: Subject, actor?: string): void {
  // A subject without a name is logged with an empty target, and one without a clientId counts for
  // the client chosen in the context.
  const { name: target = '', platform, adAccountId, clientId = chosenClientId(context) } = subject;
  // 'Campaign created' gives the type 'campaign'.
  const type = action.split(' ', 1).join('').toLowerCase();
  const { activityId } = activityLog.insert(context, {
    action,
    target,
    type,
    platform,
    adAccountId,
    clientId,
    actor,
    userId: context.userId,
  });
  recordAudit(context, { entityType: 'ads_manager', entityId: activityId, action, summary: target });
}
