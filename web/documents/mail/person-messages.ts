/*
 * Sends a composed message to one person by e-mail, SMS and WhatsApp, and plain texts to lists of
 * numbers. `composeMessage` loads the company's identity, opens the mail sheet and passes each
 * send through the progress sheet to one delivery function made for that person. Both ways of
 * sending share `sendText` for SMS and WhatsApp, and `channelResult` to turn a reply into a status
 * with a reason.
 */
import type { Channel, ChannelResult, ChannelResults } from '#contract/documents/sending.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { htmlToText } from '#core/outside-text/sanitise.ts';
import { announceChanges } from '#core/requests/changes.ts';
import type { Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { createTypedSave } from '#ui/form/form-save.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { isUnconfirmed, reasonText } from '../send-progress/channel-outcome.ts';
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

export interface MissedCopy {
  reason: string;
  /** No reply came, so it may have gone out. */
  isUnconfirmed: boolean;
}

/**
 * The reason is the first of `error`, `message` and a textual `detail` that the reply has; a
 * refusal with none of them and status 502 reads `HTTP 502`.
 */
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
  // A sent SMS uses credits, so whatever shows the balance has to hear of it.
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
  const failures: (MissedCopy & { channel: TextChannel; phone: string })[] = [];
  let sent = 0;
  // Numbers are normalised before the Set drops repeats, so two spellings that normalise alike get
  // one copy. A `text` function therefore receives the normalised number, not the one that the
  // caller passed in.
  for (const phone of new Set(phones.map(normalizePhone))) {
    const own = typeof text === 'string' ? text : text(phone);
    for (const channel of channels) {
      // A refusal is noted and the loop goes on. With two numbers and two channels, one refusal
      // gives `sent` 3 and one entry in `failures`, so `sent` counts copies and not people.
      const result = channelResult(await sendText(channel, phone, own, messageGroup));
      const { error } = result;
      if (error) failures.push({ channel, phone, reason: reasonText(error), isUnconfirmed: isUnconfirmed(result) });
      else sent += 1;
    }
  }
  return { sent, failures };
}

/** Each channel knows what became of its own earlier try: a letter is corrected also where its SMS has gone out. */
function createDelivery({ name: recipientName, messageGroup, source }: Person, branded: boolean) {
  // The saves are made here, outside the returned function. Made inside it, each send would start
  // with new ones that know nothing of the try before.
  const sendLetter = createTypedSave((letter: Omit<DocMailFields, 'notifyChannels' | 'recipientPhone'>) =>
    companyData.call('POST /email/send-message', {
      body: { ...letter, recipientName, branded, messageGroup, source },
    }),
  );
  const textBy = (channel: TextChannel) =>
    createTypedSave(({ phone, text }: { phone: string; text: string }) => sendText(channel, phone, text, messageGroup));
  const texts = { sms: textBy('sms'), whatsapp: textBy('whatsapp') };

  return async (fields: DocMailFields, channels: Channel[]) => {
    // The ticks and the phone number are split off, so that the e-mail request carries only the
    // letter's own fields.
    const { notifyChannels: _ticks, recipientPhone: phone, ...letter } = fields;
    // SMS and WhatsApp get the letter as plain text, cut to its first 1000 characters; the e-mail
    // keeps the full HTML.
    const text = htmlToText(letter.bodyHtml).slice(0, LONGEST_TEXT);
    const results: ChannelResults = {};
    for (const channel of channels) {
      const sent = await (channel === 'email' ? sendLetter(letter) : texts[channel]({ phone, text }));
      // A save that answers with a warning is reported as skipped, with the warning as the reason,
      // and its `result` is left unread.
      results[channel] = sent.warning ? { status: 'skipped', error: sent.warning } : channelResult(sent.result);
    }
    return { channels: results, error: null };
  };
}

export async function composeMessage(person: Person, { branded }: { branded: boolean }): Promise<void> {
  const company = await forDialog(loadCompanyIdentity());
  // Without an identity the sheet is not opened, and the promise resolves as it does after a
  // normal close.
  if (!company) return;
  const deliver = createDelivery(person, branded);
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
    // What the progress sheet resolves with goes back to the mail form, which decides by `any`,
    // `ok`, `failed` and `why` whether the send succeeded.
    send: (fields, channels) =>
      showSendProgress({
        title: lang('Message', 'Ujumbe'),
        subtitle: person.name && lang('to ', 'kwa ') + person.name,
        channels,
        send: () => deliver(fields, channels),
      }),
  });
}
