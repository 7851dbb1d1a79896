/*
 * Connects the chat's HTTP routes to the functions that keep conversations, messages, receipts and
 * presence. Handlers pass on the context with its path parameters and the body that the schema has
 * checked, then wrap the result for the client. The rules about who may do what are not in the
 * handlers, so a new route has to go through those same functions to keep them.
 */
import * as v from 'valibot';
import {
  conversationDetails,
  conversationInput,
  memberIds,
  messageInput,
  presenceStatus,
} from '#contract/chat/chat-records.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { announceInChat, presenceSnapshot, reportPresence, signIns } from './chat-people.ts';
import {
  addMembers,
  addressedConversation,
  changeDetails,
  createConversation,
  hideConversation,
  ownConversations,
  removeMember,
} from './conversations.ts';
import { listMessages, noteReceipt, postMessage } from './messages.ts';

/**
 * Any other word fails the check of the body, so noteReceipt gets one of these two.
 */
const receiptInput = v.object({ receipt: v.picklist(['delivered', 'seen']) });

export const chatArea = defineArea({
  modules: ['teamwork'],
  routes: [
    serve('GET /chat/overview', (context) => ({
      conversations: ownConversations(context),
      signIns: signIns(context),
      presence: presenceSnapshot(context),
    })),

    serve('POST /chat/conversations', { body: conversationInput }, (context) =>
      createConversation(context, context.body),
    ),

    serve('PUT /chat/conversations/:channelId', { body: conversationDetails }, (context) =>
      changeDetails(context, context.params.channelId, context.body),
    ),

    serve('DELETE /chat/conversations/:channelId', (context) => {
      hideConversation(context, context.params.channelId);
      return { ok: true };
    }),

    serve('POST /chat/conversations/:channelId/members', { body: v.object({ userIds: memberIds }) }, (context) =>
      addMembers(context, context.params.channelId, context.body.userIds),
    ),

    serve('DELETE /chat/conversations/:channelId/members/:userId', (context) =>
      removeMember(context, context.params.channelId, context.params.userId),
    ),

    serve('GET /chat/conversations/:channelId/messages', (context) => {
      // A bound that is absent, not a number or zero becomes undefined, which means no bound:
      // after=1700 with before=x gives 1700 and undefined. Without the fallback, NaN would reach
      // listMessages.
      const [after, before] = [context.query.after, context.query.before].map((text) => Number(text) || undefined);
      return { messages: listMessages(context, context.params.channelId, after, before) };
    }),

    serve('POST /chat/messages', { body: messageInput }, (context) => ({
      message: postMessage(context, context.body),
    })),

    serve('POST /chat/messages/:messageId/receipt', { body: receiptInput }, (context) => {
      noteReceipt(context, context.params.messageId, context.body.receipt);
      return { ok: true };
    }),

    serve('POST /chat/typing', { body: v.object({ channelId: v.string() }) }, (context) => {
      // Looked up first, so that the event carries the id of the conversation found and not the
      // text that the client sent.
      const { id } = addressedConversation(context, context.body.channelId);
      // Typing is announced and not stored by this handler, so a page that is not listening at
      // that moment does not learn of it here.
      announceInChat(context, { type: 'typing', channelId: id, userId: context.userId });
      return { ok: true };
    }),

    serve('PUT /chat/presence', { body: v.object({ status: presenceStatus }) }, (context) => {
      // Reported before the snapshot is taken, so the answer already holds the caller's own new
      // status.
      reportPresence(context, context.body.status);
      return { presence: presenceSnapshot(context) };
    }),
  ],
});
