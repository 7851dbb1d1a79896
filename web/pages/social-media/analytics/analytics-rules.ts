import {
  addDays,
  addMonths,
  calendarDay,
  daysBetween,
  EAST_AFRICA_OFFSET_MS,
  endOfDay,
  startOfDay,
  startOfMonth,
  today,
} from '#contract/calendar-day.ts';
import { inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import type { AccountStats, Snapshot } from '#contract/social-media/post.ts';
import type { TimeWindow } from '#contract/social-media/social-requests.ts';
import { wallClock } from '../posts/post-rules.ts';

export function periodOfRange(range: string, today: string): Period {
  const [yesterday, firstOfMonth] = [addDays(today, -1), startOfMonth(today)];
  if (range === '2') return { start: yesterday, end: yesterday };
  if (range === 'this_month') return { start: firstOfMonth, end: today };
  if (range === 'last_month') return { start: addMonths(firstOfMonth, -1), end: addDays(firstOfMonth, -1) };
  return { start: addDays(today, 1 - (Number(range) > 0 ? Number(range) : 30)), end: today };
}

export const daysOf = ({ start, end }: Period) =>
  Array.from({ length: daysBetween(start, end) + 1 }, (_, index) => addDays(start, index));

/** As many days, ending on the day before. */
export const periodBefore = (period: Period): Period => ({
  start: addDays(period.start, -daysOf(period).length),
  end: addDays(period.start, -1),
});

export function windowOf({ start, end }: Period): TimeWindow {
  return { periodStart: startOfDay(start), periodEnd: endOfDay(end) };
}

/**
 * The last day that it covers, or today while a week still runs. A network's day may be a whole UTC day, which ends at
 * 03:00 of the next one here.
 */
export function snapshotDay({ periodStart, periodEnd, capturedAt }: Snapshot): string {
  if (!periodEnd) return calendarDay(capturedAt || periodStart);
  const first = calendarDay(periodStart);
  const last = calendarDay(new Date(Date.parse(periodEnd) - EAST_AFRICA_OFFSET_MS - 1));
  const day = first > last ? first : last;
  return day < today() ? day : today();
}

/** A server sends all that touch the period, so that a week on its edge comes with two periods. */
export const snapshotsIn = (period: Period, snapshots: readonly Snapshot[] = []) =>
  snapshots.filter((snapshot) => inPeriodOrUndated(snapshotDay(snapshot), period));

export function engagementOf({ engagement, likes = 0, comments = 0, shares = 0 }: AccountStats): number {
  return engagement || likes + comments + shares;
}

export function runningTotals(values: readonly number[]): number[] {
  let total = 0;
  return values.map((value) => (total += value));
}

/** The weekday from Monday, and the part of the day from morning to night. */
export function heatCellOf(moment: string): [row: number, column: number] {
  const time = new Date(`${wallClock(moment)}Z`);
  const hour = time.getUTCHours();
  const column = hour < 6 ? 3 : [12, 17, 21, 24].findIndex((end) => hour < end);
  return [(time.getUTCDay() + 6) % 7, column];
}
