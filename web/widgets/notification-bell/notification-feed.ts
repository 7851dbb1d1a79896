/*
 * Holds the activity and the announcements, and remembers what each member has looked at. Activity
 * is marked by a time and announcements by their ids, and `unseenCount` adds up what both leave
 * over.
 */
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult } from '#core/requests/request.ts';
import { createBackgroundResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';
import { activityTime, countNewActivity } from './activity-rules.ts';

export async function readActivity() {
  const query = { limit: 10, sort: '-timestamp' } as const;
  return mapResult(await companyData.call('GET /audit/records', { query, bare: true }), (reply) =>
    rowsOf(reply, 'data', 'records', 'items'),
  );
}

export const activity = createBackgroundResource(readActivity);

export const announcements = createBackgroundResource(() =>
  companyData.rows('GET /notifications/announcements', 'announcements?', { bare: true }),
);

interface Looked {
  seenAt?: number;
  readIds?: string[];
}

/** By member, for colleagues may share the device. */
const looked = tenantJson<Record<string, Looked>>('vexla-notif-looked:');

const ownLooks = (): Looked => looked.read()?.[actingUserId()] ?? {};

/**
 * Merges at two levels: colleagues' entries stay, and writing `seenAt` leaves `readIds` alone, or
 * the other way round.
 */
function keepLook(look: Looked): void {
  looked.write({ ...looked.read(), [actingUserId()]: { ...ownLooks(), ...look } });
}

export function unreadAnnouncementIds(): string[] {
  const { readIds: read = [] } = ownLooks();
  return (announcements.data ?? []).map(({ notificationId }) => notificationId).filter((id) => !read.includes(id));
}

/**
 * Data that has not arrived counts as nothing.
 */
export function unseenCount(): number {
  return countNewActivity(activity.data ?? [], ownLooks().seenAt ?? 0) + unreadAnnouncementIds().length;
}

/**
 * The list is replaced, so ids that are no longer served drop out. Before the data arrives nothing
 * is written, for an empty list would turn every announcement unread again.
 */
export function markAnnouncementsRead() {
  if (announcements.data) keepLook({ readIds: announcements.data.map(({ notificationId }) => notificationId) });
}

/** Up to the newest record shown, by the server's clock: the device's may be wrong. */
export function markActivitySeen() {
  // An unreadable time becomes 0, since a single NaN would make the whole maximum NaN. The earlier
  // mark takes part below, so it does not move back when the list is empty or older.
  const times = (activity.data ?? []).map((record) => Date.parse(activityTime(record) ?? '') || 0);
  keepLook({ seenAt: Math.max(ownLooks().seenAt ?? 0, ...times) });
}
