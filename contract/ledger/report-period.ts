import { calendarDay, type DayInput } from '../calendar-day.ts';

/** Two calendar days, both inside the period. */
export interface Period {
  start: string;
  end: string;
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
