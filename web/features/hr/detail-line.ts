import { formatCalendarDate } from '#core/dates.ts';
import { lang } from '#core/language.ts';

export function dueText(day: string | undefined): string {
  return day ? lang('due ', 'hadi ') + formatCalendarDate(day) : '';
}
