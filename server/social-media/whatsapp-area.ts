/*
 * Serves the WhatsApp chat: sending, listing connected numbers and conversations, marking a chat
 * as read, and a public sandbox page for writing as a customer. An outgoing body is validated by
 * its `type`; `send` then either hands plain text to the general sender or resolves a connected
 * line and passes the message to the functions that also keep the chat history. The two sandbox
 * routes work as a pair: the page posts a customer message, which is stored for the tenant that
 * owns the line, and the redirect back carries the flag that the page shows as delivered.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { OUTREACH_MODULES } from '#contract/company/module-keys.ts';
import { optionalText, requiredLongText, requiredText, shortText } from '#contract/field-shapes.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { sendWhatsApp } from '#server/messaging/text-messages.ts';
import { returnFromSandbox, sandboxLink, sandboxPage } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { findTemplate } from './company-templates.ts';
import { connectedLines, findLine, lineLabel, sandboxLine } from './connections.ts';
import { templateProblem, type TemplateValues } from './sandbox-templates.ts';
import { conversations, markChat, react, receiveMessage, sendReply, sendTemplateMessage } from './whatsapp-messages.ts';

const link = v.optional(v.object({ link: v.string() }));
const component = v.object({
  type: v.string(),
  parameters: v.array(v.object({ text: optionalText, image: link, video: link, document: link })),
});
/**
 * Shared by the three kinds of message. Both sender ids may be absent, and for text that absence
 * chooses the path in `send`.
 */
const addressed = { to: v.string(), connectionId: optionalText, phoneNumberId: optionalText };

const sendInput = v.variant('type', [
  v.object({
    ...addressed,
    type: v.literal('text'),
    text: requiredText(inBoth(['The message is empty.', 'Ujumbe hauna kitu.'])),
    messageGroup: optionalText,
  }),
  v.object({
    ...addressed,
    type: v.literal('reaction'),
    contextMessageId: v.string(),
    emoji: v.pipe(v.string(), v.maxLength(16)),
  }),
  v.object({
    ...addressed,
    type: v.literal('template'),
    templateName: v.string(),
    templateComponents: v.array(component),
  }),
]);

/**
 * The phone is checked here because `receiveMessage` normalizes and stores it without a check of
 * its own.
 */
const customerMessage = v.object({
  phone: v.pipe(
    v.string(),
    v.check<string, string>(isReachablePhone, inBoth(['The phone number is not valid.', 'Namba ya simu si sahihi.'])),
  ),
  name: shortText,
  text: requiredLongText,
});

/**
 * Takes the first header parameter and the body texts in order; components of other types are
 * ignored. A body parameter without text becomes an empty string instead of being dropped, so
 * later values keep their position: 'Asha', nothing, '5' gives ['Asha', '', '5'].
 */
function valuesOf(components: v.InferOutput<typeof component>[]): TemplateValues {
  const parameters = (type: string) => components.find((part) => part.type === type)?.parameters ?? [];
  const [header] = parameters('header');
  const media = header?.image ?? header?.video ?? header?.document;
  return { header: header?.text, body: parameters('body').map(({ text = '' }) => text), mediaUrl: media?.link };
}

/**
 * Text with no sender id leaves before a line is looked up and is not added to the chat history
 * here. Everything else needs a line, including a reaction, though `react` does not use it.
 */
function send(context: TenantContext, message: v.InferOutput<typeof sendInput>): unknown {
  const { to, connectionId, phoneNumberId } = message;
  // Documents and messages to one person name no sender, and go out whether or not a number is connected.
  if (message.type === 'text' && !connectionId && !phoneNumberId)
    return sendWhatsApp(context, { to, body: message.text, messageGroup: message.messageGroup });

  const line = findLine(context, { connectionId, phoneNumberId }) ?? refuseAsMissing('connection');
  if (message.type === 'text') return sendReply(context, line, to, { body: message.text });
  if (message.type === 'reaction') return react(context, message.contextMessageId, message.emoji);

  // The values are checked against the template before anything is sent, so a refused template
  // leaves neither a message nor a history record.
  const template = findTemplate(context, message.templateName) ?? refuseAsMissing('template');
  const values = valuesOf(message.templateComponents);
  const problem = templateProblem(template, values);
  if (problem) refuse(400, 'template_refused', problem);
  return sendTemplateMessage(context, line, { to, template, values });
}

export const whatsAppArea = defineArea({
  modules: ['messaging', 'crm', 'social_media'],
  routes: [
    serve('POST /social-media/whatsapp/send', { body: sendInput, modules: OUTREACH_MODULES }, (context) => {
      // The result is dropped: a refusal interrupts the request, and otherwise the caller learns
      // no message id.
      send(context, context.body);
      return { success: true };
    }),

    serve('GET /social-media/whatsapp/lead-senders', (context) => ({
      numbers: connectedLines(context).map(({ connectionId, phoneNumberId }) => ({
        phoneNumberId,
        label: lineLabel(phoneNumberId),
        sandboxUrl: sandboxLink(`/api/social-media/whatsapp/sandbox/${connectionId}`),
      })),
    })),

    serve('GET /social-media/whatsapp/messages', (context) => ({
      conversations: conversations(context, context.query),
    })),

    serve('POST /social-media/whatsapp/messages/read', { body: v.object({ phone: v.string() }) }, (context) => {
      // This route can set a chat to read but not back to unread, although `markChat` handles
      // both.
      markChat(context, context.body.phone, true);
      return { success: true };
    }),

    servePublic('GET /social-media/whatsapp/sandbox/:connectionId', (context) => {
      // The route is public, so the line is found by the connection id in the path instead of
      // through a signed-in tenant.
      const { phoneNumberId = '' } = sandboxLine(context, context.params.connectionId);
      return sandboxPage({
        title: inBoth(['Write as a customer', 'Andika kama mteja']),
        facts: [
          [inBoth(['To', 'Kwa']), lineLabel(phoneNumberId)],
          [
            inBoth(['Last message', 'Ujumbe wa mwisho']),
            context.query.sent ? inBoth(['Delivered', 'Umefika']) : inBoth(['None yet', 'Bado hakuna']),
          ],
        ],
        inputs: [
          ['phone', inBoth(['Your phone number', 'Namba yako ya simu'])],
          ['name', inBoth(['Your name', 'Jina lako'])],
          ['text', inBoth(['Message (STOP opts out)', 'Ujumbe (andika STOP kujiondoa)'])],
        ],
        buttons: [['send', inBoth(['Send', 'Tuma'])]],
      });
    }),

    servePublic('POST /social-media/whatsapp/sandbox/:connectionId', { body: customerMessage }, (context) => {
      // The tenant comes from the line that was found, not from the posted body. Without
      // `forTenant` the message would not be stored under the line's owner.
      const { tenantId, phoneNumberId = '' } = sandboxLine(context, context.params.connectionId);
      receiveMessage(forTenant(context, tenantId), phoneNumberId, context.body);
      // The page above reads `sent` from its query to switch from "None yet" to "Delivered".
      return returnFromSandbox(context.request.url, { sent: '1' });
    }),
  ],
});
