import type { Balance, GatewayBalance } from '#contract/notifications/senders.ts';
import type { ChannelSplit } from '#contract/phone-number.ts';
import { lang } from './language.ts';

interface SenderSettings {
  sms?: { provider?: string } | null;
  twilio?: { connected?: boolean } | null;
}

const GATEWAY_NAMES: Record<string, string> = { nextsms: 'NextSMS', beam: 'Beem', beem: 'Beem', twilio: 'Twilio' };

function balancePart(name: string, balance: Balance | undefined): string[] {
  const figure = Number(balance ?? 0);
  if (Number.isNaN(figure)) return [`${name} ${balance}`];
  return figure === 0 ? [] : [`${name} ${figure.toLocaleString('en-US', { maximumFractionDigits: 2 })}`];
}

/** One short text for each gateway that has a balance, to be joined with " · ". */
export function gatewayBalanceParts(reply: GatewayBalance | null | undefined): string[] {
  if (!reply) return [];
  const own = balancePart(GATEWAY_NAMES[reply.provider ?? ''] ?? 'Tanzania', reply.balance);
  if (reply.provider === 'twilio' || !reply.twilio?.connected) return own;
  return [...own, ...balancePart('Twilio', reply.twilio.balance)];
}

/** Whether the company can text numbers outside Tanzania, from its notification settings. */
export function twilioConnected(settings: SenderSettings | null | undefined): boolean {
  return settings?.sms?.provider === 'twilio' || Boolean(settings?.twilio?.connected);
}

/** How many messages go by which route: "12 SMS (9 in Tanzania, 3 via Twilio)". */
export function channelSendLine({ tz, intl, total }: ChannelSplit, hasTwilio = false): string {
  if (intl === 0) return lang(`${total} SMS`, `SMS ${total}`);
  if (hasTwilio) {
    return lang(
      `${total} SMS (${tz} in Tanzania, ${intl} via Twilio)`,
      `SMS ${total} (${tz} Tanzania, ${intl} kupitia Twilio)`,
    );
  }
  return lang(
    `${tz} SMS (${intl} outside Tanzania need Twilio)`,
    `SMS ${tz} (${intl} za nje ya Tanzania zinahitaji Twilio)`,
  );
}
