/*
 * Turns a list of moments into the numbers behind a small weekly chart, and daily counts into bars
 * for an SVG. Both functions are pure; the caller passes in today's date.
 */
import { addDays, calendarDay } from '#contract/calendar-day.ts';

/** Counts for each of the last seven days, oldest first, and their total's change on the seven days before. */
export function weeklyTrend(moments: readonly (string | undefined)[], today: string) {
  const byDay = Map.groupBy(moments, calendarDay);
  // Index 0 is six days before `lastDay` and index 6 is `lastDay` itself; a day without moments
  // counts 0.
  const week = (lastDay: string) =>
    Array.from({ length: 7 }, (_, index) => byDay.get(addDays(lastDay, index - 6))?.length ?? 0);
  const total = (counts: number[]) => counts.reduce((sum, count) => sum + count, 0);

  const weekly = week(today);
  const [now, before] = [total(weekly), total(week(addDays(today, -7)))];
  // From 2 to 3 is 50. With nothing the week before there is no base to divide by, so some now
  // gives 100 and none gives 0.
  const pctVsLastWeek = before > 0 ? Math.round(((now - before) / before) * 100) : Math.sign(now) * 100;
  // `value` counts the moments of whatever day, not just this week's.
  return { value: moments.length, weekly, pctVsLastWeek };
}

export const BARS = { width: 86, height: 30, gap: 3 };

export function miniBars(counts: readonly number[]) {
  // Seven counts leave 86 − 6 × 3 = 68 for the bars, about 9.7 each.
  const width = (BARS.width - BARS.gap * (counts.length - 1)) / counts.length;
  // At least 1, so that a week of zeros does not divide by zero.
  const most = Math.max(1, ...counts);
  return counts.map((count, index) => {
    const height = Math.max(2, Math.round((count / most) * BARS.height));
    return { x: (index * (width + BARS.gap)).toFixed(1), y: BARS.height - height, width: width.toFixed(1), height };
  });
}
