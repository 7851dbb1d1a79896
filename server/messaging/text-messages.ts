import { now } from '#contract/clock.ts';
import type { SmsMessage } from '#contract/documents/sms-history.ts';
import { isInternationalPhone, isReachablePhone, isValidTzPhone, normalizePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { quoteSms } from '#contract/sms-credits/sms-pricing.ts';
import { ownSmsSender } from '#server/notifications/own-senders.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { readable } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, type Where } from '#server/platform/store/collection.ts';
import { rateCard, smsAccount } from '#server/sms-credits/sms-account.ts';
import { OUTBOX_NAME, recordDelivery } from './deliveries.ts';
import { optOuts, refuseOptedOut } from './opt-outs.ts';
import { closedTo, type Origin, PRIVATE } from './private-messages.ts';
import { dispatchMessage, dispatchUnlisted } from './sent-messages.ts';

const DEFAULT_SENDER_ID = 'VEXLA';

interface SmsOrigin extends Origin {
  campaignId?: string | undefined;
}

export const smsMessages = defineCollection<SmsMessage & SmsOrigin, 'messageId'>({
  name: 'sms-messages',
  module: 'messaging',
  noun: 'SMS message',
  idField: 'messageId',
  idPrefix: 'sms',
  indexes: ['recipientPhoneNumber'],
});

smsMessages.veil = (context) => {
  const isClosed = closedTo(context);
  return (message) => (isClosed(message) ? { ...message, recipientPhoneNumber: '', body: PRIVATE } : message);
};

/** The SMS that this member may read of, newest first. A module may keep some back by taking out the number. */
export function smsInSight(context: MemberContext, where: Where<SmsMessage & SmsOrigin> = {}) {
  const found = listInView(context, smsMessages, where, { descending: true });
  return found.filter(({ recipientPhoneNumber }) => recipientPhoneNumber);
}

interface TextMessage extends SmsOrigin {
  to: string;
  body: string;
  senderId?: string | undefined;
}

function refusePhone(): never {
  refuse(400, 'invalid_phone', ['The phone number is not valid.', 'Namba ya simu si sahihi.']);
}

/** What one SMS takes from the balance. */
export function creditsOf(context: TenantContext, to: string, body: string): number {
  const ownSender = ownSmsSender(context, { abroad: isInternationalPhone(to) });
  return ownSender || smsAccount.read(context).isWaived || !isValidTzPhone(to) ? 0 : smsMeter(body).parts;
}

/** How an SMS would go: by the company's own gateway, which bills it directly, or for credits. Refuses what cannot go. */
export function requireSmsRoute(context: TenantContext, to: string, body: string) {
  const abroad = isInternationalPhone(to);
  const ownSender = ownSmsSender(context, { abroad });
  if (abroad && !ownSender)
    refuse(409, 'twilio_required', [
      'Connect Twilio for numbers outside Tanzania.',
      'Unganisha Twilio kwa namba za nje ya Tanzania.',
    ]);
  if (!abroad && !isValidTzPhone(to)) refusePhone();
  const segmentCount = smsMeter(body).parts;
  const credits = creditsOf(context, to, body);
  if (credits > smsAccount.read(context).balance)
    refuse(402, 'out_of_sms_credits', ['There are not enough SMS credits.', 'Salio la SMS halitoshi.']);
  return { ownSender, segmentCount, credits };
}

function postSms(context: TenantContext, to: string, body: string) {
  const route = requireSmsRoute(context, to, body);
  const { credits } = route;
  if (credits) smsAccount.merge(context, { balance: smsAccount.read(context).balance - credits });
  const message = { channel: 'sms', to: normalizePhone(to), text: body } as const;
  dispatchUnlisted(context, message, credits ? quoteSms(rateCard.tiers, credits)?.total : undefined);
  return { ...route, message };
}

/** Sends a one-time code. The history never lists it, since staff could read the code there. */
export function sendSmsCode(context: TenantContext, to: string, body: string): void {
  postSms(context, to, body);
}

/** Debits the credits, puts the SMS in the outbox and files it in the history. Refuses before it changes anything. */
export function sendSms(
  context: TenantContext,
  { to, senderId, messageGroup, campaignId, templateKey, aboutId, ...text }: TextMessage,
): SmsMessage {
  const body = readable(text.body);
  const { ownSender, segmentCount, message } = postSms(context, to, body);
  if (templateKey) recordDelivery(context, message, { templateKey, aboutId, messageGroup });
  return smsMessages.insert(context, {
    recipientPhoneNumber: message.to,
    // Whoever reads the history must not be able to use someone else's invitation or mailbox.
    body: body.replaceAll(/(\/invite\/\?token=)[\w-]+/g, '$1…').replaceAll(/^(password ?: ?).+$/gim, '$1…'),
    segmentCount,
    messageGroup,
    campaignId,
    templateKey,
    aboutId,
    senderId: senderId || ownSender?.senderName || DEFAULT_SENDER_ID,
    status: 'sent',
    providerState: 'DELIVERED',
    provider: { displayName: OUTBOX_NAME },
    timeline: [{ occurredAt: now().toISOString(), status: 'sent', source: 'outbox' }],
  });
}

/** `isAnswer` says that the person has written since they opted out, if they ever did. */
export function sendWhatsApp(
  context: TenantContext,
  { to, body, templateKey, aboutId, messageGroup }: TextMessage,
  attachments: string[] = [],
  { isAnswer = false } = {},
): void {
  if (!isReachablePhone(to)) refusePhone();
  if (!isAnswer && optOuts.find(context, normalizePhone(to))) refuseOptedOut();
  const message = { channel: 'whatsapp', to: normalizePhone(to), text: body, attachments } as const;
  dispatchMessage(context, message, { templateKey, aboutId, messageGroup });
}
