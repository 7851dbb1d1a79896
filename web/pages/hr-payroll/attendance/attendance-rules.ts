/*
 * Turns one employee's attendance records into counts of present, absent and half days, and those
 * counts into a percentage. The counts cover the weekdays of the month, so weekend records have no
 * effect on the rate.
 */
import { addDays, endOfMonth, weekday } from '#contract/calendar-day.ts';
import type { AttendanceRecord, AttendanceStatus } from '#contract/hr-payroll/attendance.ts';

export type DayCounts = Record<AttendanceStatus, number>;

/**
 * The end of the month supplies the number of days: slice(8) of '2026-03-31' is '31'. Weekday 0 is
 * Sunday and 6 is Saturday.
 */
function weekdaysOf(month: string): string[] {
  const first = `${month}-01`;
  const days = Array.from({ length: Number(endOfMonth(first).slice(8)) }, (_, index) => addDays(first, index));
  return days.filter((day) => weekday(day) !== 0 && weekday(day) !== 6);
}

/** One employee's weekdays of a month. A day without a record counts as present. */
export function countDays(month: string, records: readonly Pick<AttendanceRecord, 'date' | 'status'>[]): DayCounts {
  // If a date occurs twice, the later record in the list wins.
  const recorded = new Map(records.map(({ date, status }) => [date, status]));
  const statuses = weekdaysOf(month).map((day) => recorded.get(day) ?? 'present');
  const count = (wanted: AttendanceStatus) => statuses.filter((status) => status === wanted).length;
  return { present: count('present'), absent: count('absent'), half: count('half') };
}

/** 18 present, 2 absent and 2 half days are (18 + 1) / 22, or 86%. */
export function attendanceRate({ present, absent, half }: DayCounts): number {
  const days = present + absent + half;
  // With no days the && returns 0 and skips the division.
  return days && Math.round((100 * present + 50 * half) / days);
}
