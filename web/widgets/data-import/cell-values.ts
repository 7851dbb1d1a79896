import { dayFromParts } from '#contract/calendar-day.ts';
import { DAY_MS, MINUTE_MS } from '#contract/durations.ts';
import type { SheetCell } from '#core/files/workbook.ts';

type Cell = SheetCell | undefined;

const SERIAL_OF_1970 = 25_569;
/** Day serials are fractions, so midnight can come back as 23:59 of the day before. */
const SERIAL_ROUNDING_MS = 2 * MINUTE_MS;

const EXPONENT = /^-?\d+(\.\d+)?e[+-]?\d{1,2}$/i;
/** Blanks and apostrophes separate thousands too: 1 234 567. */
const THOUSANDS_GAP = /(?<=\d)[\s'’](?=\d{3}(?!\d))/gu;

/** The digits with their points, commas and minus. */
function figureOf(text: string): string {
  return text.replace(/\p{L}\.|\/-$/gu, '').replace(/[^\d.,-]/g, '');
}

/** "2 x 50kg" names two amounts, of which neither can be taken for the other. */
export function holdsTwoNumbers(cell: Cell): boolean {
  if (typeof cell !== 'string' || EXPONENT.test(cell.trim())) return false;
  return (cell.replace(THOUSANDS_GAP, '').match(/\d[\d.,]*/g)?.length ?? 0) > 1;
}

/** A comma is the decimal sign only where it cannot separate thousands: 1,234 is 1234, but 1234,56 is 1234.56. */
function withDecimalPoint(figure: string): string {
  const isDecimal = /^-?\d*,\d+$/.test(figure) && !/^-?[1-9]\d{0,2},\d{3}$/.test(figure);
  return isDecimal ? figure.replace(',', '.') : figure.replaceAll(',', '');
}

/** "(500)" is -500 and "Tsh. 5,000/=" is 5000. What cannot be read has no value: never 0, never a guess. */
export function toNumber(cell: Cell): number | undefined {
  if (typeof cell === 'number') return Number.isFinite(cell) ? cell : undefined;
  if (typeof cell !== 'string' || holdsTwoNumbers(cell)) return undefined;

  const text = cell.trim().replace('−', '-');
  if (EXPONENT.test(text)) return Number(text);
  const figure = figureOf(text);
  // 1.234,56 separates thousands by another rule than ours.
  if (!/\d/.test(figure) || /\..*,/.test(figure)) return undefined;

  const value = Number(withDecimalPoint(figure));
  if (!Number.isFinite(value)) return undefined;
  return /^\(.*\)$/.test(text) ? -Math.abs(value) : value;
}

function realDay(year: number, month: number, day: number): string | undefined {
  return dayFromParts(year, month, day) ?? undefined;
}

function utcDay(time: number): string | undefined {
  const moment = new Date(time);
  return Number.isNaN(moment.getTime())
    ? undefined
    : realDay(moment.getUTCFullYear(), moment.getUTCMonth() + 1, moment.getUTCDate());
}

function fullYear(year: string): number {
  if (year.length > 2) return Number(year);
  return Number(year) + (Number(year) > 60 ? 1900 : 2000);
}

/** "5 Mar 2024" and the like. The general reader also makes dates of "Item 5" and "31 Feb 2024", which we refuse. */
function dayInWords(text: string): string | undefined {
  const moment = new Date(text);
  const numbers = text.match(/\d+/g)?.map(Number) ?? [];
  const isAsWritten =
    numbers.includes(moment.getDate()) && numbers.some((number) => number % 100 === moment.getFullYear() % 100);
  return isAsWritten ? realDay(moment.getFullYear(), moment.getMonth() + 1, moment.getDate()) : undefined;
}

/** YYYY-MM-DD. Numeric dates are read day first, never month first, and an impossible day has no value. */
export function toDate(cell: Cell): string | undefined {
  if (cell instanceof Date) return utcDay(cell.getTime() + SERIAL_ROUNDING_MS);
  if (typeof cell === 'number') return utcDay(Math.round((cell - SERIAL_OF_1970) * DAY_MS));

  const text = String(cell ?? '').trim();
  const yearFirst = /^(\d{4})-(\d\d)-(\d\d)/.exec(text);
  if (yearFirst) return realDay(Number(yearFirst[1]), Number(yearFirst[2]), Number(yearFirst[3]));
  const dayFirst = /^(\d\d?)[/.-](\d\d?)[/.-](\d{2,4})(?:[\s,]|$)/.exec(text);
  if (dayFirst) return realDay(fullYear(dayFirst[3] ?? ''), Number(dayFirst[2]), Number(dayFirst[1]));
  return dayInWords(text);
}

export function toText(cell: Cell): string | undefined {
  return cell instanceof Date ? toDate(cell) : String(cell ?? '').trim() || undefined;
}
