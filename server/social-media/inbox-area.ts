/*
 * Serves one inbox for comments, mentions and direct messages, together with replies and read
 * marks for WhatsApp chats. The chats live in another store: mark and answer ask chatPhone whether
 * the messageId stands for a phone and, if so, hand over to whatsapp-messages. Most other actions
 * load a stored item through itemInScope, which also checks its account, and then write through
 * change or remove. Assignments are a separate collection, keyed by conversation.
 */
import * as v from 'valibot';
import { optionalLongText, optionalText, requiredLongText } from '#contract/field-shapes.ts';
import { connectionName, isConnected } from '#contract/social-media/connection.ts';
import { chatPhone, type InboxMessage } from '#contract/social-media/inbox.ts';
import { defineArea } from '#server/platform/area.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { channelInScope, channelsInScope, findLine } from './connections.ts';
import { addItem, inboxItems } from './inbox-items.ts';
import { markChat, sendReply } from './whatsapp-messages.ts';

const named = v.object({ clientId: optionalText, messageId: v.string() });
const namedWith = <Entries extends v.ObjectEntries>(entries: Entries) => v.object({ ...named.entries, ...entries });
/**
 * Text and media are both optional because either is enough; answer refuses a reply that has
 * neither.
 */
const replyBody = namedWith({
  connectionId: v.string(),
  text: optionalLongText,
  mediaUrl: optionalText,
  quotedMessageId: optionalText,
});
const assignmentBody = v.object({ conversationKey: requiredLongText, assignedToUserId: v.string() });

type Named = v.InferOutput<typeof named>;

/**
 * With the conversation key as the id, a conversation has one assignee at a time.
 */
const assignments = defineCollection<v.InferOutput<typeof assignmentBody>, 'conversationKey'>({
  name: 'social-inbox-assignments',
  module: 'social_media',
  noun: 'assignment',
  idField: 'conversationKey',
});

/**
 * The item has to be loaded first, because it tells which account it belongs to. channelInScope is
 * then called for its refusal, so items of a disabled account stay stored but cannot be changed
 * from here.
 */
function itemInScope(context: TenantContext, { messageId, clientId }: Named): InboxMessage {
  const item = inboxItems.get(context, messageId);
  channelInScope(context, item.connectionId, { clientId });
  return item;
}

/**
 * Makes no scope check of its own, so callers pass an item that itemInScope or an equal check has
 * let through.
 */
function change(context: TenantContext, { messageId }: InboxMessage, changes: Partial<InboxMessage>) {
  inboxItems.update(context, messageId, changes);
  return { success: true };
}

/**
 * The phone is tested first because WhatsApp chats are not among the inbox items, where
 * itemInScope would look for them.
 */
function mark(context: TenantContext, item: Named, isRead: boolean) {
  const phone = chatPhone(item.messageId);
  if (!phone) return change(context, itemInScope(context, item), { isRead });
  markChat(context, phone, isRead);
  return { success: true };
}

/**
 * Returns the id of the message that was created. The account, the content and the grant are
 * checked before either branch writes, so a reply refused by them leaves nothing behind.
 */
function answer(context: TenantContext, reply: v.InferOutput<typeof replyBody>): string {
  const { connectionId, text: body = '', mediaUrl, quotedMessageId } = reply;
  // The reply doubles as the scope, since it carries the optional clientId.
  const account = channelInScope(context, connectionId, reply);
  if (!body && !mediaUrl) refuse(400, 'reply_empty', ['The reply is empty.', 'Jibu halina kitu.']);
  if (!isConnected(account))
    refuse(409, 'token_expired', [
      'The account connection has expired. Reconnect it, then retry.',
      'Muda wa muunganisho wa akaunti umeisha. Iunganishe upya, kisha jaribu tena.',
    ]);

  const phone = chatPhone(reply.messageId);
  if (phone) {
    // findLine accepts connected WhatsApp accounts only, so a chat id sent with another network's
    // connectionId is refused here.
    const line = findLine(context, { connectionId }) ?? refuseAsMissing('connection');
    return sendReply(context, line, phone, { body, mediaUrl, quotedMessageId });
  }
  // Searching by both ids ties the message to the account that answers. A message that came in on
  // another account is refused as missing.
  const { messageId: parentId, type } =
    inboxItems.findBy(context, { messageId: reply.messageId, connectionId }) ?? refuseAsMissing('message');
  // isOwnReply makes addItem use the connectionId as the sender's id, and it is also what later
  // allows the text to be edited.
  const own = { fromName: connectionName(account), isOwnReply: true, isRead: true };
  // A direct message is answered with a direct message and everything else with a comment, so the
  // reply to a mention is stored as a comment.
  return addItem(context, account, { ...own, type: type === 'dm' ? 'dm' : 'comment', parentId, body, mediaUrl })
    .messageId;
}

