import { formatCalendarDate } from '#core/dates.ts';
import { lang } from '#core/language.ts';

export function dueText(day: string | undefined): string {
  return day ? lang('due ', 'hadi ') + formatCalendarDate(day) : '';
}

/** The parts that hold something, on one line. */
export function dotted(...parts: (string | false | undefined)[]): string {
  return parts.filter(Boolean).join(' · ');
}
