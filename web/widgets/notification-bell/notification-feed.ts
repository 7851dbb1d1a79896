import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult } from '#core/requests/request.ts';
import { createBackgroundResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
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

const lastSeen = tenantJson<number>('vexla-notif-seen:');
const readIds = tenantJson<string[]>('vexla-notif-read:');

export function unreadAnnouncementIds(): string[] {
  const read = readIds.read() ?? [];
  return (announcements.data ?? []).map(({ notificationId }) => notificationId).filter((id) => !read.includes(id));
}

export function unseenCount(): number {
  return countNewActivity(activity.data ?? [], lastSeen.read() ?? 0) + unreadAnnouncementIds().length;
}

export function markAnnouncementsRead() {
  if (announcements.data) readIds.write(announcements.data.map(({ notificationId }) => notificationId));
}

/** Up to the newest record shown, by the server's clock: the device's may be wrong. */
export function markActivitySeen() {
  const times = (activity.data ?? []).map((record) => Date.parse(activityTime(record) ?? '') || 0);
  lastSeen.write(Math.max(lastSeen.read() ?? 0, ...times));
}
