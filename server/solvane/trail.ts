import type { ActivityDetail, FamilyEvent } from '#contract/solvane/event.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { activity } from './records.ts';

/** The author is whoever is signed in, not whom the request names. */
export function noteActivity(context: TenantContext, event: FamilyEvent, action: string, detail: ActivityDetail): void {
  const { userId } = context;
  const actorName = members.find(context, userId)?.fullName;
  activity.insert(context, { eventId: event.id, action, userId, detail: { ...detail, actorName } });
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
