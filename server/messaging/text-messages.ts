import type { SmsMessage } from '#contract/documents/sms-history.ts';
import { isInternationalPhone, isValidTzPhone, normalizePhone } from '#contract/phone-number.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';

const DEFAULT_SENDER_ID = 'VEXLA';
/** Near enough to the GSM alphabet; any other character makes the whole message two bytes a character. */
const PLAIN_TEXT = /^[\n\r -~£¥§éèàùìòäöüñ]*$/;

export const smsMessages = defineCollection<SmsMessage, 'messageId'>({
  name: 'sms-messages',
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

/** 160 plain characters are one segment; a longer text goes in parts of 153. */
function countSegments(body: string): number {
  const [whole, part] = PLAIN_TEXT.test(body) ? [160, 153] : [70, 67];
  return body.length <= whole ? 1 : Math.ceil(body.length / part);
}

function refusePhone(): never {
  refuse(400, 'invalid_phone', 'The phone number is not valid.');
}

/** Debits the credits, puts the SMS in the outbox and files it in the history. Refuses before it changes anything. */
export function sendSms(context: TenantContext, { to, body, senderId, messageGroup }: TextMessage): SmsMessage {
  if (isInternationalPhone(to)) refuse(409, 'twilio_required', 'Connect Twilio for numbers outside Tanzania.');
  if (!isValidTzPhone(to)) refusePhone();

  const segmentCount = countSegments(body);
  const { balance, isWaived } = smsAccount.read(context);
  if (!isWaived) {
    if (balance < segmentCount) refuse(402, 'out_of_sms_credits', 'There are not enough SMS credits.');
    smsAccount.merge(context, { balance: balance - segmentCount });
  }

  const recipientPhoneNumber = normalizePhone(to);
  context.outbox.send({ channel: 'sms', to: recipientPhoneNumber, text: body });
  return smsMessages.insert(context, {
    recipientPhoneNumber,
    body,
    segmentCount,
    messageGroup,
    senderId: senderId || DEFAULT_SENDER_ID,
    status: 'sent',
    provider: { displayName: 'Local outbox', capabilities: { supportsDeliveryReports: false } },
    timeline: [{ occurredAt: new Date().toISOString(), status: 'sent', source: 'outbox' }],
  });
}

export function sendWhatsApp(context: TenantContext, { to, body }: TextMessage, attachments: string[] = []): void {
  if (!isValidTzPhone(to) && !isInternationalPhone(to)) refusePhone();
  context.outbox.send({ channel: 'whatsapp', to: normalizePhone(to), text: body, attachments });
}
