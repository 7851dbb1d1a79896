import type {
  Channel,
  ChannelResult,
  ChannelResults,
  SendDocumentRequest,
  SentDocument,
} from '#contract/documents/sending.ts';
import { fieldsOf } from '#contract/fields.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';

export const ALL_CHANNELS: Channel[] = ['email', 'sms', 'whatsapp'];

export interface ChannelOutcome {
  channels: ChannelResults;
  /** Why the whole send failed, when no channel has a result. */
  error: string | null;
}

export function channelName(channel: Channel): string {
  return { email: WORDS.email(), sms: 'SMS', whatsapp: 'WhatsApp' }[channel];
}

/** Without a reply, it may have gone out all the same. */
export const isUnconfirmed = ({ status, error = '' }: ChannelResult): boolean =>
  status === 'failed' && ['network_error', 'unreadable_response'].includes(error);

/** Words for a reason code; a reason that is not known here is shown as it came. */
export function reasonText(code: string): string {
  const unanswered = lang('No reply came: it may have gone out', 'Hakuna jibu lililofika: huenda imetumwa');
  const words: Record<string, string> = {
    not_requested: lang('Not selected', 'Haikuchaguliwa'),
    no_email: lang('No email address on file', 'Hakuna anwani ya barua pepe'),
    no_phone: lang('No phone number on file', 'Hakuna namba ya simu'),
    invalid_phone: lang('The phone number is not valid', 'Namba ya simu si sahihi'),
    opted_out: lang('They asked not to be messaged on WhatsApp', 'Ameomba asitumiwe ujumbe wa WhatsApp'),
    out_of_sms_credits: lang('not enough SMS credits', 'salio la SMS halitoshi'),
    twilio_required: lang(
      'Connect Twilio for numbers outside Tanzania.',
      'Unganisha Twilio kwa namba za nje ya Tanzania.',
    ),
    personal_sender_not_connected: lang(
      'Connect your email first, or send from the company address.',
      'Unganisha barua pepe yako kwanza, au tuma kwa anwani ya kampuni.',
    ),
    email_not_configured: lang('No email sender is configured.', 'Hakuna mtumaji wa barua pepe aliyewekwa.'),
    network_error: unanswered,
    unreadable_response: unanswered,
    unknown_error: lang('Something went wrong', 'Hitilafu imetokea'),
  };
  return words[code] ?? code;
}

/** The service may give no reason with a skipped channel: it is then worked out from what was asked and answered. */
export function documentSendOutcome(
  result: Result<SentDocument>,
  asked: SendDocumentRequest['notifyChannels'] = {},
): ChannelOutcome {
  // A refusal too may tell how each channel fared.
  const { channelResults = {}, recipientEmail, recipientPhone, error }: SentDocument = fieldsOf(result.data);

  function whySkipped(channel: Channel): string {
    if (asked[channel] === false) return 'not_requested';
    if (channel === 'email') return recipientEmail ? '' : 'no_email';
    return recipientPhone ? '' : 'no_phone';
  }

  const channels: ChannelResults = {};
  for (const channel of ALL_CHANNELS) {
    const entry = channelResults[channel];
    if (!entry) continue;
    channels[channel] = entry.status === 'skipped' ? { ...entry, error: entry.error || whySkipped(channel) } : entry;
  }
  const hasResults = Object.keys(channels).length > 0;
  return { channels, error: hasResults ? null : error || (result.ok ? null : 'unknown_error') };
}
