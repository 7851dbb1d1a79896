import type { ChannelResult } from '#contract/attorneys/case-records.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';

const spoken = new Intl.DateTimeFormat('en-GB', {
  dateStyle: 'medium',
  timeStyle: 'short',
  timeZone: 'Africa/Dar_es_Salaam',
});

/** As a message says it: "17 Jan 2027, 09:00". */
export const spokenTime = (moment: string) => spoken.format(new Date(moment));

const CHANNELS = ['sms', 'whatsapp', 'email'] as const;

/** Sends on each of the channels for which the person has an address, and tells how each of them fared. */
export function messageClient(
  context: TenantContext,
  person: { phone?: string | undefined; email?: string | undefined },
  channels: readonly string[],
  { matterId, ...message }: { subject: string; text: string; matterId?: string | undefined },
): ChannelResult[] {
  return CHANNELS.filter((channel) => channels.includes(channel)).flatMap((channel) => {
    const to = channel === 'email' ? person.email : person.phone;
    if (!to) return [];
    const ok = channel === 'email' || isReachablePhone(to);
    if (ok) dispatchMessage(context, { channel, to, ...message }, { aboutId: matterId });
    return { channel, ok };
  });
}