/** Instagram only hides another person's comment, and X keeps a message that was received. */
function remove(context: TenantContext, item: InboxMessage) {
  const { messageId, provider, type, isOwnReply } = item;
  if (provider === 'instagram' && type === 'comment' && !isOwnReply)
    return { ...change(context, item, { isHidden: true }), hidden: true };
  // The list is built before anything is removed and holds the item with its direct replies, found
  // by their parentId.
  for (const gone of [item, ...inboxItems.list(context, { parentId: messageId })])
    inboxItems.remove(context, gone.messageId);
  // Tells the caller that the item is gone here but still stands on the network, as with a message
  // received on X.
  return { localOnly: provider === 'x' && !isOwnReply };
}

export const socialInboxArea = defineArea({
  modules: ['social_media'],
  routes: [
    serve('GET /social-media/inbox', (context) => {
      // Even without a filter the list is limited to accounts in use, so items of a disabled
      // account drop out of the inbox. The post list differs here: unnarrowed, it keeps them.
      const channelIds = channelsInScope(context, context.query).map(({ connectionId }) => connectionId);
      return { messages: inboxItems.list(context, { connectionId: { in: channelIds } }) };
    }),

    serve('POST /social-media/inbox/reply', { body: replyBody }, (context) => ({
      success: true,
      replyId: answer(context, context.body),
    })),

    serve('POST /social-media/inbox/mark-read', { body: named }, (context) => mark(context, context.body, true)),

    serve('POST /social-media/inbox/mark-unread', { body: named }, (context) => mark(context, context.body, false)),

    serve('POST /social-media/inbox/assign', { body: assignmentBody }, (context) => {
      const { conversationKey, assignedToUserId } = context.body;
      // The user is looked up among the company's members before anything is stored; the result
      // itself is not needed.
      members.get(context, assignedToUserId);
      // An assignment that exists is overwritten, so the latest one holds.
      if (assignments.find(context, conversationKey)) assignments.update(context, conversationKey, context.body);
      else assignments.insert(context, context.body);
      return { ok: true };
    }),

    serve('POST /social-media/inbox/edit', { body: namedWith({ text: requiredLongText }) }, (context) => {
      const item = itemInScope(context, context.body);
      if (!item.isOwnReply)
        refuse(403, 'not_own_comment', [
          'Only your own comment can be edited.',
          'Ni maoni yako mwenyewe pekee yanayoweza kuhaririwa.',
        ]);
      return change(context, item, { body: context.body.text });
    }),

    serve('POST /social-media/inbox/hide', { body: namedWith({ hidden: v.boolean() }) }, (context) =>
      change(context, itemInScope(context, context.body), { isHidden: context.body.hidden }),
    ),

    serve('POST /social-media/inbox/like', { body: namedWith({ liked: v.boolean() }) }, (context) =>
      change(context, itemInScope(context, context.body), { liked: context.body.liked }),
    ),

    serve('POST /social-media/inbox/repost', { body: named }, (context) => {
      const item = itemInScope(context, context.body);
      // Only the repost is guarded against being done twice. Undoing it twice leaves the same
      // record, so unrepost has no such check.
      if (item.reposted) refuse(409, 'already_retweeted', ['This has been reposted already.', 'Hii imeshasambazwa.']);
      return change(context, item, { reposted: true });
    }),

    serve('POST /social-media/inbox/unrepost', { body: named }, (context) =>
      change(context, itemInScope(context, context.body), { reposted: false }),
    ),

    serve('DELETE /social-media/inbox/delete', { body: named }, (context) =>
      remove(context, itemInScope(context, context.body)),
    ),
  ],
});
