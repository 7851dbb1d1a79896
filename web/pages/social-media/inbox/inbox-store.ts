/*
 * Holds the inbox of the active client and all that is derived from it: conversations, the unread
 * count, the filters and the opened conversation. Items come from the server, while labels, flags
 * and read state that belong to the member are kept as notes in browser storage, and
 * gatherConversations joins the two. Changes go through note or changeItem, which replace objects
 * instead of altering them, so that derived values are worked out again.
 */
import { computed, signal } from '@preact/signals';
import { chatPhone, type InboxMessage } from '#contract/social-media/inbox.ts';
import type { ClientScope } from '#contract/social-media/social-requests.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { memberJson } from '#core/storage/tenant-storage.ts';
import { perClient, scope, socialData } from '../social-data.ts';
import {
  type Conversation,
  type DeviceNotes,
  gatherConversations,
  type InboxFilters,
  itemsOfChat,
} from './conversations.ts';

export const NO_FILTERS: InboxFilters = {
  platform: 'all',
  connectionId: 'all',
  type: 'all',
  status: 'all',
  search: '',
};

const deviceNotes = memberJson<Record<string, DeviceNotes>>('vexla_sm_inbox_notes_');

/**
 * A one-time request to the next read, set by rebuildInbox and taken by readInbox.
 */
let wantsRebuild: true | undefined;

async function readInbox(query: ClientScope): Promise<Result<InboxMessage[]>> {
  // Taken and cleared before the first wait, so that a poll starting meanwhile does not force a
  // second slow rebuild. If this read fails, the wish is not renewed.
  const force = wantsRebuild;
  wantsRebuild = undefined;
  const [items, chats] = await Promise.all([
    socialData.rows('GET /social-media/inbox', 'messages?', { query: { ...query, force } }),
    socialData.rows('GET /social-media/whatsapp/messages', 'conversations?', { query }),
  ]);
  // Both reads must succeed. Showing one without the other would make conversations seem to
  // vanish.
  if (!items.ok) return items;
  // A picture comes without a text.
  return mapResult(chats, (all) =>
    [...items.data, ...all.flatMap(itemsOfChat)].map((item) => ({ ...item, body: item.body ?? '' })),
  );
}

export const inbox = perClient((query) =>
  follow(
    createResource(() => readInbox(query)),
    '/social-media/inbox',
  ),
);

/** Has the server ask the networks afresh. That is slow, so no timer does it. */
export function rebuildInbox(): void {
  // Must be set before the reload, which reads it as it starts.
  wantsRebuild = true;
  void inbox().reload();
}

export const conversations = computed(() => gatherConversations(inbox().data ?? [], deviceNotes.read() ?? {}));

export const unreadCount = computed(() => conversations.value.filter(({ isRead }) => !isRead).length);

export const filters = signal(NO_FILTERS);

/**
 * Keeps the id and not the object, so the opened conversation is always taken from the latest
 * data. If its id disappears, nothing is open.
 */
const openId = signal('');

export const openedConversation = computed(() => conversations.value.find(({ id }) => id === openId.value));

export function openConversation(conversation: Conversation | undefined): void {
  openId.value = conversation?.id ?? '';
}

export function note({ id }: Conversation, changes: DeviceNotes): void {
  const all = deviceNotes.read() ?? {};
  // Merges at the level of single notes: setting isPriority leaves the labels of that conversation
  // and the notes of others alone.
  deviceNotes.write({ ...all, [id]: { ...all[id], ...changes } });
}

/** Shows a change at once, which the server's copy of the inbox may take a while to tell. */
export function changeItem(messageId: string, changes: Partial<InboxMessage>): void {
  inbox().update((items) => items.map((item) => (item.messageId === messageId ? { ...item, ...changes } : item)));
}

export function markRead(conversation: Conversation): void {
  // Read state is a point in time: everything up to the last message heard counts as read, and an
  // earlier wish to keep it unread is lifted.
  note(conversation, { readUpTo: conversation.heardAt, isKeptUnread: false });
  const phone = chatPhone(conversation.id);
  if (phone) void socialData.call('POST /social-media/whatsapp/messages/read', { body: { phone }, keepalive: true });
  else
    void socialData.call('POST /social-media/inbox/mark-read', {
      body: { ...scope(), messageId: conversation.id },
      keepalive: true,
    });
}

export function markUnread(conversation: Conversation): void {
  // The explicit undefined is needed, since the merge in note would otherwise keep the old read
  // point.
  note(conversation, { readUpTo: undefined, isKeptUnread: true });
  changeItem(conversation.id, { isRead: false });
  void socialData.call('POST /social-media/inbox/mark-unread', {
    body: { ...scope(), messageId: conversation.id },
    keepalive: true,
  });
}
