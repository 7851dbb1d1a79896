import {
  addDays,
  addMonths,
  calendarDay,
  type DayInput,
  startOfMonth,
  startOfWeek,
  today,
} from '#contract/calendar-day.ts';
import { formatCalendarDate } from '#core/dates.ts';
import { currentFiscalYear } from '#core/fiscal-year.ts';
import { lang } from '#core/language.ts';

/** Calendar days: `from` belongs to the range, `to` does not. */
export interface ReportRange {
  from: string;
  to: string;
}

function monthsFrom(from: string, months: number): ReportRange {
  return { from, to: addMonths(from, months) };
}

/** Null for all time. A week begins on Monday, and an unknown type is the anchor's month. */
export function periodRange(type: string, anchor?: string): ReportRange | null {
  const day = anchor || today();
  switch (type) {
    case 'all':
      return null;
    case 'day':
      return { from: day, to: addDays(day, 1) };
    case 'week':
      return { from: startOfWeek(day), to: addDays(startOfWeek(day), 7) };
    case 'year':
      return monthsFrom(`${day.slice(0, 4)}-01-01`, 12);
    case 'fy':
      return monthsFrom(currentFiscalYear().start, 12);
    default:
      return monthsFrom(startOfMonth(day), 1);
  }
}

export function inRange(value: DayInput, range: ReportRange | null): boolean {
  if (!range) return true;
  const day = calendarDay(value);
  return day >= range.from && day < range.to;
}

export function rangeLabel(range: ReportRange | null): string {
  if (!range) return lang('All time', 'Muda wote');
  const days = new Set([range.from, addDays(range.to, -1)]);
  return [...days].map((day) => formatCalendarDate(day)).join(' – ');
}
