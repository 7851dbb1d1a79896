import type { ChannelResult } from '#contract/attorneys/case-records.ts';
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

/** Sends on each of the channels for which the person has an address, and tells which those were. */
export function messageClient(
  context: TenantContext,
  person: { phone?: string | undefined; email?: string | undefined },
  channels: readonly string[],
  { matterId, ...message }: { subject: string; text: string; matterId?: string | undefined },
): ChannelResult[] {
  return CHANNELS.filter((channel) => channels.includes(channel)).flatMap((channel) => {
    const to = channel === 'email' ? person.email : person.phone;
    if (!to) return [];
    dispatchMessage(context, { channel, to, ...message }, { aboutId: matterId });
    return { channel, ok: true };
  });
}
