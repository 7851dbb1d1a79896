/*
 * Holds the names, field labels, examples and help texts of the SMS gateways, and resolves stored
 * provider keys to them. The credentials form reads whole entries, while other screens need only
 * the name. Lookups by name pass through `gatewayKey` first, so a sender stored under the older
 * Beem key still finds its entry.
 */
import type { ComponentChildren } from 'preact';
import type { SmsProvider } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';

/**
 * One gateway's wording for the credentials form; the credentials themselves are not kept here.
 */
interface SmsGateway {
  name: string;
  usernameLabel: string;
  passwordLabel: string;
  senderLabel: string;
  usernameExample: string;
  /**
   * Left out where the sender is a plain name that needs no pattern.
   */
  senderExample?: string;
  /**
   * Becomes the field's `maxLength`. Twilio sets none, because its sender can be a full phone
   * number or a service ID longer than 11 characters.
   */
  longestSender?: number;
  /**
   * Any renderable content rather than a string, since the Beem help contains a link.
   */
  help: ComponentChildren;
}

/** What a phone shows of a sender's name. */
const SENDER_NAME_LENGTH = 11;

/** Each gateway has its own words for the three credentials. */
export function smsGateways(): Record<SmsProvider, SmsGateway> {
  // Built anew on each call, so `lang` chooses the texts at that moment and not once at import.
  return {
    nextsms: {
      name: 'NextSMS',
      usernameLabel: lang('Next SMS Username', 'Jina la Mtumiaji la Next SMS'),
      passwordLabel: lang('Next SMS Password', 'Nenosiri la Next SMS'),
      senderLabel: lang('Sender Name / ID', 'Jina la Mtumaji'),
      usernameExample: 'you@example.com',
      longestSender: SENDER_NAME_LENGTH,
      help: lang(
        'Use your own Next SMS account. Vexla does not provide SMS credits.',
        'Tumia akaunti yako ya Next SMS. Vexla haitoi salio la SMS.',
      ),
    },
    beam: {
      name: 'Beem',
      usernameLabel: 'Beem API Key',
      passwordLabel: 'Beem Secret Key',
      senderLabel: lang('Beem Sender Name', 'Jina la Mtumaji la Beem'),
      usernameExample: lang(
        'Beem API key (from your Beem dashboard)',
        'API key ya Beem (kutoka dashibodi yako ya Beem)',
      ),
      longestSender: SENDER_NAME_LENGTH,
      help: (
        <>
          {lang('Use your own ', 'Tumia akaunti yako ya ')}
          <a href="https://docs.beem.africa" target="_blank" rel="noopener noreferrer">
            Beem Africa
          </a>
          {lang(' account. Find your API Key + Secret in ', '. API Key na Secret ziko kwenye ')}
          <strong>Dashboard → Tools → API Credentials</strong>.
        </>
      ),
    },
    twilio: {
      name: 'Twilio',
      usernameLabel: 'Twilio Account SID',
      passwordLabel: 'Twilio Auth Token',
      senderLabel: lang('Twilio sender', 'Mtumaji wa Twilio'),
      usernameExample: 'AC…',
      senderExample: lang('+15551234567 or MG…', '+15551234567 au MG…'),
      help: lang(
        'Numbers outside Tanzania go through this Twilio account.',
        'Namba za nje ya Tanzania hupitia akaunti hii ya Twilio.',
      ),
    },
  };
}

/** Earlier releases stored Beem under the key `beem`. */
export const gatewayKey = (stored: SmsProvider | 'beem'): SmsProvider => (stored === 'beem' ? 'beam' : stored);

/** A gateway that this release does not know is named by its key. */
export const smsGatewayName = (provider: SmsProvider) => smsGateways()[gatewayKey(provider)]?.name ?? provider;
