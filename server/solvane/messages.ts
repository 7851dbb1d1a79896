import { dayAndTimeOf } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import type { Notice } from '#contract/solvane/event.ts';
import { hasPhone, type Locale } from '#contract/solvane/guest.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { sendText, type TextOutcome } from './sms/sms-link.ts';

export const shillingsText = (amount: number) => `TSh ${amount.toLocaleString('en-US')}`;

/** A word in braces that is not known stays as it is. One without a value takes the comma before it along. */
export function fillPlaceholders(template: string, values: Record<string, string>): string {
  return template.replaceAll(/(, *)?\{(\w+)\}/g, (whole, comma = '', name: string) => {
    if (!Object.hasOwn(values, name)) return whole;
    return values[name] ? comma + values[name] : '';
  });
}

export const eastAfricaHour = () => Number(dayAndTimeOf(now()).slice(11, 13));

export function inLocale(locale: Locale) {
  return <Text>(english: Text, swahili: Text) => (locale === 'en' ? english : swahili);
}

export function noticeOf({ status }: TextOutcome): Notice {
  if (status === 'simulated') return { sent: false, simulated: true };
  return status === 'sent' ? { sent: true } : { sent: false, reason: 'send_failed' };
}

/** An SMS that cannot go out does not undo the write that it tells of. */
export function textPerson(context: TenantContext, phone: string | undefined, body: string): Notice {
  if (!phone || !hasPhone({ phone })) return { sent: false, reason: 'no_reachable_phone' };
  return noticeOf(sendText(context, phone, body));
}
