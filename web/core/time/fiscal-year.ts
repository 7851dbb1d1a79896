/*
 * Finds the fiscal year that contains a day and divides it into quarters. Days are handled as
 * year-month-day text, and both ends of a period belong to it. The start month is stored as 1 to
 * 12 but used as 0 to 11, and it is read afresh whenever a caller gives none. The functions are
 * also published on the global object as `VexlaFY`.
 */
import { addDays, addMonths, calendarDay, today, type DayInput } from '#contract/calendar-day.ts';
import { lang } from '../language.ts';
import { tenantText } from '../storage/tenant-storage.ts';
import { monthName } from './dates.ts';

export interface FiscalYear {
  startYear: number;
  endYear: number;
  /** 0 for January. */
  startMonth: number;
  start: string;
  end: string;
  /** FY 2025, or FY 2025/2026. The same in both languages, for it also serves as a key. */
  label: string;
  /**
   * Month names follow the page's language, so unlike `label` this is no stable key.
   */
  detailedLabel: string;
  endingLabel: string;
}

export interface Quarter {
  label: string;
  start: string;
  end: string;
}

/** The month in which the company's year begins, from 1. January when absent. It follows the company to each device. */
export const fiscalStartMonth = tenantText('vexla-fy-start-month:');

function storedStartMonth(): number {
  const month = Number(fiscalStartMonth.read());
  // A stored 7 becomes 6 for July; anything but a whole number from 1 to 12 means January.
  return Number.isInteger(month) && month >= 1 && month <= 12 ? month - 1 : 0;
}

const shortMonth = (day: string) => monthName(Number(day.slice(5, 7)), 'short');
const yearOf = (day: string) => Number(day.slice(0, 4));

export function fiscalYearOf(date: DayInput, startMonth = storedStartMonth()): FiscalYear {
  // Moving the day back by the start month makes the calendar year the fiscal one. With a July
  // start, 2026-06-30 moves into December 2025 and gives 2025, while 2026-07-01 moves to January
  // 2026.
  const startYear = yearOf(addMonths(calendarDay(date), -startMonth));
  const start = addMonths(`${startYear}-01-01`, startMonth);
  // The last day is the one before the next year starts, whatever the length of the month.
  const end = addDays(addMonths(start, 12), -1);
  const endYear = yearOf(end);
  const label = startYear === endYear ? `FY ${startYear}` : `FY ${startYear}/${endYear}`;
  // The first month carries a year only when the two ends differ, as in `Jul 2025 – Jun 2026`.
  const firstMonth = startYear === endYear ? shortMonth(start) : `${shortMonth(start)} ${startYear}`;
  const lastMonth = `${shortMonth(end)} ${endYear}`;
  return {
    startYear,
    endYear,
    startMonth,
    start,
    end,
    label,
    detailedLabel: `${label} (${firstMonth} – ${lastMonth})`,
    endingLabel: lang(`FY ending ${lastMonth}`, `Mwaka wa fedha unaoishia ${lastMonth}`),
  };
}

export function currentFiscalYear(): FiscalYear {
  return fiscalYearOf(today());
}

export function previousFiscalYear(): FiscalYear {
  // The day before this year's start always lies in the previous one.
  return fiscalYearOf(addDays(currentFiscalYear().start, -1));
}

export function fiscalQuarters(year: FiscalYear): Quarter[] {
  return [1, 2, 3, 4].map((number) => {
    // Quarters start 0, 3, 6 and 9 months into the year, so a July start puts Q3 in January.
    const start = addMonths(year.start, (number - 1) * 3);
    const end = addDays(addMonths(start, 3), -1);
    return { label: `Q${number} ${shortMonth(start)}–${shortMonth(end)} ${yearOf(end)}`, start, end };
  });
}

Object.assign(globalThis, {
  VexlaFY: {
    forDate: fiscalYearOf,
    current: currentFiscalYear,
    previous: previousFiscalYear,
    quarters: fiscalQuarters,
    MONTH_SHORT: 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' '),
  },
});
