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
import { lang } from '#core/language.ts';

/** Calendar days: `from` belongs to the range, `to` does not. */
export interface ReportRange {
  from: string;
  to: string;
}

type FiscalYear = { start?: string; end?: string } | null | undefined;

let currentFiscalYear: () => FiscalYear = () => null;

/** Lets a page that knows the fiscal year (`end` is its last day) supply the "fy" period. */
export function provideFiscalYear(current: () => FiscalYear): void {
  currentFiscalYear = current;
}

function monthsFrom(from: string, months: number): ReportRange {
  return { from, to: addMonths(from, months) };
}

/** Null for all time. A week begins on Monday, and an unknown type is the anchor's month. */
export function periodRange(type: string, anchor?: string): ReportRange | null {
  const day = anchor || today();
  const calendarYear = monthsFrom(`${day.slice(0, 4)}-01-01`, 12);
  switch (type) {
    case 'all':
      return null;
    case 'day':
      return { from: day, to: addDays(day, 1) };
    case 'week':
      return { from: startOfWeek(day), to: addDays(startOfWeek(day), 7) };
    case 'year':
      return calendarYear;
    case 'fy': {
      const { start, end } = currentFiscalYear() ?? {};
      return start && end ? { from: start, to: addDays(end, 1) } : calendarYear;
    }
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
