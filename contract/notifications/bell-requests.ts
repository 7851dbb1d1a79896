/*
 * Merges two reads into the shared `Requests` map; audit records come as a bare list or under
 * `data`, `records` or `items`, any of which may be absent.
 */
import type { ActivityRecord, Announcement } from './activity.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /audit/records': {
      query: { limit: number; sort: '-timestamp' };
      reply: ActivityRecord[] | Partial<Record<'data' | 'records' | 'items', ActivityRecord[]>>;
    };
    'GET /notifications/announcements': { reply: { announcements?: Announcement[] }; own: true };
  }
}
