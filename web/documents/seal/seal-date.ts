/*
 * Turns a stored day into the text that a seal prints, in one of the formats listed here.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';

const MONTHS = 'JANUARY FEBRUARY MARCH APRIL MAY JUNE JULY AUGUST SEPTEMBER OCTOBER NOVEMBER DECEMBER'.split(' ');

export const SEAL_DATE_FORMATS = ['DD MMM YYYY', 'DD MMMM YYYY', 'MMM DD, YYYY', 'DD/MM/YYYY', 'YYYY-MM-DD'];

/** An empty or impossible day prints today. */
export function formatSealDate(value: string, format: string): string {
  const day = Number.isNaN(Date.parse(value)) ? today() : calendarDay(value);
  const [yyyy, mm, dd] = day.split('-');
  const month = MONTHS[Number(mm) - 1] ?? '';
  switch (format) {
    case 'DD/MM/YYYY':
      return `${dd}/${mm}/${yyyy}`;
    case 'YYYY-MM-DD':
      return day;
    case 'DD MMMM YYYY':
      // Number drops the leading zero in this format alone: day 04 prints as 4 AUGUST 2026, while
      // the others keep 04.
      return `${Number(dd)} ${month} ${yyyy}`;
    case 'MMM DD, YYYY':
      return `${month.slice(0, 3)} ${dd}, ${yyyy}`;
    default:
      return `${dd} ${month.slice(0, 3)} ${yyyy}`;
  }
}
