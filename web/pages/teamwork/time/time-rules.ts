import { addDays, startOfWeek } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';

export interface TimeEntry {
  id: string;
  taskId: string;
  /** As they were when the time was logged. */
  taskTitle: string;
  project: string;
  hours: number;
  date: string;
  description: string;
  createdAt: string;
  /** Who worked. Entries of earlier versions do not tell. */
  userId?: string;
}

type Worked = Pick<TimeEntry, 'date' | 'hours'>;

export const sundayOf = (day: string) => startOfWeek(day, 0);

export function weekOf(day: string): string[] {
  return Array.from({ length: 7 }, (_, offset) => addDays(sundayOf(day), offset));
}

export const totalHours = (entries: readonly Worked[]) => sumBy(entries, ({ hours }) => hours);

export function hoursOn(entries: readonly Worked[], days: readonly string[]): number {
  return totalHours(entries.filter(({ date }) => days.includes(date)));
}

/** To two decimals: 17 seconds are 0 hours, and 18 are 0.01. */
export const hoursFrom = (seconds: number) => Math.round(seconds / 36) / 100;

export function clockText(seconds: number): string {
  const parts = [seconds / 3600, (seconds / 60) % 60, seconds % 60];
  return parts.map((part) => String(Math.floor(part)).padStart(2, '0')).join(':');
}
