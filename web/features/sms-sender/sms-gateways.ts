import type { SmsProvider } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';

interface SmsGateway {
  name: string;
  usernameLabel: string;
  passwordLabel: string;
  senderLabel: string;
}

/** Each gateway has its own words for the three credentials. */
export function smsGateways(): Record<SmsProvider, SmsGateway> {
  const senderLabel = lang('Sender name', 'Jina la mtumaji');
  return {
    nextsms: {
      name: 'NextSMS',
      usernameLabel: lang('Username', 'Jina la mtumiaji'),
      passwordLabel: lang('Password', 'Nenosiri'),
      senderLabel,
    },
    beem: { name: 'Beem', usernameLabel: 'API Key', passwordLabel: 'Secret Key', senderLabel },
    twilio: {
      name: 'Twilio',
      usernameLabel: 'Account SID',
      passwordLabel: 'Auth Token',
      senderLabel: lang('Sender number', 'Namba ya mtumaji'),
    },
  };
}

/** A gateway that this release does not know is named by its key. */
export const smsGatewayName = (provider: SmsProvider) => smsGateways()[provider]?.name ?? provider;
