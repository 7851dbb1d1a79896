import type { Channel, ChannelResult, ChannelResults } from '#contract/documents/sending.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { htmlToText } from '#core/outside-text/sanitise.ts';
import { announceChanges } from '#core/requests/changes.ts';
import type { Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { reasonText } from '../send-progress/channel-outcome.ts';
import { showSendProgress } from '../send-progress/progress-sheet.tsx';
import type { DocMailFields } from './mail-options.ts';
import { showMailSheet } from './mail-sheet.tsx';
import { loadCompanyIdentity, senderApi } from './sender-api.ts';

const LONGEST_TEXT = 1000;

type TextChannel = Exclude<Channel, 'email'>;

export interface Person {
  name?: string;
  email?: string;
  phone?: string;
  /** Names the sending screen, such as `hr-employee-message`; the SMS service files its copies under it. */
  messageGroup: string;
  /** Ticked for a person with a phone, unless said. */
  smsOn?: boolean;
  source?: string;
}

export interface TextChannelRequest {
  /** What all read, or what each number reads. */
  text: string | ((phone: string) => string);
  phones: string[];
  channels: TextChannel[];
  messageGroup: string;
}

export function channelResult(reply: Result): ChannelResult {
  if (reply.ok) return { status: 'sent' };
  const { error, message, detail } = reply.data;
  return {
    status: 'failed',
    error: error || message || (typeof detail === 'string' ? detail : `HTTP ${reply.status}`),
  };
}

async function sendWhatsApp(to: string, text: string, messageGroup: string): Promise<Result> {
  const sent = await companyData.call('POST /social-media/whatsapp/send', {
    body: { to, type: 'text', text, messageGroup },
  });
  // WhatsApp's own refusal may come with a status of success.
  return sent.ok && sent.data.success === false ? { ...sent, ok: false } : sent;
}

async function sendSms(to: string, text: string, messageGroup: string): Promise<Result> {
  const sent = await companyData.call('POST /bulk-sms/messages', {
    body: { recipientPhoneNumber: to, body: text, messageGroup, requestedByUserId: actingUserId() },
  });
  if (sent.ok) announceChanges('/sms-credits');
  return sent;
}

/** `messageGroup` names the screen that an SMS came from. */
export function sendText(channel: TextChannel, phone: string, text: string, messageGroup: string): Promise<Result> {
  const to = normalizePhone(phone);
  return channel === 'sms' ? sendSms(to, text, messageGroup) : sendWhatsApp(to, text, messageGroup);
}

/** One at a time, so that a long list neither floods the gateway nor overdraws the credits. */
export async function sendTextCopies({ text, phones, channels, messageGroup }: TextChannelRequest) {
  const failures: { channel: TextChannel; phone: string; reason: string }[] = [];
  let sent = 0;
  for (const phone of new Set(phones.map(normalizePhone))) {
    const own = typeof text === 'string' ? text : text(phone);
    for (const channel of channels) {
      const { error } = channelResult(await sendText(channel, phone, own, messageGroup));
      if (error) failures.push({ channel, phone, reason: reasonText(error) });
      else sent += 1;
    }
  }
  return { sent, failures };
}

async function deliver(person: Person, branded: boolean, fields: DocMailFields, channels: Channel[]) {
  const { notifyChannels: _, recipientPhone, ...letter } = fields;
  const { name: recipientName, messageGroup, source } = person;
  const text = htmlToText(letter.bodyHtml).slice(0, LONGEST_TEXT);

  const results: ChannelResults = {};
  await Promise.all(
    channels.map(async (channel) => {
      const reply =
        channel === 'email'
          ? companyData.call('POST /email/send-message', {
              body: { ...letter, recipientName, branded, messageGroup, source },
            })
          : sendText(channel, recipientPhone, text, messageGroup);
      results[channel] = channelResult(await reply);
    }),
  );
  return { channels: results, error: null };
}

export async function composeMessage(person: Person, { branded }: { branded: boolean }): Promise<void> {
  const company = await forDialog(loadCompanyIdentity());
  if (!company) return;
  await showMailSheet({
    ...company,
    docType: 'message',
    messageOnly: true,
    branded,
    customerName: person.name,
    email: person.email,
    phone: person.phone,
    smsOn: person.smsOn ?? Boolean(person.phone),
    senderApi,
    send: (fields, channels) =>
      showSendProgress({
        title: lang('Message', 'Ujumbe'),
        subtitle: person.name && lang('to ', 'kwa ') + person.name,
        channels,
        send: () => deliver(person, branded, fields, channels),
      }),
  });
}
