// A calendar day is the text YYYY-MM-DD, and means that day in East Africa Time (UTC+3, no daylight saving).
import { now } from './clock.ts';
import { DAY_MS, HOUR_MS } from './durations.ts';

export const EAST_AFRICA_OFFSET_MS = 3 * HOUR_MS;

const PLAIN_DAY = /^\d{4}-\d{2}-\d{2}$/;
const MIDNIGHT_UTC = /^\d{4}-\d{2}-\d{2}T00:00(:00(\.0+)?)?(Z|\+00:?00)$/;

export type DayInput = string | Date | null | undefined;

function utcDay(time: number): string {
  const date = new Date(time);
  return Number.isNaN(date.getTime()) ? '' : date.toISOString().slice(0, 10);
}

/** The business day of a day or a moment; empty when there is none. */
export function calendarDay(value: DayInput): string {
  if (value instanceof Date) return utcDay(value.getTime() + EAST_AFRICA_OFFSET_MS);
  const text = value?.trim() ?? '';
  if (PLAIN_DAY.test(text) || MIDNIGHT_UTC.test(text)) return text.slice(0, 10);
  return utcDay(Date.parse(text) + EAST_AFRICA_OFFSET_MS);
}

export function today(): string {
  return calendarDay(now());
}

export function addDays(day: string, days: number): string {
  return utcDay(Date.parse(day) + days * DAY_MS);
}

/** Keeps the day of the month where it can: a month after 31 January is 28 February. */
export function addMonths(day: string, months: number): string {
  const date = new Date(day);
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth() + months];
  return utcDay(Math.min(Date.UTC(year, month, date.getUTCDate()), Date.UTC(year, month + 1, 0)));
}

export function daysBetween(from: string, to: string): number {
  return Math.round((Date.parse(to) - Date.parse(from)) / DAY_MS);
}

/** 0 for Sunday to 6 for Saturday. */
export function weekday(day: string): number {
  return new Date(day).getUTCDay();
}

export function startOfWeek(value?: DayInput, weekStartsOn = 1): string {
  const day = value ? calendarDay(value) : today();
  return addDays(day, -((weekday(day) - weekStartsOn + 7) % 7));
}

export function startOfMonth(day: string): string {
  return `${day.slice(0, 7)}-01`;
}

/** The first days of the six months that end with the day's own, oldest first. */
export function lastSixMonths(day: string): string[] {
  return [-5, -4, -3, -2, -1, 0].map((months) => addMonths(startOfMonth(day), months));
}

export function endOfMonth(day: string): string {
  return addDays(addMonths(startOfMonth(day), 1), -1);
}

/** Null when there is no such day, as 31 February. */
export function dayFromParts(year: number, month: number, dayOfMonth: number): string | null {
  if (!(year >= 1900 && year <= 2200)) return null;
  const date = new Date(Date.UTC(year, month - 1, dayOfMonth));
  return date.getUTCMonth() === month - 1 && date.getUTCDate() === dayOfMonth ? utcDay(date.getTime()) : null;
}

/** 05/03/2026 */
export function formatDayFirst(value: DayInput): string {
  return calendarDay(value).split('-').toReversed().join('/');
}

/** Reads a typed date such as 5/11/26. Empty input gives empty text, and anything that is no date gives null. */
export function parseDayFirst(input: string): string | null {
  const text = input.trim();
  if (!text) return '';

  const yearFirst = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(text);
  if (yearFirst) return dayFromParts(Number(yearFirst[1]), Number(yearFirst[2]), Number(yearFirst[3]));

  const dayFirst = /^(\d{1,2})[/.\- ](\d{1,2})[/.\- ](\d{2}|\d{4})$/.exec(text) ?? /^(\d{2})(\d{2})(\d{4})$/.exec(text);
  if (!dayFirst) return null;
  const [, day, month, year = ''] = dayFirst;
  return dayFromParts(Number(year.padStart(4, '20')), Number(month), Number(day));
}

/** The instant of a day and time, written `2026-08-01T15:00`, in East Africa; empty for none. */
export function instantOf(dayAndTime: string): string {
  return dayAndTime && new Date(`${dayAndTime}:00+03:00`).toISOString();
}

/** A day's first instant in East Africa. */
export function startOfDay(day: string): string {
  return instantOf(`${day}T00:00`);
}

export function endOfDay(day: string): string {
  return new Date(`${day}T23:59:59.999+03:00`).toISOString();
}

/** The reverse of `instantOf`, as a date and time field holds it. */
export function dayAndTimeOf(moment: DayInput): string {
  const time = moment ? new Date(moment).getTime() : Number.NaN;
  return Number.isNaN(time) ? '' : new Date(time + EAST_AFRICA_OFFSET_MS).toISOString().slice(0, 16);
}
