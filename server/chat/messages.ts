/*
 * Stores chat messages and numbers them within their conversation. Posting, listing and receipts
 * find the conversation through `conversations.ts`, which settles whether the caller may take
 * part. The position given on posting is what paging, deletion and receipts compare, so the
 * conversation's raised `lastPosition` has to be saved along with each new message.
 */
import type { NewMessage, Receipt, SharedMessage } from '#contract/chat/chat-records.ts';
import { now } from '#contract/clock.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { announceInChat } from './chat-people.ts';
import { addressedConversation, asShared, ownConversation, saveConversation, withOwnMarks } from './conversations.ts';

const PAGE_SIZE = 200;

const messages = defineCollection<SharedMessage, 'id'>({
  name: 'chat-messages',
  module: 'teamwork',
  noun: 'message',
  idField: 'id',
  indexes: ['channel'],
  inBackups: false,
});

/**
 * Names the fields that leave the server, so anything else on the stored record stays behind.
 */
function asSent({ id, channel, userId, ts, position, text, attachments, xrefs, threadOf }: SharedMessage) {
  return { id, channel, userId, ts, position, text, attachments, xrefs, threadOf };
}

export function listMessages(context: MemberContext, channelId: string, after = 0, before?: number): SharedMessage[] {
  const { id, firstPosition } = asShared(context, ownConversation(context, channelId));
  // `above` is exclusive: a `firstPosition` of 5 gives 4, and message 5 is included. An `after`
  // lower than that cannot bring deleted messages back.
  const position = { above: Math.max(after, firstPosition - 1), below: before };
  // Takes the newest messages that fit in a page, then turns them round to read oldest first.
  return messages.latest(context, PAGE_SIZE, { channel: id, position }).toReversed().map(asSent);
}

export function postMessage(context: MemberContext, { channelId, ...written }: NewMessage): SharedMessage {
  const conversation = addressedConversation(context, channelId);
  const earlier = messages.find(context, written.id);
  // A resend by the same sender gets the stored message back, without a new position or a second
  // event.
  if (earlier?.userId === context.userId) return asSent(earlier);

  if (!written.text.trim() && written.attachments.length === 0)
    refuse(400, 'empty_message', ['The message is empty.', 'Ujumbe hauna kitu.']);
  // A thread's first message that is missing and one in another conversation get the same refusal,
  // so a reply cannot probe for private messages.
  if (written.threadOf && messages.find(context, written.threadOf)?.channel !== conversation.id) {
    refuseAsMissing('message');
  }
  // The refusals above come first, so a rejected message uses up no position.
  const position = conversation.lastPosition + 1;
  saveConversation(context, { ...conversation, lastPosition: position });
  announceInChat(context, { type: 'message.created', channelId: conversation.id });
  const stamps = { channel: conversation.id, userId: context.userId, ts: now().getTime(), position };
  // The stamps are spread last, so a request cannot choose its own author, time or position.
  return asSent(messages.insert(context, { ...written, ...stamps }));
}

export function noteReceipt(context: MemberContext, messageId: string, receipt: Receipt): void {
  const { channel: channelId, position } = messages.get(context, messageId);
  const conversation = ownConversation(context, channelId);
  // Marks only move forward. With `seen` at 5, a receipt for message 3, or a second one for 5,
  // saves and announces nothing.
  if (position <= (conversation.marks[context.userId]?.[receipt] ?? 0)) return;
  saveConversation(context, withOwnMarks(context, conversation, { [receipt]: position }));
  announceInChat(context, { type: `message.${receipt}`, channelId, messageId, position, userId: context.userId });
}
