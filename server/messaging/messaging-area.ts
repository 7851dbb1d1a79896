/*
 * Defines the routes for sending a single email or SMS and for reading back the SMS that were
 * sent. Each sending route checks the body, brings its field names to what sendEmail or sendSms
 * takes and passes the context on. Two SMS routes exist with different field names, and both end
 * in sendSms.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { OUTREACH_MODULES } from '#contract/company/module-keys.ts';
import { deliveryState } from '#contract/documents/sms-history.ts';
import { emailAddress, requiredText } from '#contract/field-shapes.ts';
import { sendEmail } from '#server/email/send-email.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { smsHistoryRoutes } from './sms-history.ts';
import { sendSms, smsInSight, smsMessages } from './text-messages.ts';

const optionalText = v.optional(v.string());
const messageText = requiredText(inBoth(['The message is empty.', 'Ujumbe hauna kitu.']));

const smsRequest = v.object({
  recipientPhoneNumber: optionalText,
  /** What some callers name the number. */
  to: optionalText,
  body: messageText,
  senderId: optionalText,
  messageGroup: optionalText,
});

/**
 * The literal makes this route refuse any channel but email; SMS has routes of its own.
 */
const emailRequest = v.object({
  channel: v.literal('email'),
  to: emailAddress,
  subject: v.string(),
  body: messageText,
});

export const plainMessagesArea = defineArea({
  modules: OUTREACH_MODULES,
  routes: [
    serve('POST /messaging/send', { body: emailRequest }, (context) => {
      const { to, subject, body } = context.body;
      sendEmail(context, { toEmails: [to], subject }, body);
      return { sent: 1 };
    }),
  ],
});

/**
 * The area's modules guard reading, while the sending route widens them for itself. The list asks
 * for messages with no templateKey, because a templated SMS is shown among the deliveries.
 */
export const bulkSmsArea = defineArea({
  modules: ['messaging', 'crm'],
  routes: [
    // Every module that deals with people may text them; only these two read what was sent.
    serve('POST /bulk-sms/messages', { body: smsRequest, modules: OUTREACH_MODULES }, (context) => {
      // An empty recipientPhoneNumber falls back to `to` as well as a missing one, which is why
      // `||` is used and not `??`. Both names are taken out of the rest, so sendSms gets the
      // number under `to` only.
      const { recipientPhoneNumber, to = '', ...message } = context.body;
      return reply(201, sendSms(context, { ...message, to: recipientPhoneNumber || to }));
    }),

    serve('GET /bulk-sms/messages', (context) => ({
      messages: smsInSight(context, { templateKey: { in: [null] } }).map(
        ({ messageId, recipientPhoneNumber, status, createdAt, segmentCount = 1, provider = {} }) => ({
          messageId,
          recipientPhoneNumber,
          status,
          createdAt,
          segmentCount,
          provider,
        }),
      ),
    })),

    serve('POST /bulk-sms/messages/:messageId/check-status', (context) => {
      // The message is fetched within the member's scope before anything is told of it, and the
      // status reported is derived by deliveryState from that stored record.
      const message = getInScope(context, smsMessages, context.params.messageId);
      return { message, deliveryReport: { status: deliveryState(message) } };
    }),

    smsHistoryRoutes,
  ],
});

const singleSms = v.object({ recipientPhoneNumber: v.string(), message: messageText, senderId: optionalText });

export const messagingArea = defineArea({
  modules: OUTREACH_MODULES,
  routes: [
    serve('POST /messaging/bulk-sms/send', { body: singleSms }, (context) => {
      // This caller's `message` is the text itself, which sendSms knows as `body`. No message
      // group is passed, so these messages belong to none of the private groups.
      const { recipientPhoneNumber, message, senderId } = context.body;
      return reply(201, sendSms(context, { to: recipientPhoneNumber, body: message, senderId }));
    }),
  ],
});
