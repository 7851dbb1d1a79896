/*
 * Answers two read-only questions about the SMS history: which numbers were written to, and what
 * one number received. Both read through smsInSight, so messages kept back from this member are
 * neither listed nor counted.
 */
import { summariseMessages } from '#contract/documents/sms-history.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { smsInSight } from './text-messages.ts';

/** One number's messages inside the asked window, newest first. */
function messagesTo(context: MemberContext & RequestParts<':phone'>) {
  const { from, to } = context.query;
  // An empty `to` becomes undefined, so it does not act as an upper bound.
  const where = {
    recipientPhoneNumber: normalizePhone(context.params.phone),
    createdAt: { from, to: to || undefined },
  };
  return smsInSight(context, where);
}

export const smsHistoryRoutes = [
  serve('GET /bulk-sms/recipients', (context) => {
    // Numbers are kept with the country code in place of the leading zero.
    const digits = (context.query.q ?? '').replaceAll(/\D/g, '').replace(/^0/, '');
    // A search for "0712" looks for "712" and so finds 255712…; without digits the empty text
    // matches every number.
    const found = smsInSight(context).filter((message) => message.recipientPhoneNumber.includes(digits));
    // Groups keep the order in which they first appear, so the number with the newest message
    // comes first.
    const byNumber = Map.groupBy(found, (message) => message.recipientPhoneNumber);
    const recipients = [...byNumber].map(([recipientPhoneNumber, messages]) => {
      const { totalMessages, lastMessageAt } = summariseMessages(messages);
      return { recipientPhoneNumber, totalMessages, lastMessageAt };
    });
    // A missing, zero or non-numeric limit becomes undefined, and slice then keeps the whole list.
    return { recipients: recipients.slice(0, Number(context.query.limit) || undefined) };
  }),

  serve('GET /bulk-sms/recipients/:phone/history', (context) => {
    // The summary counts the whole window, even where the limit shortens the list.
    const messages = messagesTo(context);
    return {
      messages: messages.slice(0, Number(context.query.limit) || undefined),
      summary: summariseMessages(messages),
    };
  }),
];
