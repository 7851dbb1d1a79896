import type { SmsMessage } from '#contract/documents/sms-history.ts';
import { isInternationalPhone, isValidTzPhone, normalizePhone } from '#contract/phone-number.ts';
import { quoteSms } from '#contract/sms-credits/sms-pricing.ts';
import { smsMeter } from '#contract/sms-meter.ts';
import { ownSmsSender } from '#server/notifications/own-senders.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { rateCard, smsAccount } from '#server/sms-credits/sms-account.ts';
import { dispatchMessage } from './sent-messages.ts';

const DEFAULT_SENDER_ID = 'VEXLA';

export const smsMessages = defineCollection<SmsMessage, 'messageId'>({
  name: 'sms-messages',
  module: 'messaging',
  noun: 'SMS message',
  idField: 'messageId',
  idPrefix: 'sms',
  indexes: ['recipientPhoneNumber'],
});

interface TextMessage {
  to: string;
  body: string;
  senderId?: string | undefined;
  messageGroup?: string | undefined;
}

function refusePhone(): never {
  refuse(400, 'invalid_phone', 'The phone number is not valid.');
}

/** Answers what the credits are worth at the list price. */
function debitCredits(context: TenantContext, segmentCount: number): number | undefined {
  const { balance, isWaived } = smsAccount.read(context);
  if (isWaived) return undefined;
  if (balance < segmentCount) refuse(402, 'out_of_sms_credits', 'There are not enough SMS credits.');
  smsAccount.merge(context, { balance: balance - segmentCount });
  return quoteSms(rateCard.tiers, segmentCount)?.total;
}

/** Debits the credits, puts the SMS in the outbox and files it in the history. Refuses before it changes anything. */
export function sendSms(context: TenantContext, { to, body, senderId, messageGroup }: TextMessage): SmsMessage {
  const abroad = isInternationalPhone(to);
  const ownSender = ownSmsSender(context, { abroad });
  if (abroad && !ownSender) refuse(409, 'twilio_required', 'Connect Twilio for numbers outside Tanzania.');
  if (!abroad && !isValidTzPhone(to)) refusePhone();
  const segmentCount = smsMeter(body).parts;
  // A company's own gateway bills it directly.
  const costTzs = ownSender ? undefined : debitCredits(context, segmentCount);
  const recipientPhoneNumber = normalizePhone(to);
  dispatchMessage(context, { channel: 'sms', to: recipientPhoneNumber, text: body }, costTzs);
  return smsMessages.insert(context, {
    recipientPhoneNumber,
    // Whoever reads the history must not be able to use someone else's invitation.
    body: body.replaceAll(/(\/invite\/\?token=)[\w-]+/g, '$1…'),
    segmentCount,
    messageGroup,
    senderId: senderId || ownSender?.senderName || DEFAULT_SENDER_ID,
    status: 'sent',
    provider: { displayName: 'Local outbox', capabilities: { supportsDeliveryReports: false } },
    timeline: [{ occurredAt: new Date().toISOString(), status: 'sent', source: 'outbox' }],
  });
}

export function sendWhatsApp(context: TenantContext, { to, body }: TextMessage, attachments: string[] = []): void {
  if (!isValidTzPhone(to) && !isInternationalPhone(to)) refusePhone();
  dispatchMessage(context, { channel: 'whatsapp', to: normalizePhone(to), text: body, attachments });
}
