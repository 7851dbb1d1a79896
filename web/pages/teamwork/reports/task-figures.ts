/*
 * Turns task lists into the groups, trends and weekly counts that reports show, with today passed
 * in by the caller.
 */
import { addDays, calendarDay, daysBetween } from '#contract/calendar-day.ts';
import { isDone, isOverdue, type LocalTask } from '../tasks/local-task.ts';
import { sundayOf } from '../time/time-rules.ts';

const TREND_DAYS = 14;
const WEEKS = 5;

export const completedOn = ({ completedAt, updatedAt }: LocalTask) => calendarDay(completedAt || updatedAt);

/**
 * Done and active split the list, but the other two are separate tests, so the four counts need
 * not add up to the total.
 */
export function taskStanding(tasks: readonly LocalTask[], today: string) {
  return {
    done: tasks.filter(isDone),
    active: tasks.filter((task) => !isDone(task)),
    overdue: tasks.filter((task) => isOverdue(task, today)),
    inProgress: tasks.filter(({ status }) => status === 'progress'),
  };
}

/** How many of the days lie in the last two weeks, added up day by day. */
export function trendSeries(days: readonly (string | undefined)[], today: string): number[] {
  const ages = days
    .map((day) => calendarDay(day))
    .filter(Boolean)
    .map((day) => daysBetween(day, today));
  // Days still to come have a negative age and are dropped.
  const recent = ages.filter((age) => age >= 0 && age < TREND_DAYS);
  // Ages 0, 3 and 13 give 1 at the first place, 2 from the eleventh and 3 at the last, which is
  // today.
  return Array.from({ length: TREND_DAYS }, (_, place) => recent.filter((age) => age >= TREND_DAYS - 1 - place).length);
}

/** The five weeks that end with this one, each from its Sunday. */
export function completedPerWeek(tasks: readonly LocalTask[], today: string): { sunday: string; count: number }[] {
  const weeks = Map.groupBy(tasks.filter(isDone).map(completedOn).filter(Boolean), sundayOf);
  return Array.from({ length: WEEKS }, (_, place) => {
    // Place 0 lies 28 days back and place 4 is this week.
    const sunday = addDays(sundayOf(today), (place + 1 - WEEKS) * 7);
    return { sunday, count: weeks.get(sunday)?.length ?? 0 };
  });
}
