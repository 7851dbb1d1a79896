import { calendarDay } from '#contract/calendar-day.ts';

export interface DayBatch {
  day: string;
  total: number;
  completed: number;
  failed: number;
}

/** Newest day first. A cancelled task counts as failed, and one without a date is left out. */
export function dayBatches(tasks: readonly { status: string; createdAt?: string }[]): DayBatch[] {
  const byDay = Map.groupBy(tasks, ({ createdAt }) => calendarDay(createdAt));
  byDay.delete('');
  return Array.from(byDay, ([day, own]) => ({
    day,
    total: own.length,
    completed: own.filter(({ status }) => status === 'completed').length,
    failed: own.filter(({ status }) => status === 'failed' || status === 'cancelled').length,
  })).toSorted((first, second) => second.day.localeCompare(first.day));
}
