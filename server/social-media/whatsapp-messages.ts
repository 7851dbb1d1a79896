/*
 * Keeps the WhatsApp history, one record for each message received, answered or sent from a
 * template, and builds the conversation list from it. Phone numbers are normalized before they are
 * stored or looked up, because a thread is simply the records that share one phone. Received
 * messages do more than fill the chat: their times decide whether a free reply is allowed and
 * whether an earlier opt-out still blocks it. Several functions count on the collection listing
 * records from oldest to newest.
 */
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import type { ClientScope } from '#contract/social-media/social-requests.ts';
import type { WhatsAppConversation } from '#contract/social-media/whatsapp-requests.ts';
import type { WhatsAppTemplate } from '#contract/social-media/whatsapp-template.ts';
import { contacts } from '#server/crm/contacts.ts';
import { optOut, optOuts, refuseOptedOut } from '#server/messaging/opt-outs.ts';
import { sendWhatsApp } from '#server/messaging/text-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { channelsInScope, connectedLines, type Line } from './connections.ts';
import { templateText, type TemplateValues } from './sandbox-templates.ts';

interface WhatsAppMessage {
  messageId: string;
  phoneNumberId: string;
  /** The customer's number, whoever wrote. */
  phone: string;
  /**
   * Set on received messages only, so the conversation list can take a name from it without
   * meeting the tenant's own.
   */
  fromName?: string;
  body: string;
  mediaUrl?: string | undefined;
  quotedMessageId?: string | undefined;
  reaction?: string | undefined;
  isOwnReply: boolean;
  /**
   * Starts as false on a received message and stays unset on own messages. That is why the unread
   * test compares with false instead of testing for a falsy value.
   */
  isRead?: boolean;
  isTemplate?: boolean;
  category?: string | undefined;
  campaignId?: string | undefined;
}

export const whatsAppMessages = defineCollection<WhatsAppMessage, 'messageId'>({
  name: 'whatsapp-messages',
  module: 'messaging',
  noun: 'WhatsApp message',
  idField: 'messageId',
  idPrefix: 'wamid',
  indexes: ['phone'],
});

/** Each person once, by the name that they last gave. */
export function peopleWhoWrote(context: TenantContext, phoneNumberId: string): { name: string; phone: string }[] {
  // A Map keeps the last value given for a key, so with the oldest message first, someone who
  // wrote as 'Asha' and later as 'Asha M' appears once, as 'Asha M'.
  const received = whatsAppMessages.list(context, { phoneNumberId, isOwnReply: false });
  const names = new Map(received.map(({ phone, fromName = '' }) => [phone, fromName]));
  return Array.from(names, ([phone, name]) => ({ name, phone }));
}

/**
 * The message is stored before a STOP is acted on, so its own time does not fall after the opt-out
 * and count as having written since. The whole text must be the keyword: ' stop ' opts out, 'stop
 * please' does not.
 */
export function receiveMessage(
  context: TenantContext,
  phoneNumberId: string,
  message: { phone: string; name: string; text: string },
): void {
  const phone = normalizePhone(message.phone);
  whatsAppMessages.insert(context, {
    phoneNumberId,
    phone,
    fromName: message.name,
    body: message.text,
    isOwnReply: false,
    isRead: false,
  });
  if (message.text.trim().toUpperCase() === 'STOP') optOut(context, phone, 'keyword');
}

type Content = Pick<WhatsAppMessage, 'body' | 'mediaUrl' | 'quotedMessageId'>;

/** Answers the id of the message. */
export function sendReply(context: TenantContext, { phoneNumberId }: Line, to: string, content: Content): string {
  const phone = normalizePhone(to);
  // Looks for a received message strictly later than the moment, from this person and on this
  // line. Writing to another of the tenant's numbers does not open this one.
  const hasWrittenSince = (moment: string) =>
    whatsAppMessages.count(context, { phoneNumberId, phone, isOwnReply: false, createdAt: { above: moment } }) > 0;
  const stopped = optOuts.find(context, phone);
  // An opt-out blocks a reply until the person writes again on this line; a later message lifts
  // the block for replies here.
  if (stopped && !hasWrittenSince(stopped.optedOutAt)) refuseOptedOut();
  // The window moves with the clock: at 10:00, a message from 10:01 yesterday still allows a reply
  // and one from 09:59 does not.
  if (!hasWrittenSince(new Date(now().getTime() - DAY_MS).toISOString())) {
    refuse(409, 'window_closed', [
      'This person has not written in the last 24 hours, so only a template can be sent.',
      'Mtu huyu hajaandika ndani ya saa 24 zilizopita, kwa hiyo ni kiolezo pekee kinachoweza kutumwa.',
    ]);
  }
  // Sending comes before storing, so if the send throws, the chat shows no reply that never went
  // out.
  sendWhatsApp(context, { to, body: content.body }, content.mediaUrl ? [content.mediaUrl] : [], { isAnswer: true });
  return whatsAppMessages.insert(context, { ...content, phoneNumberId, phone, isOwnReply: true }).messageId;
}

