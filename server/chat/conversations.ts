/*
 * Keeps the chat conversations and decides who may see and change them. A request's id is resolved
 * by `ownConversation` or `addressedConversation`, which refuse an outsider as if nothing were
 * there. The functions that change a conversation build a new copy and hand it to `publish`, which
 * announces it, saves it and answers with the caller's view. What a member has received, seen or
 * deleted is kept as message positions in `marks`, and `asShared` turns these into the figures for
 * one member.
 */
import {
  chatSlug,
  DEFAULT_CHANNEL,
  directMessageId,
  normalizeUserId,
  parseDmChannelId,
} from '#contract/chat/chat-ids.ts';
import type { Conversation, ConversationDetails, SharedConversation } from '#contract/chat/chat-records.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { announceInChat, userIdOf } from './chat-people.ts';

/**
 * The numbers are message positions, not counts or times. Positions start at 1, so a missing mark
 * reads as 0, before the first message.
 */
interface Marks {
  delivered?: number;
  seen?: number;
  /** The last position when the member deleted the conversation. */
  deletedAt?: number;
  /**
   * Stays set when a later message arrives. `asShared` then disregards it, because `lastPosition`
   * has moved past `deletedAt`.
   */
  hidden?: boolean;
}

export interface StoredConversation extends Conversation {
  /**
   * The position of the newest message, or 0 before the first. Posting takes the next number from
   * here.
   */
  lastPosition: number;
  /** By user id. */
  marks: Record<string, Marks>;
}

/**
 * New conversations share this one `marks` object, so marks must be copied and never changed in
 * place.
 */
const EMPTY = { lastPosition: 0, marks: {} };

// An administrator can read a backup, so private talk stays out of it.
const conversations = defineCollection<StoredConversation, 'id'>({
  name: 'chat-conversations',
  module: 'teamwork',
  noun: 'conversation',
  idField: 'id',
  inBackups: false,
});

/** The default channel is stored only once something happens in it. */
function findConversation(context: MemberContext, id: string): StoredConversation | undefined {
  return conversations.find(context, id) ?? (id === DEFAULT_CHANNEL.id ? { ...DEFAULT_CHANNEL, ...EMPTY } : undefined);
}

function allConversations(context: MemberContext): StoredConversation[] {
  // Once stored, the default channel is in the list too. Filtering it out keeps it from appearing
  // twice, and it comes first either way.
  const others = conversations.list(context).filter(({ id }) => id !== DEFAULT_CHANNEL.id);
  return [findConversation(context, DEFAULT_CHANNEL.id) ?? [], others].flat();
}

/**
 * Everyone takes part in a public conversation without being listed in `members`. There is no
 * exception for administrators in a private one.
 */
function takesPart({ userId }: MemberContext, { privacy, members }: Conversation): boolean {
  return privacy === 'public' || members.includes(userId);
}

/**
 * The default channel and a new direct chat may exist only in memory until now, so the first save
 * has to insert.
 */
export function saveConversation(context: MemberContext, conversation: StoredConversation): StoredConversation {
  return conversations.find(context, conversation.id)
    ? conversations.update(context, conversation.id, conversation)
    : conversations.insert(context, conversation);
}

/**
 * Returns a changed copy and saves nothing. Marks that are not passed keep their value, and other
 * members' marks are carried over.
 */
export function withOwnMarks(context: MemberContext, conversation: StoredConversation, marks: Marks) {
  const own = { ...conversation.marks[context.userId], ...marks };
  return { ...conversation, marks: { ...conversation.marks, [context.userId]: own } };
}

/** To an outsider a private conversation does not exist. */
export function ownConversation(context: MemberContext, id: string): StoredConversation {
  const conversation = findConversation(context, id);
  return conversation && takesPart(context, conversation) ? conversation : refuseAsMissing('conversation');
}

