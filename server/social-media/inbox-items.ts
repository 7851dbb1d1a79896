import { now } from '#contract/clock.ts';
import type { InboxMessage } from '#contract/social-media/inbox.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { newId } from '#server/platform/store/ids.ts';
import type { Account } from './connections.ts';

/** Everything but WhatsApp, whose chats are shared with Messaging. */
export const inboxItems = defineCollection<InboxMessage, 'messageId'>({
  name: 'social-inbox-items',
  module: 'social_media',
  noun: 'message',
  idField: 'messageId',
});

type NewItem = Pick<InboxMessage, 'type' | 'fromName' | 'body'> & Partial<InboxMessage>;

export function addItem(context: TenantContext, { connectionId, provider }: Account, item: NewItem): InboxMessage {
  // X tells a conversation from one of its messages by the id.
  const xPrefix = item.parentId ? 'x-dm' : 'x-dm-conv';
  const messageId = newId(provider === 'x' && item.type === 'dm' ? xPrefix : item.type);
  const fromId = item.isOwnReply ? connectionId : item.fromName.toLowerCase();
  return inboxItems.insert(context, {
    ...item,
    messageId,
    connectionId,
    provider,
    fromId,
    timestamp: now().toISOString(),
  });
}

/** A person's further direct messages join their conversation, and make it unread again. */
export function receiveItem(context: TenantContext, account: Account, item: NewItem): InboxMessage {
  const { connectionId } = account;
  const earlier =
    item.type === 'dm'
      ? inboxItems.findBy(context, { connectionId, type: 'dm', fromId: item.fromName.toLowerCase() })
      : undefined;
  if (earlier) inboxItems.update(context, earlier.messageId, { isRead: false });
  return addItem(context, account, { isRead: false, ...item, parentId: earlier?.messageId });
}
