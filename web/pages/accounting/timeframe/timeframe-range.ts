import { addDays, addMonths, calendarDay, startOfMonth, startOfWeek } from '#contract/calendar-day.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { fiscalYearOf, type FiscalYear } from '#core/fiscal-year.ts';

/** Stands in for a bound that is left open. */
export const ALL_TIME: Period = { start: '1901-01-01', end: '2199-12-31' };

/** The fiscal year of the day, and the two before it. */
export function recentFiscalYears(day: string): FiscalYear[] {
  return [0, -12, -24].map((months) => fiscalYearOf(addMonths(day, months)));
}

const monthsFrom = (start: string, months: number): Period => ({ start, end: addDays(addMonths(start, months), -1) });

function customRange({ start, end }: Period): Period | undefined {
  if (!start && !end) return undefined;
  const [first, last] = [start || ALL_TIME.start, end || ALL_TIME.end];
  return first <= last ? { start: first, end: last } : { start: last, end: first };
}

/** Nothing stands for all time. Quarters and years are the calendar's: fiscal years are choices of their own. */
export function rangeOf(choice: string, custom: Period, today: string): Period | undefined {
  switch (choice) {
    case 'today':
      return { start: today, end: today };
    case 'week':
      return { start: startOfWeek(today), end: addDays(startOfWeek(today), 6) };
    case 'month':
      return monthsFrom(startOfMonth(today), 1);
    case 'quarter':
      return monthsFrom(addMonths(startOfMonth(today), -((Number(today.slice(5, 7)) - 1) % 3)), 3);
    case 'year':
      return monthsFrom(`${today.slice(0, 4)}-01-01`, 12);
    case 'custom':
      return customRange(custom);
    default:
      return recentFiscalYears(today).find(({ label }) => label === choice);
  }
}

/** A record without a readable date belongs to every period. */
export function isInPeriod(date: string | undefined, period: Period | undefined): boolean {
  const day = calendarDay(date);
  return !period || !day || (day >= period.start && day <= period.end);
}
