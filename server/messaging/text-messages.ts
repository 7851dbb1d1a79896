import type { SmsMessage } from '#contract/documents/sms-history.ts';
import { isInternationalPhone, isValidTzPhone, normalizePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-meter.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';

const DEFAULT_SENDER_ID = 'VEXLA';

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

function refusePhone(): never {
  refuse(400, 'invalid_phone', 'The phone number is not valid.');
}

/** Debits the credits, puts the SMS in the outbox and files it in the history. Refuses before it changes anything. */
export function sendSms(context: TenantContext, { to, body, senderId, messageGroup }: TextMessage): SmsMessage {
  if (isInternationalPhone(to)) refuse(409, 'twilio_required', 'Connect Twilio for numbers outside Tanzania.');
  if (!isValidTzPhone(to)) refusePhone();

  const segmentCount = smsMeter(body).parts;
  const { balance, isWaived } = smsAccount.read(context);
  if (!isWaived) {
    if (balance < segmentCount) refuse(402, 'out_of_sms_credits', 'There are not enough SMS credits.');
    smsAccount.merge(context, { balance: balance - segmentCount });
  }

  const recipientPhoneNumber = normalizePhone(to);
  context.outbox.send({ channel: 'sms', to: recipientPhoneNumber, text: body });
  return smsMessages.insert(context, {
    recipientPhoneNumber,
    // Whoever reads the history must not be able to use someone else's invitation.
    body: body.replaceAll(/(\/invite\/\?token=)[\w-]+/g, '$1…'),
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
