/*
 * Holds the rules for messages on this device: their order, what is unread, sending, and
 * reactions. The messages signal is the single source, from which the lists by conversation and
 * the reply counts are computed. A new message is first added locally, then handed to deliver,
 * which marks it pending and later either failed or confirmed with the server's copy. Arrays and
 * objects in the signals are replaced, not changed in place, since that is what makes readers
 * update.
 */
import { batch, computed } from '@preact/signals';
import type { Receipt } from '#contract/chat/chat-records.ts';
import { failureText } from '#core/requests/request.ts';
import { chatData } from '../backend/chat-data.ts';
import {
  type ChatConversation,
  type ChatMessage,
  hasBackend,
  messages,
  reacts,
  read,
  selfUserId,
  uid,
  without,
} from '../chat-state.ts';
import { advance, conversationById, migrateConversationId } from '../conversations/conversations.ts';
import { isSelfId } from '../people/people.ts';

/**
 * Sorted once for the whole chat and then grouped, which keeps the order within each conversation.
 * Position settles equal times.
 */
const byConversation = computed(() =>
  Map.groupBy(
    messages.value.toSorted((first, second) => first.ts - second.ts || (first.position ?? 0) - (second.position ?? 0)),
    ({ channel }) => channel,
  ),
);

/**
 * Messages outside threads gather under the key undefined, which no lookup by message id meets.
 */
export const replyCounts = computed(() => {
  const replies = Map.groupBy(messages.value, ({ threadOf }) => threadOf);
  return new Map([...replies].map(([parentId, { length }]) => [parentId, length]));
});

/** Oldest first, thread replies among them. */
export function messagesOf(channelId: string): ChatMessage[] {
  return byConversation.value.get(channelId) ?? [];
}

/** The server's messages go by position, since this device's clock may be wrong. */
export function isUnread({ userId, position, ts }: ChatMessage, { id, readTo = 0 }: ChatConversation): boolean {
  // With readTo at 14, position 15 is unread and 14 is not. A message without a position is
  // measured against the local time of reading instead, and one's own are never unread.
  return (position ? position > readTo : ts > (read.value[id] ?? 0)) && !isSelfId(userId);
}

export function unreadFor(conversation: ChatConversation): number {
  return messagesOf(conversation.id).filter((message) => isUnread(message, conversation)).length;
}

export function sendReceipt(messageId: string, receipt: Receipt): void {
  void chatData.call('POST /chat/messages/:messageId/receipt', {
    params: { messageId },
    body: { receipt },
    keepalive: true,
  });
}

export function markRead(channelId: string): void {
  const conversation = conversationById(channelId);
  if (!conversation || messagesOf(channelId).length === 0) return;
  // Own messages are passed over: with readTo 13 and the last positions 14 from a teammate and 15
  // from oneself, the receipt goes out for 14. When nothing with a position is unread, no receipt
  // is sent.
  const newest = messagesOf(channelId).findLast((message) => message.position && isUnread(message, conversation));
  read.value = { ...read.value, [channelId]: Date.now() };
  if (!newest?.position) return;
  advance(channelId, 'readTo', newest.position);
  sendReceipt(newest.id, 'seen');
}

type Written = Pick<ChatMessage, 'channel' | 'text'> & Partial<ChatMessage>;

/** Puts a message into a conversation on this device alone. */
export function addMessage(written: Written): ChatMessage {
  // The written fields come last, so they override the defaults, and a field given as undefined
  // does so too.
  const message = { id: uid('m'), userId: selfUserId(), ts: Date.now(), attachments: [], xrefs: [], ...written };
  messages.value = [...messages.value, message];
  return message;
}

/** The stream may have brought the server's copy meanwhile, and that stays. */
function changeUnconfirmed(id: string, changes: Partial<ChatMessage>): void {
  messages.value = messages.value.map((held) => (held.id === id && !held.position ? { ...held, ...changes } : held));
}

/** Sends a message, or sends it again. Answers why it did not go. */
export async function deliver(message: ChatMessage): Promise<string | undefined> {
  const { id, channel: channelId, text, attachments, xrefs, threadOf } = message;
  changeUnconfirmed(id, { sending: hasBackend.value ? 'pending' : undefined, refusal: undefined });
  // Without a backend the message simply stays on this device, with no sending state.
  if (!hasBackend.value) return undefined;
  const result = await chatData.call('POST /chat/messages', {
    body: { id, channelId, text, attachments, xrefs, threadOf },
  });
  if (!result.ok) {
    const refusal = failureText(result);
    changeUnconfirmed(id, { sending: 'failed', refusal });
    return refusal;
  }
  // The server may answer with another channel id than the one sent to, so the conversation moves
  // to it along with the message. The batch lets whatever watches these signals update once, after
  // both steps.
  batch(() => {
    migrateConversationId(channelId, result.data.message.channel);
    changeUnconfirmed(id, { ...result.data.message, sending: undefined });
  });
  return undefined;
}

/**
 * Removes the message from this device alone; no request is made.
 */
export function discardMessage(id: string): void {
  messages.value = messages.value.filter((message) => message.id !== id);
}

/** Reactions stay on this device. */
export function toggleReact(messageId: string, emoji: string): void {
  const given = reacts.value[messageId] ?? {};
  const before = given[emoji] ?? [];
  // Any id of one's own counts as having reacted, and taking the reaction back removes them all.
  const users = before.some(isSelfId) ? before.filter((id) => !isSelfId(id)) : [...before, selfUserId()];
  // Empty entries are dropped at both levels: when the last user takes back a message's only
  // emoji, first the emoji goes and then the message's entry, so no reaction with a count of 0 is
  // drawn.
  const after = users.length > 0 ? { ...given, [emoji]: users } : without(given, emoji);
  reacts.value =
    Object.keys(after).length > 0 ? { ...reacts.value, [messageId]: after } : without(reacts.value, messageId);
}