/** An empty emoji takes the reaction back. */
export function react(context: TenantContext, messageId: string, emoji: string): void {
  whatsAppMessages.update(context, messageId, { reaction: emoji || undefined });
}

/**
 * Marking as read updates every received message that is not yet read. Marking as unread touches
 * just the newest one, which is enough because `conversations` calls a thread unread if a single
 * message is. With nothing received, nothing changes.
 */
export function markChat(context: TenantContext, phone: string, isRead: boolean): void {
  const received = whatsAppMessages.list(context, { phone: normalizePhone(phone), isOwnReply: false });
  const changed = isRead ? received.filter((message) => !message.isRead) : received.slice(-1);
  for (const { messageId } of changed) whatsAppMessages.update(context, messageId, { isRead });
}

interface TemplateMessage {
  to: string;
  template: WhatsAppTemplate;
  values: TemplateValues;
  campaignId?: string;
}

/**
 * Has no 24-hour check, since a template is what may be sent once that window has closed. The
 * history keeps the filled-in text, so a later change to the template does not alter old chats.
 */
export function sendTemplateMessage(
  context: TenantContext,
  { phoneNumberId }: Line,
  { to, template, values, campaignId }: TemplateMessage,
): void {
  const body = templateText(template, values);
  sendWhatsApp(context, { to, body, templateKey: template.name }, values.mediaUrl ? [values.mediaUrl] : []);
  const { category } = template;
  whatsAppMessages.insert(context, {
    phoneNumberId,
    phone: normalizePhone(to),
    body,
    isOwnReply: true,
    isTemplate: true,
    category,
    campaignId,
  });
}

/** The latest first. */
export function conversations(context: TenantContext, { clientId }: ClientScope): WhatsAppConversation[] {
  // Without a client this stays undefined instead of becoming an empty list, which keeps "no
  // client chosen" apart from "a client with no numbers". Channels that have no phone number id
  // drop out through the empty array.
  const numbers = clientId
    ? channelsInScope(context, { clientId }).flatMap(({ phoneNumberId }) => phoneNumberId ?? [])
    : undefined;
  const lines = connectedLines(context);
  const savedNames = new Map(contacts.list(context).map(({ phoneNumber, fullName }) => [phoneNumber, fullName]));
  // The list is reversed before grouping. Map keys keep the order of first appearance, so the
  // thread with the newest message comes first and index 0 of each thread is its latest message.
  const threads = Map.groupBy(
    whatsAppMessages.list(context, { phoneNumberId: { in: numbers } }).toReversed(),
    ({ phone }) => phone,
  );
  // The name is the saved contact's, else the newest one given in a message, else the number
  // itself. A latest message with no body shows a paperclip. The connection id is undefined once
  // the line of the latest message is no longer connected. Messages are turned back to oldest
  // first for display.
  return Array.from(threads, ([phone, newestFirst]) => ({
    phone,
    name: savedNames.get(phone) || newestFirst.find(({ fromName }) => fromName)?.fromName || `+${phone}`,
    saved: savedNames.has(phone),
    unread: newestFirst.some(({ isRead }) => isRead === false),
    last: newestFirst[0]?.body || '📎',
    ts: newestFirst[0]?.createdAt ?? '',
    connectionId: lines.find(({ phoneNumberId }) => phoneNumberId === newestFirst[0]?.phoneNumberId)?.connectionId,
    messages: newestFirst
      .toReversed()
      .map(({ messageId, body, mediaUrl, quotedMessageId, reaction, isOwnReply, createdAt }) => ({
        messageId,
        body,
        mediaUrl,
        quotedMessageId,
        reaction,
        isOwnReply,
        timestamp: createdAt,
        waStatus: isOwnReply ? 'delivered' : undefined,
      })),
  }));
}
