/*
 * Turns activity records into the words, times and count shown by the bell and its panel.
 */
import { DAY_MS } from '#contract/durations.ts';
import type { ActivityRecord } from '#contract/notifications/activity.ts';
import { lang } from '#core/language.ts';
import { elapsedInWords } from '#core/time/time-ago.ts';

/**
 * A missing or unreadable time makes an invalid date, so `elapsed` is NaN and the text is empty.
 * From seven days on, the date is shown.
 */
export function timeAgo(time: string | undefined, now = Date.now()): string {
  const moment = new Date(time ?? '');
  const elapsed = now - moment.getTime();
  if (Number.isNaN(elapsed)) return '';
  return elapsed < 7 * DAY_MS ? elapsedInWords(elapsed) : moment.toLocaleDateString();
}

export function activityText({ description, descriptionSw, action }: ActivityRecord): string {
  const english = description || action;
  return english ? lang(english, descriptionSw ?? english) : lang('Activity', 'Shughuli');
}

/**
 * Records may carry their time under different names; the first one present wins, in this order.
 */
export function activityTime(record: ActivityRecord): string | undefined {
  const { recordedAt, envelope, timestamp, createdAt, created_at } = record;
  return recordedAt ?? envelope?.occurredAt ?? envelope?.timestamp ?? timestamp ?? createdAt ?? created_at;
}

/** What happened since the person last looked, and within a day. */
export function countNewActivity(records: readonly ActivityRecord[], lastSeen: number, now = Date.now()): number {
  const threshold = Math.max(lastSeen, now - DAY_MS);
  // An unreadable time parses to NaN, which is greater than nothing, so such a record is left out.
  return records.filter((record) => Date.parse(activityTime(record) ?? '') > threshold).length;
}
