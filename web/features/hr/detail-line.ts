/*
 * Phrases an optional calendar day as a due date, giving empty text when there is none.
 */
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';

export function dueText(day: string | undefined): string {
  return day ? lang('due ', 'hadi ') + formatCalendarDate(day) : '';
}
