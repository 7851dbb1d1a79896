import type { Notice } from '#contract/solvane/event.ts';
import { hasPhone } from '#contract/solvane/guest.ts';
import { sendSms } from '#server/messaging/text-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt } from '#server/platform/scheduler.ts';

export const shillingsText = (amount: number) => `TSh ${amount.toLocaleString('en-US')}`;

export const dayText = (day = '') => day.slice(0, 10).split('-').toReversed().join('/');

/** A word in braces that has no value stays as it is. */
export function fillPlaceholders(template: string, values: Record<string, string>): string {
  return template.replaceAll(/\{(\w+)\}/g, (whole, name: string) =>
    Object.hasOwn(values, name) ? (values[name] ?? '') : whole,
  );
}

/** An SMS that cannot go out does not undo the write that it tells of. */
export function textPerson(context: TenantContext, phone: string | undefined, body: string): Notice {
  if (!phone || !hasPhone({ phone })) return { sent: false, reason: 'no_reachable_phone' };
  const refusal = attempt(context, () => sendSms(context, { to: phone, body }));
  return refusal ? { sent: false, reason: 'send_failed' } : { sent: true };
}