/** Like `ownConversation`, but a direct chat need not exist yet, and may be named by an employee's id. */
export function addressedConversation(context: MemberContext, channelId: string): StoredConversation {
  // An id that does not name a direct chat gives no pair and falls through to the ordinary lookup.
  const pair = parseDmChannelId(channelId)?.map((id) => userIdOf(context, id));
  if (!pair) return ownConversation(context, channelId);
  const other = pair.find((userId) => userId !== context.userId);
  // A pair without the caller is refused, and so is a chat with oneself, where no other person is
  // left.
  if (!other || !pair.includes(context.userId)) refuseAsMissing('conversation');
  // The id is built again from the resolved user ids, so that an employee's id and a user id lead
  // to the same conversation.
  const id = directMessageId(context.userId, other);
  const members = [context.userId, other];
  // A new direct chat is not stored here. Posting the first message saves it, so an attempt that
  // is refused leaves nothing behind.
  return (
    findConversation(context, id) ?? { id, kind: 'dm', name: '', topic: '', privacy: 'private', members, ...EMPTY }
  );
}

/**
 * Suppose `lastPosition` is 5, the caller has seen 3 and deleted at 4, and two others have seen 2
 * and 5. The caller then gets `firstPosition` 5, `readTo` 4 and `seenTo` 5, and the conversation
 * is not hidden, because 4 is no longer the last position.
 */
export function asShared({ userId }: MemberContext, conversation: StoredConversation): SharedConversation {
  const { id, kind, name, topic, privacy, members, lastPosition, marks } = conversation;
  const { seen = 0, deletedAt = 0, hidden = false } = marks[userId] ?? {};
  // The caller's own marks are left out, or reading one's own message would count as someone else
  // having seen it.
  const others = Object.entries(marks).flatMap(([reader, reached]) => (reader === userId ? [] : [reached]));
  return {
    id,
    kind,
    name,
    topic,
    privacy,
    members,
    lastPosition,
    firstPosition: deletedAt + 1,
    readTo: Math.max(seen, deletedAt),
    deliveredTo: Math.max(0, ...others.map((reached) => reached.delivered ?? 0)),
    seenTo: Math.max(0, ...others.map((reached) => reached.seen ?? 0)),
    hidden: hidden && deletedAt === lastPosition,
  };
}

/**
 * Hidden conversations stay in the list with `hidden` set, leaving it to the receiver to leave
 * them out.
 */
export function ownConversations(context: MemberContext): SharedConversation[] {
  return allConversations(context)
    .filter((conversation) => takesPart(context, conversation))
    .map((conversation) => asShared(context, conversation));
}

function publish(context: MemberContext, conversation: StoredConversation) {
  // The event holds only its type, with neither the id nor the name of the conversation.
  announceInChat(context, { type: 'conversation.changed' });
  return { conversation: asShared(context, saveConversation(context, conversation)) };
}

function withMembers(context: MemberContext, conversation: StoredConversation, ids: string[]): StoredConversation {
  // The set drops repeats and people who are in already, and keeps the order. The creator thus
  // stays first, which `changeDetails` relies on.
  const members = new Set([...conversation.members, ...ids.map((id) => userIdOf(context, id))]);
  return { ...conversation, members: [...members] };
}

/**
 * Looks through private channels as well, so a name can be taken by a channel that the caller
 * cannot see. Since only a name equal to its own slug gets this far, plain equality is enough to
 * compare.
 */
function channelNamed(context: MemberContext, name: string): StoredConversation | undefined {
  if (name !== chatSlug(name))
    refuse(400, 'invalid_name', [
      'A channel name holds small letters, digits and hyphens.',
      'Jina la chaneli lina herufi ndogo, tarakimu na vistari pekee.',
    ]);
  return allConversations(context).find((other) => other.kind === 'channel' && other.name === name);
}

