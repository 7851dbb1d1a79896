import { dayFromParts } from '#contract/calendar-day.ts';
import { DAY_MS, MINUTE_MS } from '#contract/durations.ts';
import { otherCurrencyIn } from '#core/files/other-currency.ts';
import type { SheetCell } from '#core/files/workbook.ts';

type Cell = SheetCell | undefined;

const SERIAL_OF_1970 = 25_569;
/** 1 January 1910. A smaller number is a year such as 1990, or an age, and no day. */
const FIRST_SERIAL = 3654;
/** Day serials are fractions, so midnight can come back as 23:59 of the day before. */
const SERIAL_ROUNDING_MS = 2 * MINUTE_MS;

/** Of any country, with its code. */
const MOST_PHONE_DIGITS = 15;

const EXPONENT = /^-?\d+(\.\d+)?e[+-]?\d{1,2}$/i;
/** Blanks and apostrophes separate thousands too: 1 234 567. */
const THOUSANDS_GAP = /(?<=\d)[\s'’](?=\d{3}(?!\d))/gu;

/** Digits of another script are digits too: ٢٠ is 20. */
const OTHER_DIGITS = /[\u0660-\u0669\u06F0-\u06F9]/g;

/** Swahili months whose first letters differ from the English ones, also shortened: 15 Des 2026. */
const SWAHILI_MONTHS: Record<string, string> = { mac: 'Mar', mei: 'May', ago: 'Aug', okt: 'Oct', des: 'Dec' };
const SWAHILI_MONTH = /(?<!\p{L})(mac|mei|ago|okt|des)(h|hi|sti|oba|emba)?(?!\p{L})/giu;

/** What stands beside one of them is not the value: they multiply it, or are zeros typed as letters. */
const CHANGING_WORDS = new Set(
  (
    'k m mn mio mil mill mln million millions b bn billion billions thousand thousands hundred hundreds lakh lac ' +
    'elfu laki mia milioni bilioni nusu robo half quarter gross dozen dozens doz dz dzn dazeni dazani darzeni ' +
    'o oo ooo'
  ).split(' '),
);

function withPlainDigits(text: string): string {
  return text.replace(OTHER_DIGITS, (digit) => String((digit.codePointAt(0) ?? 0) % 16));
}

/** "150k", "laki 3", "2½", "$118", "10%" and "#DIV/0!" hold digits that are not the value. */
function isChangedByWords(text: string): boolean {
  const words = text.toLowerCase().match(/\p{L}+/gu) ?? [];
  return (
    /[\p{No}%]|^#\p{L}/u.test(text) ||
    otherCurrencyIn(text) !== undefined ||
    words.some((word) => CHANGING_WORDS.has(word))
  );
}

/** The digits with their points, commas and minus. */
function figureOf(text: string): string {
  return text.replace(/\p{L}[.,]|\/-$/gu, '').replace(/[^\d.,-]/g, '');
}

/** "2 x 50kg" names two amounts, of which neither can be taken for the other. */
export function holdsTwoNumbers(cell: Cell): boolean {
  if (typeof cell !== 'string' || EXPONENT.test(cell.trim())) return false;
  return (cell.replace(THOUSANDS_GAP, '').match(/\d[\d.,]*/g)?.length ?? 0) > 1;
}

/**
 * A comma is the decimal sign only where it cannot separate thousands: 1,234 is 1234, but 1234,56 is 1234.56. Several
 * must stand before groups of three digits, or of two as in 12,50,000: 17,500,00 is no number.
 */
function withDecimalPoint(figure: string): string {
  const isDecimal = /^-?\d*,\d+$/.test(figure) && !/^-?[1-9]\d{0,2},\d{3}$/.test(figure);
  if (isDecimal) return figure.replace(',', '.');
  return /^-?\d{1,3}(,\d{2,3})*,\d{3}(\.\d*)?$/.test(figure) ? figure.replaceAll(',', '') : figure;
}

/** "(500)" is -500 and "Tsh. 5,000/=" is 5000. What cannot be read has no value: never 0, never a guess. */
export function toNumber(cell: Cell): number | undefined {
  if (typeof cell === 'number') return Number.isFinite(cell) ? cell : undefined;
  if (typeof cell !== 'string') return undefined;

  const text = withPlainDigits(cell.trim().replace(/[−–—](?=\s*[\d.])/, '-'));
  if (EXPONENT.test(text)) return Number(text);
  if (holdsTwoNumbers(text) || isChangedByWords(text)) return undefined;
  const figure = figureOf(text);
  // 1.234,56 separates thousands by another rule than ours.
  if (!/\d/.test(figure) || /\..*,/.test(figure)) return undefined;

  const value = Number(withDecimalPoint(figure));
  if (!Number.isFinite(value)) return undefined;
  return /^\(.*\)$/.test(text) ? -Math.abs(value) : value;
}

/** "12.500" may be twelve and a half or, by another rule, 12,500; "17,5000" lacks or repeats a digit. */
const DOUBTFUL_MONEY = /(?<![\d.,])([1-9]\d{0,2}\.\d{3}|[1-9]\d*,\d{4,}|[1-9]\d{3,},\d{3})(?![\d.,])/;
/** A spreadsheet's short form of 1,234,567. */
const SHORTENED_MONEY = /^\s*\d[.,]\d\de\+?0*([3-9]|\d\d)\s*$/i;

/** As `toNumber`, but without what may be another amount of shillings. */
export function toMoney(cell: Cell): number | undefined {
  const text = typeof cell === 'string' ? withPlainDigits(cell) : '';
  return DOUBTFUL_MONEY.test(text) || SHORTENED_MONEY.test(text) ? undefined : toNumber(cell);
}

/** "18%" is 18, as is 18 itself. Below one, only the sign tells a percentage from a fraction: "0.5%" is 0.005. */
export function toRate(cell: Cell): number | undefined {
  const percent = typeof cell === 'string' ? /^([^%]*)%$/.exec(cell.trim())?.[1] : undefined;
  const value = toNumber(percent ?? cell);
  return percent !== undefined && value !== undefined && Math.abs(value) < 1 ? value / 100 : value;
}

/** "Discount %" holds shares, but "Price before 18% VAT" money. */
export const isPercentHeading = (heading: string) => /(?<!\d\s?)%|percent|asilimia/i.test(heading);

/** An amount in a column headed "Price (USD)" is one in dollars. */
export function underHeading(heading: string, cell: Cell): Cell {
  const currency = /\d/.test(String(cell)) && otherCurrencyIn(heading);
  return currency ? `${currency} ${String(cell)}` : cell;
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

/**
 * "5 Mar 2024" and the like. The general reader also makes dates of "Item 5" and "31 Feb 2024", and takes the day of
 * "1-Jul" and the month of "1/7" for a year: we refuse them.
 */
function dayInWords(typed: string): string | undefined {
  const text = typed
    .replace(SWAHILI_MONTH, (_, month: string) => SWAHILI_MONTHS[month.toLowerCase()] ?? '')
    .replace(/(\d)(st|nd|rd|th)(?![a-z])/i, '$1');
  const moment = new Date(text);
  const numbers = text.replace(/\d+:.*$/, '').match(/\d+/g) ?? [];
  const others = numbers.toSpliced(
    numbers.findIndex((number) => Number(number) === moment.getDate()),
    1,
  );
  const isYear = (number: string) =>
    Number(number) === moment.getFullYear() ||
    (/\p{L}/u.test(text) && number.length === 2 && Number(number) === moment.getFullYear() % 100);
  const isAsWritten = others.length < numbers.length && others.some(isYear);
  return isAsWritten ? realDay(moment.getFullYear(), moment.getMonth() + 1, moment.getDate()) : undefined;
}

const NUMERIC_DATE = /^(\d\d?)[/.-](\d\d?)[/.-](\d{2,4})(?:[\s,]|$)/;

/** What a column's dates begin with. `unclear` when some can only begin with the day, and others with the month. */
export type DateOrder = 'day' | 'month' | 'unclear';

/** One date such as 3/14/2026 shows what the others of its column begin with. */
export function dateOrderOf(cells: readonly Cell[]): DateOrder {
  const dates = cells.flatMap((cell) => (typeof cell === 'string' ? [NUMERIC_DATE.exec(cell.trim()) ?? []] : []));
  const isDay = (part: string | undefined) => Number(part) > 12 && Number(part) <= 31;
  const hasMonthFirst = dates.some(([, first, second]) => Number(first) <= 12 && isDay(second));
  const hasDayFirst = dates.some(([, first, second]) => isDay(first) && Number(second) <= 12);
  if (!hasMonthFirst) return 'day';
  return hasDayFirst ? 'unclear' : 'month';
}

/** YYYY-MM-DD. Numeric dates are read day first unless their column shows another order. An impossible day has no value. */
export function toDate(cell: Cell, order: DateOrder = 'day'): string | undefined {
  if (cell instanceof Date) return utcDay(cell.getTime() + SERIAL_ROUNDING_MS);
  if (typeof cell === 'number')
    return cell < FIRST_SERIAL ? undefined : utcDay(Math.round((cell - SERIAL_OF_1970) * DAY_MS));

  const text = String(cell ?? '').trim();
  const yearFirst = /^(\d{4})-(\d\d)-(\d\d)/.exec(text);
  if (yearFirst) return realDay(Number(yearFirst[1]), Number(yearFirst[2]), Number(yearFirst[3]));
  const [, first, second, year = ''] = NUMERIC_DATE.exec(text) ?? [];
  if (year && order === 'unclear') return undefined;
  if (year) {
    const [day, month] = order === 'day' ? [first, second] : [second, first];
    return realDay(fullYear(year), Number(month), Number(day));
  }
  return dayInWords(text);
}

export function toText(cell: Cell): string | undefined {
  return cell instanceof Date ? toDate(cell) : String(cell ?? '').trim() || undefined;
}

/** What people write for nothing. A spreadsheet shows 0 as a dash, and saves it so in a CSV file. */
export function saysNothing(text: string): boolean {
  return /^([-–—]+|n\/?a|nil|none|hakuna)$/i.test(text.trim());
}

/** "6.29E+12": a spreadsheet has cut the digits of a barcode, a TIN or a phone number off. */
export function hasLostDigits(cell: Cell): boolean {
  return typeof cell === 'string' && /^\s*\d([.,]\d+)?e\+\d+\s*$/i.test(cell);
}

/**
 * A phone number as it was typed. What a spreadsheet made of it is undone where nothing is lost: "754000116.0" and
 * "7.54000116E+08" are whole, while "7.54E+08" and two numbers in one have no value. A text without digits is no number.
 */
export function toPhone(typed: string): string | undefined {
  const text = withPlainDigits(typed.trim()).replace(/^(\+?\d{7,})[.,]0+$/, '$1');
  if (/\de\+?\d+$/i.test(text)) {
    const [, first = '', others = '', exponent] = /^(\d)[.,](\d+)e\+?(\d+)$/i.exec(text) ?? [];
    return others.length === Number(exponent) ? first + others : undefined;
  }
  const { length } = text.replaceAll(/\D/g, '');
  if (length === 0) return '';
  return length > MOST_PHONE_DIGITS ? undefined : text;
}
