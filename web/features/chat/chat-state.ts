import { type Signal, signal } from '@preact/signals';
import { DEFAULT_CHANNEL } from '#contract/chat/chat-ids.ts';
import type {
  Conversation,
  PresenceRow,
  PresenceStatus,
  Progress,
  SharedMessage,
} from '#contract/chat/chat-records.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { eraseCopy, ownsCompanyCopies } from '#core/storage/company-copies.ts';
import { readStoredJson, writeStoredJson } from '#core/storage/storage.ts';
import { randomUuid } from '#core/uuid.ts';

const KEPT_OF_A_CONVERSATION = 200;

export interface ChatMember {
  id: string;
  name: string;
  role: string;
  email: string;
  presence: PresenceStatus;
  /** A stub stands in for a task's assignee whom the directory does not know yet. */
  source?: 'hr' | 'auth' | 'stub';
}

/** It has no progress until the server knows it. */
export type ChatConversation = Conversation & Partial<Progress>;

export interface ChatMessage extends Omit<SharedMessage, 'position'> {
  /** Absent on a message that only this device holds. */
  position?: number;
  sending?: 'pending' | 'failed' | undefined;
  /** Why it was not sent. */
  refusal?: string | undefined;
}

export interface Tag {
  id: string;
  name: string;
  color: string;
  count: number;
}

export const conversations = signal<ChatConversation[]>([DEFAULT_CHANNEL]);
export const members = signal<ChatMember[]>([]);
export const messages = signal<ChatMessage[]>([]);
/** The user id of each employee who can sign in. */
export const signIns = signal<Record<string, string>>({});
/** Until the server has told, nobody is said to lack a sign-in. */
export const areSignInsKnown = signal(false);
/** Who reacted, by message and emoji. */
export const reacts = signal<Record<string, Record<string, string[]>>>({});
export const tags = signal<Tag[]>([]);
export const starred = signal<string[]>([]);
/** When each conversation was last on screen. */
export const read = signal<Record<string, number>>({});
export const presence = signal<Record<string, PresenceRow>>({});
export const prefs = signal<{ lastOpened?: string | undefined }>({});

export const selectedChannel = signal<string>();
/** The message whose thread is open. */
export const threadOpen = signal<string>();
/** When each member last typed, by conversation. */
export const typing = signal<Record<string, Record<string, number>>>({});
/** What was typed waits in each conversation and thread. */
export const draftName = (placeId: string) => `chat:${placeId}`;
/** Whether the server has a chat. It is taken to have one until it says otherwise. */
export const hasBackend = signal(true);

export const selfUserId = () => actor.value?.userId ?? 'me';

export const uid = (prefix: string) => `${prefix}-${randomUuid()}`;

export function without<Value>(map: Record<string, Value>, key: string): Record<string, Value> {
  return Object.fromEntries(Object.entries(map).filter(([other]) => other !== key));
}

/** Older messages can be fetched again. One that is still on its way when the page closes counts as not sent. */
function worthKeeping(all: ChatMessage[]): ChatMessage[] {
  const newest = new Map<string, number>();
  for (const { channel, position = 0 } of all) newest.set(channel, Math.max(position, newest.get(channel) ?? 0));
  return all
    .filter(({ channel, position }) => !position || position > (newest.get(channel) ?? 0) - KEPT_OF_A_CONVERSATION)
    .map((message) => (message.sending ? { ...message, sending: 'failed' } : message));
}

// Colleagues share devices, so the key names the member as well as the company.
const keyOf = (name: string) => `vexla-chat-${name}:${tenantId() || 'local'}:${selfUserId()}`;

function keep<Value extends object>(name: string, collection: Signal<Value>, forStorage = (value: Value) => value) {
  const key = keyOf(name);
  const stored = readStoredJson<Value>(key);
  const isUsable = stored instanceof Object && Array.isArray(stored) === Array.isArray(collection.peek());
  if (isUsable) collection.value = stored;
  collection.subscribe((value) => {
    if (keyOf(name) !== key) return;
    writeStoredJson(key, forStorage(value));
    // The member has signed out in another tab.
    if (!ownsCompanyCopies(actor.peek())) eraseCopy(key);
  });
}

/** Reads the member's chat from this device, and from then on writes each change back at once. */
export function keepChatOnDevice(): void {
  keep('conversations', conversations);
  keep('members', members);
  keep('messages', messages, worthKeeping);
  keep('sign-ins', signIns);
  keep('reacts', reacts);
  keep('tags', tags);
  keep('starred', starred);
  keep('read', read);
  keep('presence', presence);
  keep('prefs', prefs);
}