export function createConversation(context: MemberContext, { members, ...draft }: Omit<Conversation, 'kind'>) {
  const isChannel = draft.id.startsWith('c-');
  // The id is checked after the name because a rename leaves the id as it was. When `sales`
  // becomes `mauzo`, `c-sales` is still in use.
  const existing = (isChannel ? channelNamed(context, draft.name) : undefined) ?? findConversation(context, draft.id);
  if (existing) {
    // Someone who deleted a conversation may "create" it again and gets the existing one back. For
    // anyone else, an existing one is a conflict.
    const isReturning = takesPart(context, existing) && asShared(context, existing).hidden;
    // Rejoining must not pass for making a private channel when others can read it.
    if (!isReturning || existing.privacy !== draft.privacy || existing.name !== draft.name) {
      refuse(409, 'channel_exists', [
        'A channel with that name already exists.',
        'Chaneli yenye jina hilo tayari ipo.',
      ]);
    }
    // `deletedAt` is kept, so the conversation returns without the messages from before the
    // deletion.
    return publish(context, withOwnMarks(context, existing, { hidden: false }));
  }
  // Spread after the draft, this makes a group private whatever privacy was asked for.
  const nature = isChannel ? ({ kind: 'channel' } as const) : ({ kind: 'group', privacy: 'private' } as const);
  // The creator goes in first, ahead of the invited members, and is recognised later by that
  // place.
  return publish(context, withMembers(context, { ...draft, ...nature, ...EMPTY, members: [context.userId] }, members));
}

function editable(context: MemberContext, id: string): StoredConversation {
  // Access is checked before the kind, so an outsider is not told that the id belongs to a direct
  // chat.
  const conversation = ownConversation(context, id);
  if (conversation.kind === 'dm')
    refuse(409, 'direct_message', [
      'Direct messages always have two participants.',
      'Ujumbe wa moja kwa moja huwa na watu wawili kila mara.',
    ]);
  return conversation;
}

export function changeDetails(context: MemberContext, id: string, details: ConversationDetails) {
  const conversation = editable(context, id);
  // A group takes only the new name; a topic or privacy sent along is ignored.
  if (conversation.kind === 'group') return publish(context, { ...conversation, name: details.name });

  // A free name falls back to `id` and passes, as does the channel's own present name. Only
  // another channel's id differs.
  if ((channelNamed(context, details.name)?.id ?? id) !== id) {
    refuse(409, 'channel_name_taken', [
      'Another channel already has that name.',
      'Chaneli nyingine tayari ina jina hilo.',
    ]);
  }
  // The first member counts as the creator. If that person is removed, the next in order takes the
  // place.
  const isKeeper = conversation.members[0] === context.userId || isAdmin(context.member);
  if (details.privacy !== conversation.privacy && !isKeeper) {
    refuse(403, 'not_channel_keeper', [
      "Only the channel's creator or an administrator can change its privacy.",
      'Ni aliyeunda chaneli au msimamizi pekee anayeweza kubadilisha faragha yake.',
    ]);
  }
  // An administrator can close a public channel without being listed as a member. Adding the
  // caller keeps them from shutting themselves out.
  const stillIn = details.privacy === 'private' ? [context.userId] : [];
  return publish(context, withMembers(context, { ...conversation, ...details }, stillIn));
}

export function addMembers(context: MemberContext, id: string, userIds: string[]) {
  return publish(context, withMembers(context, editable(context, id), userIds));
}

export function removeMember(context: MemberContext, id: string, chatId: string) {
  const conversation = editable(context, id);
  const members = conversation.members.filter((userId) => userId !== normalizeUserId(chatId));
  // The count is taken after the removal: one of three members can go, but neither of two.
  if (members.length < 2)
    refuse(409, 'too_few_members', [
      `A ${conversation.kind} needs at least 2 members.`,
      conversation.kind === 'channel' ? 'Chaneli inahitaji angalau watu 2.' : 'Kikundi kinahitaji angalau watu 2.',
    ]);
  return publish(context, { ...conversation, members });
}

/** A later message brings the conversation back, without what came before. */
export function hideConversation(context: MemberContext, id: string): void {
  const conversation = ownConversation(context, id);
  // With `lastPosition` at 7, the member's `firstPosition` becomes 8 and the conversation stays
  // hidden until message 8 arrives.
  publish(context, withOwnMarks(context, conversation, { deletedAt: conversation.lastPosition, hidden: true }));
}
