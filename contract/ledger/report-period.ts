import { addDays, addMonths, calendarDay, type DayInput, startOfMonth, startOfWeek } from '../calendar-day.ts';

/** Two calendar days, both inside the period. */
export interface Period {
  start: string;
  end: string;
}

/** Its days stand in for a bound that is left open. */
export const ALL_TIME: Period = { start: '1901-01-01', end: '2199-12-31' };

const MONTHS_IN = { month: 1, quarter: 3, year: 12 };

export type PeriodUnit = 'day' | 'week' | keyof typeof MONTHS_IN;

/** The calendar's week, month, quarter or year that holds the day. A week begins on Monday. */
export function periodAround(unit: PeriodUnit, day: string): Period {
  if (unit === 'day') return { start: day, end: day };
  if (unit === 'week') return { start: startOfWeek(day), end: addDays(startOfWeek(day), 6) };
  const monthsGone = (Number(day.slice(5, 7)) - 1) % MONTHS_IN[unit];
  const start = addMonths(startOfMonth(day), -monthsGone);
  return { start, end: addDays(addMonths(start, MONTHS_IN[unit]), -1) };
}

/** Two typed days, in either order. An empty one leaves its side open; two give null, which is all time. */
export function periodBetween(first: string, last: string): Period | null {
  if (!first && !last) return null;
  const [start, end] = [first || ALL_TIME.start, last || ALL_TIME.end];
  return start <= end ? { start, end } : { start: end, end: start };
}

/** Without a period, everything is inside. */
export function inPeriod(date: DayInput, period: Period | null | undefined): boolean {
  const day = calendarDay(date);
  return !period || (day >= period.start && day <= period.end);
}

/** For lists and books in which a record without a readable date must not vanish. */
export function inPeriodOrUndated(date: DayInput, period: Period | null | undefined): boolean {
  return !calendarDay(date) || inPeriod(date, period);
}

const END_OF_UTC_DAY = /^\d{4}-\d{2}-\d{2}T23:59:59(\.\d+)?Z$/;

/** The day that a period's bound names. `2026-12-31T23:59:59.999Z` means 31 December, though it is January here by then. */
export function dayOfBound(bound: DayInput): string {
  return typeof bound === 'string' && END_OF_UTC_DAY.test(bound) ? bound.slice(0, 10) : calendarDay(bound);
}

export function periodBounds({ start, end }: Period) {
  return { periodStart: `${start}T00:00:00.000Z`, periodEnd: `${end}T23:59:59.999Z` };
}

function yearBefore(day: string): string {
  const date = new Date(day);
  date.setUTCFullYear(date.getUTCFullYear() - 1);
  return date.toISOString().slice(0, 10);
}

/** The same days a year earlier; 29 February becomes 1 March. */
export function priorPeriod({ start, end }: Period): Period {
  return { start: yearBefore(start), end: yearBefore(end) };
}

/** A whole percentage, or null when there is nothing to compare with. */
export function percentChange(current: number, prior: number): number | null {
  return prior ? Math.round(((current - prior) / Math.abs(prior)) * 100) || 0 : null;
}
