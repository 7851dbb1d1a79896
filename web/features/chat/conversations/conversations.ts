/*
 * Holds the rules for the list of conversations on this device: looking them up, storing,
 * selecting, forgetting and renaming them. Writes to a conversation go through putConversation,
 * which keeps the read and delivery marks from falling back. Messages, stars, read marks, typing
 * and drafts live in separate stores keyed by conversation id, so forgetting or renaming has to
 * touch several of them, and does so in one batch. Direct chats get an id derived from their two
 * people, which can change once a person's user id becomes known.
 */
import { batch, computed } from '@preact/signals';
import { directMessageId } from '#contract/chat/chat-ids.ts';
import { textDraft } from '#core/drafts/text-draft.ts';
import { lang } from '#core/language.ts';
import {
  type ChatConversation,
  conversations,
  draftName,
  messages,
  prefs,
  read,
  selectedChannel,
  selfUserId,
  starred,
  threadOpen,
  typing,
  without,
} from '../chat-state.ts';
import { isSelfId, memberById, personOf } from '../people/people.ts';

export const channels = computed(() => conversations.value.filter(({ kind }) => kind === 'channel'));
/**
 * Groups count as direct chats here; code that needs chats between two people must still check for
 * the kind 'dm'.
 */
export const directChats = computed(() => conversations.value.filter(({ kind }) => kind !== 'channel'));

export function conversationById(id: string | undefined): ChatConversation | undefined {
  return conversations.value.find((conversation) => conversation.id === id);
}

/**
 * Falls back to 'peer' when members is missing or holds nobody but oneself, so callers get a
 * string in every case.
 */
export function peerOf({ members }: ChatConversation): string {
  return members?.find((id) => !isSelfId(id)) ?? 'peer';
}

export function conversationName(conversation: ChatConversation): string {
  if (conversation.kind === 'dm') return memberById(peerOf(conversation)).name;
  return conversation.name || lang('Group', 'Kikundi');
}

/**
 * A public conversation is open to everyone, listed as a member or not. Any other needs oneself
 * among its members.
 */
export function takesPart({ privacy, members }: ChatConversation): boolean {
  return privacy === 'public' || Boolean(members?.some(isSelfId));
}

/** A tick or a read mark never moves back, however late a reply is. */
export function putConversation(next: ChatConversation): void {
  const known = conversationById(next.id);
  // With readTo known as 12, a late reply saying 9 leaves it at 12. A missing mark counts as 0.
  const furthest = (mark: 'readTo' | 'deliveredTo' | 'seenTo') => Math.max(next[mark] ?? 0, known?.[mark] ?? 0);
  const merged = {
    ...next,
    members: next.members ?? [],
    readTo: furthest('readTo'),
    deliveredTo: furthest('deliveredTo'),
    seenTo: furthest('seenTo'),
  };
  // A known conversation is replaced in its place, so the list keeps its order, and a new one goes
  // to the end.
  conversations.value = known
    ? conversations.value.map((conversation) => (conversation === known ? merged : conversation))
    : [...conversations.value, merged];
}

export function advance(id: string, mark: 'readTo' | 'deliveredTo' | 'seenTo', position: number): void {
  const conversation = conversationById(id);
  // An equal or lower position writes nothing, so repeated marks cause no redraw.
  if (conversation && position > (conversation[mark] ?? 0)) putConversation({ ...conversation, [mark]: position });
}

export function selectChannel(id: string | undefined): void {
  batch(() => {
    // An open thread belongs to the conversation being left. Selecting the same one again keeps it
    // open.
    if (id !== selectedChannel.value) threadOpen.value = undefined;
    selectedChannel.value = id;
    // Clearing the selection leaves lastOpened as it was.
    if (id) prefs.value = { ...prefs.value, lastOpened: id };
  });
}

export const firstConversationId = () => (channels.value[0] ?? directChats.value[0])?.id;

export function toggleStar(id: string): void {
  starred.value = starred.value.includes(id) ? starred.value.filter((other) => other !== id) : [...starred.value, id];
}

export function forgetConversation(id: string): void {
  if (!conversationById(id)) return;
  batch(() => {
    // Must come before the selection below, or firstConversationId could pick the conversation
    // being removed.
    conversations.value = conversations.value.filter((conversation) => conversation.id !== id);
    messages.value = messages.value.filter(({ channel }) => channel !== id);
    starred.value = starred.value.filter((other) => other !== id);
    read.value = without(read.value, id);
    if (selectedChannel.value === id) selectChannel(firstConversationId());
  });
}

function moved<Value>(map: Record<string, Value>, from: string, to: string): Record<string, Value> {
  // A value already under the new id wins: { a: 3, b: 5 } moved from a to b gives { b: 5 }. With
  // neither present the same map is returned.
  const value = map[to] ?? map[from];
  return value === undefined ? map : { ...without(map, from), [to]: value };
}

/** Everything attached to a conversation follows it. One that already has the new id takes it in. */
export function migrateConversationId(id: string, nextId: string): void {
  const conversation = conversationById(id);
  if (!conversation || id === nextId) return;
  const { text: draft } = textDraft(draftName(id));
  const { text: nextDraft } = textDraft(draftName(nextId));
  batch(() => {
    // Text already typed under the new id is kept, and the old draft is used only when there is
    // none.
    nextDraft.value ||= draft.value;
    draft.value = '';
    conversations.value = conversations.value.filter((other) => other !== conversation);
    // The old record is out of the list by now. If the new id is already listed, that record stays
    // as it is and only the attached data joins it.
    if (!conversationById(nextId)) putConversation({ ...conversation, id: nextId });
    messages.value = messages.value.map((message) =>
      message.channel === id ? { ...message, channel: nextId } : message,
    );
    read.value = moved(read.value, id, nextId);
    typing.value = moved(typing.value, id, nextId);
    // Set directly and not through selectChannel, which would close the open thread because the id
    // differs.
    if (selectedChannel.value === id) selectedChannel.value = nextId;
  });
}

const dmChannelIdFor = (otherId: string) => directMessageId(selfUserId(), personOf(otherId));

/** A direct chat begun under an employee's id moves once that employee's user id is known. */
export function settleDirectMessageIds(): void {
  // The filter gives a separate array, so the loop is not disturbed when a migration replaces the
  // list. Chats whose id is already right return early.
  for (const chat of directChats.value.filter(({ kind }) => kind === 'dm')) {
    migrateConversationId(chat.id, dmChannelIdFor(peerOf(chat)));
  }
}

/** The id of the direct chat with a teammate, which is made when missing. There is none with oneself. */
export function ensureDirectMessage(otherId: string): string | undefined {
  if (!personOf(otherId) || isSelfId(otherId)) return undefined;
  // The id is known before any record exists, so the lookup below finds an earlier chat with the
  // same person instead of making a second one. A new record is stored on this device only, with
  // no request.
  const id = dmChannelIdFor(otherId);
  if (!conversationById(id)) {
    putConversation({ id, kind: 'dm', name: '', topic: '', privacy: 'private', members: [selfUserId(), otherId] });
  }
  return id;
}

export function openDirectMessage(otherId: string): void {
  const id = ensureDirectMessage(otherId);
  if (id) selectChannel(id);
}
