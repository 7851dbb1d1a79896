import { holdsTyped } from '#contract/search-text.ts';
import { chatId, chatPhone, type InboxMessage } from '#contract/social-media/inbox.ts';
import type { WhatsAppConversation } from '#contract/social-media/whatsapp-requests.ts';

/** What this device alone knows of a conversation. */
export interface DeviceNotes {
  /** The `heardAt` up to which it was read here, so that a newer message shows as unread again. */
  readUpTo?: string | undefined;
  /** Marked as unread here: it stays so until it is opened, whatever the server holds. */
  isKeptUnread?: boolean;
  isPriority?: boolean;
  isFollowUp?: boolean;
  isLead?: boolean;
  labels?: string[];
}

export interface Conversation {
  id: string;
  first: InboxMessage;
  /** As the thread shows them, oldest first. */
  items: InboxMessage[];
  last: InboxMessage;
  /** When the other side last wrote. */
  heardAt: string;
  isRead: boolean;
  notes: DeviceNotes;
}

export interface InboxFilters {
  platform: string;
  connectionId: string;
  /** `all`, `dm`, or `comment`, which includes mentions. */
  type: string;
  /** `all`, `unread`, `priority` or `follow_up`. */
  status: string;
  search: string;
}

/** A chat has no first message of its own, so one stands for it. */
export function itemsOfChat({
  phone,
  name,
  unread,
  last,
  ts,
  connectionId = '',
  messages,
}: WhatsAppConversation): InboxMessage[] {
  const common = { connectionId, provider: 'whatsapp', type: 'dm', fromName: name, fromId: phone };
  return [
    { ...common, messageId: chatId(phone), body: last, timestamp: ts, isRead: !unread },
    ...(messages ?? []).map((message) => ({ ...common, ...message, parentId: chatId(phone) })),
  ];
}

/** The latest first. */
export function gatherConversations(
  messages: readonly InboxMessage[],
  notesById: Partial<Record<string, DeviceNotes>>,
): Conversation[] {
  const byParent = Map.groupBy(messages, ({ parentId }) => parentId || '');
  return (byParent.get('') ?? [])
    .map((first) => {
      const id = first.messageId;
      const replies = byParent.get(id) ?? [];
      const items = chatPhone(id) ? replies : [first, ...replies];
      const heardAt = items.findLast(({ isOwnReply }) => !isOwnReply)?.timestamp ?? first.timestamp;
      const notes = notesById[id] ?? {};
      return {
        id,
        first,
        items,
        last: items.at(-1) ?? first,
        heardAt,
        notes,
        isRead: !notes.isKeptUnread && (first.isRead || (notes.readUpTo ?? '') >= heardAt),
      };
    })
    .sort((one, other) => Date.parse(other.last.timestamp) - Date.parse(one.last.timestamp));
}

function hasStatus({ isRead, notes }: Conversation, status: string): boolean | undefined {
  if (status === 'unread') return !isRead;
  if (status === 'priority') return notes.isPriority;
  return status === 'follow_up' ? notes.isFollowUp : true;
}

export function matchesFilters(
  conversation: Conversation,
  { platform, connectionId, type, status, search }: InboxFilters,
): boolean {
  const { first, last } = conversation;
  const wanted = search.trim().toLowerCase();
  return Boolean(
    (platform === 'all' || first.provider === platform) &&
    (connectionId === 'all' || first.connectionId === connectionId) &&
    (type === 'all' || (first.type === 'dm') === (type === 'dm')) &&
    hasStatus(conversation, status) &&
    (!wanted || [first.fromName, first.body, last.body].some((text) => holdsTyped(text, wanted))),
  );
}
