import type { ActivityDetail, FamilyEvent } from '#contract/solvane/event.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { activity } from './records.ts';

/** What the company's own trail tells too. The rest stays with the event. */
const AUDITED_VERBS = new Map([
  ['create', 'created'],
  ['update', 'updated'],
  ['delete', 'deleted'],
  ['restore', 'restored'],
]);

/** The author is whoever is signed in, not whom the request names. Nobody is when a guest sends a claim. */
export function noteActivity(context: TenantContext, event: FamilyEvent, action: string, detail: ActivityDetail): void {
  const { userId } = context;
  const actorName = members.find(context, userId)?.fullName ?? detail.claimantName;
  activity.insert(context, { eventId: event.id, action, userId, detail: { ...detail, actorName } });

  const [entityType = '', verb = ''] = action.split('.');
  const audited = AUDITED_VERBS.get(verb);
  const summary = detail.fullName ?? detail.title ?? detail.label ?? detail.claimantName ?? event.title;
  if (audited) recordAudit(context, { entityType, entityId: event.id, action: audited, summary });
}

/** The fields that `edit` gives another value. */
export function changesOf(before: object, edit: object): NonNullable<ActivityDetail['changes']> {
  const earlier = new Map<string, unknown>(Object.entries(before));
  return Object.fromEntries(
    Object.entries(edit)
      .filter(([field, value]) => value !== undefined && (value || '') !== (earlier.get(field) || ''))
      .map(([field, to]) => [field, { from: earlier.get(field), to }]),
  );
}
