/*
 * Writes days, months and times as text in the page's current language. Calendar dates are cut
 * from year-month-day text, while times are shifted to East Africa Time, so the device's own time
 * zone plays no part in `formatTime`. Missing dates give an empty string.
 */
import { calendarDay, type DayInput, EAST_AFRICA_OFFSET_MS } from '#contract/calendar-day.ts';
import { language } from '../language.ts';

const MONTHS = {
  en: 'January February March April May June July August September October November December'.split(' '),
  sw: 'Januari Februari Machi Aprili Mei Juni Julai Agosti Septemba Oktoba Novemba Desemba'.split(' '),
};

const WEEKDAYS = {
  en: 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' '),
  sw: 'Jumapili Jumatatu Jumanne Jumatano Alhamisi Ijumaa Jumamosi'.split(' '),
};

/**
 * Listed separately because cutting to three letters would turn five of the Swahili days into
 * `Jum`.
 */
const SHORT_WEEKDAYS = {
  en: 'Sun Mon Tue Wed Thu Fri Sat'.split(' '),
  sw: 'Jpi Jtt Jnn Jtn Alh Iju Jmo'.split(' '),
};

type Length = 'long' | 'short';

/** `month` runs from 1 to 12. */
export function monthName(month: number, length: Length = 'long'): string {
  // The list counts from 0, so month 3 reads index 2; a number outside 1 to 12 gives an empty
  // name.
  const name = MONTHS[language.value][month - 1] ?? '';
  return length === 'short' ? name.slice(0, 3) : name;
}

/** `weekday` runs from 0 for Sunday. */
export function weekdayName(weekday: number, length: Length = 'long'): string {
  return (length === 'short' ? SHORT_WEEKDAYS : WEEKDAYS)[language.value][weekday] ?? '';
}

/** 5 Mar 2026, or 05 Mar 2026 with `padDay`; empty when there is no date. */
export function formatCalendarDate(value: DayInput, { padDay = false } = {}): string {
  // With no date the split leaves `day` undefined, which selects the empty result.
  const [year, month, day] = calendarDay(value).split('-');
  return day ? `${padDay ? day : Number(day)} ${monthName(Number(month), 'short')} ${year}` : '';
}

/** March 2026, of a day or of a month written 2026-03. */
export function formatMonth(day: string, length: Length = 'long'): string {
  return day ? `${monthName(Number(day.slice(5, 7)), length)} ${day.slice(0, 4)}` : '';
}

/** 14:05, in East Africa Time. */
export function formatTime(moment: DayInput): string {
  // Tested first because `new Date(null)` would be a valid moment in 1970.
  const time = moment ? new Date(moment).getTime() : Number.NaN;
  // Adds the offset and then reads the UTC text: 11:05 UTC becomes 14:05, at characters 11 to 15.
  return Number.isNaN(time) ? '' : new Date(time + EAST_AFRICA_OFFSET_MS).toISOString().slice(11, 16);
}

/** 5 Mar 2026, 14:05 */
export function formatDateTime(moment: DayInput): string {
  const day = formatCalendarDate(moment);
  // An empty day is returned as it is, without a stray comma.
  return day && `${day}, ${formatTime(moment)}`;
}
