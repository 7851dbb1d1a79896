import {
  Banknote,
  ClipboardList,
  FileText,
  KeyRound,
  Pencil,
  Plus,
  Send,
  Trash2,
  type LucideIcon,
} from 'lucide-preact';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '#contract/durations.ts';
import type { ActivityRecord } from '#contract/notifications/activity.ts';
import { lang } from '#core/language.ts';

/** The first hit wins, so "address updated" counts as an addition. */
const ICONS: [RegExp, LucideIcon][] = [
  [/create|add/i, Plus],
  [/update|edit/i, Pencil],
  [/delete|remove/i, Trash2],
  [/login|auth/i, KeyRound],
  [/pay/i, Banknote],
  [/invoice/i, FileText],
  [/send|sms|email/i, Send],
];

export function auditIcon(action = ''): LucideIcon {
  return ICONS.find(([fragment]) => fragment.test(action))?.[1] ?? ClipboardList;
}

export function timeAgo(time: string | undefined, now = Date.now()): string {
  const moment = new Date(time ?? '');
  const elapsed = now - moment.getTime();
  const whole = (unit: number) => Math.floor(elapsed / unit);
  if (Number.isNaN(elapsed)) return '';
  if (elapsed < MINUTE_MS) return lang('just now', 'sasa hivi');
  if (elapsed < HOUR_MS) return lang(`${whole(MINUTE_MS)}m ago`, `dakika ${whole(MINUTE_MS)} zilizopita`);
  if (elapsed < DAY_MS) return lang(`${whole(HOUR_MS)}h ago`, `saa ${whole(HOUR_MS)} zilizopita`);
  if (elapsed < 7 * DAY_MS) return lang(`${whole(DAY_MS)}d ago`, `siku ${whole(DAY_MS)} zilizopita`);
  return moment.toLocaleDateString();
}

export function activityText({ description, descriptionSw, action }: ActivityRecord): string {
  const english = description || action;
  return english ? lang(english, descriptionSw ?? english) : lang('Activity', 'Shughuli');
}

export function activityTime(record: ActivityRecord): string | undefined {
  const { recordedAt, envelope, timestamp, createdAt, created_at } = record;
  return recordedAt ?? envelope?.occurredAt ?? envelope?.timestamp ?? timestamp ?? createdAt ?? created_at;
}

/** What happened since the person last looked, and within a day. */
export function countNewActivity(records: readonly ActivityRecord[], lastSeen: number, now = Date.now()): number {
  const threshold = Math.max(lastSeen, now - DAY_MS);
  return records.filter((record) => Date.parse(activityTime(record) ?? '') > threshold).length;
}
