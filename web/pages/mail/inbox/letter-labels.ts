import { DAY_MS } from '#contract/durations.ts';
import type { MailMessage } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';

const STYLES = {
  time: { hour: '2-digit', minute: '2-digit' },
  weekday: { weekday: 'short' },
  day: { day: 'numeric', month: 'short' },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

/** Making a format takes far longer than using one. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** The time for today, the weekday within a week, else the day and month. */
export function whenLabel(raw = '', now = new Date()): string {
  const then = new Date(raw);
  if (Number.isNaN(then.getTime())) return raw;
  const earlier = now.getTime() - then.getTime() < 7 * DAY_MS ? 'weekday' : 'day';
  const style = then.toDateString() === now.toDateString() ? 'time' : earlier;
  const locale = lang('en-GB', 'sw-TZ');
  const format = formats.get(locale + style) ?? new Intl.DateTimeFormat(locale, STYLES[style]);
  formats.set(locale + style, format);
  return format.format(then);
}

export const subjectOf = ({ subject }: MailMessage) => subject?.trim() || lang('(no subject)', '(bila kichwa)');
