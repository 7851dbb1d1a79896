import {
  deliveryState,
  filterMessages,
  type SmsHistory,
  type SmsRecipient,
  summariseMessages,
} from '#contract/documents/sms-history.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { downloadReply, reportFile } from '#server/platform/reports/table-report.ts';
import { type RequestParts, route } from '#server/platform/route.ts';
import { smsMessages } from './text-messages.ts';

const REPORT_HEADERS = ['Sent at', 'Recipient', 'State', 'Sender', 'Segments', 'Group', 'Message'];

/** One number's messages inside the asked window, newest first. */
function messagesTo(context: TenantContext & RequestParts<':phone'>) {
  const { from, to } = context.query;
  const where = {
    recipientPhoneNumber: normalizePhone(context.params.phone),
    createdAt: { from, to: to || undefined },
  };
  return smsMessages.list(context, where, { descending: true });
}

export const smsHistoryRoutes = [
  route('GET /recipients', (context): { recipients: SmsRecipient[] } => {
    // Numbers are kept with the country code in place of the leading zero.
    const digits = (context.query.q ?? '').replaceAll(/\D/g, '').replace(/^0/, '');
    const found = smsMessages.list(context).filter((message) => message.recipientPhoneNumber.includes(digits));
    const byNumber = Map.groupBy(found.toReversed(), (message) => message.recipientPhoneNumber);
    const recipients = [...byNumber].map(([recipientPhoneNumber, messages]) => {
      const { totalMessages, lastMessageAt } = summariseMessages(messages);
      return { recipientPhoneNumber, totalMessages, lastMessageAt };
    });
    return { recipients: recipients.slice(0, Number(context.query.limit) || undefined) };
  }),

  route('GET /recipients/:phone/history', (context): SmsHistory => {
    const messages = messagesTo(context);
    return {
      messages: messages.slice(0, Number(context.query.limit) || undefined),
      summary: summariseMessages(messages),
    };
  }),

  route('GET /reports/recipients/:phone', (context) => {
    const rows = filterMessages(messagesTo(context), context.query).map((message) => {
      const { createdAt, recipientPhoneNumber, senderId, segmentCount, messageGroup, body } = message;
      return [createdAt, recipientPhoneNumber, deliveryState(message), senderId, segmentCount, messageGroup, body];
    });
    const phone = normalizePhone(context.params.phone);
    const report = {
      title: 'SMS history',
      notes: [companyOf(context).displayName, phone],
      headers: REPORT_HEADERS,
      rows,
    };
    return downloadReply(reportFile(report, context.query.format, `sms-history-${phone}`));
  }),
];
