import { calendarDay } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import { sumBy } from '#contract/money.ts';

export interface DayBatch {
  day: string;
  total: number;
  completed: number;
  failed: number;
}

interface RaisedTask {
  status: string;
  createdAt?: string;
  /** Of a sum: for how many it stands. */
  count?: number;
}

const countOf = (tasks: readonly RaisedTask[]) => sumBy(tasks, ({ count = 1 }) => count);

/** Newest day first. A cancelled task counts as failed, and one without a date is left out. */
export function dayBatches(tasks: readonly RaisedTask[]): DayBatch[] {
  const byDay = Map.groupBy(tasks, ({ createdAt }) => calendarDay(createdAt));
  byDay.delete('');
  return Array.from(byDay, ([day, own]) => ({
    day,
    total: countOf(own),
    completed: countOf(own.filter(({ status }) => status === 'completed')),
    failed: countOf(own.filter(({ status }) => status === 'failed' || status === 'cancelled')),
  })).toSorted((first, second) => inOrder(second.day, first.day));
}
