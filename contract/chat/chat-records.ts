import * as v from 'valibot';
import { requiredText, shortText } from '../field-shapes.ts';

const id = v.pipe(v.string(), v.nonEmpty(), v.maxLength(254));
export const memberIds = v.pipe(v.array(id), v.maxLength(500));

export const conversationDetails = v.object({
  name: requiredText(),
  topic: shortText,
  privacy: v.picklist(['public', 'private']),
});

export type ConversationDetails = v.InferOutput<typeof conversationDetails>;

export interface Conversation extends ConversationDetails {
  /** `c-` and a channel's first name, `d-dm-` and the pair, or `d-group-` and the time of creation. */
  id: string;
  kind: 'channel' | 'dm' | 'group';
  /** The creator first. Everyone reads and writes a public channel, listed or not. */
  members: string[];
}

export const conversationInput = v.object({
  ...conversationDetails.entries,
  id: v.pipe(id, v.regex(/^(c|d-group)-[a-z0-9-]+$/)),
  members: memberIds,
});

/** Where one member stands in a conversation, whose messages are numbered from 1. */
export interface Progress {
  /** Above 1 once the member has deleted the conversation. */
  firstPosition: number;
  lastPosition: number;
  readTo: number;
  /** How far any other participant has received, and has seen. */
  deliveredTo: number;
  seenTo: number;
}

export interface SharedConversation extends Conversation, Progress {
  /** Deleted by this member, and silent since. */
  hidden: boolean;
}

const crossReference = v.object({
  kind: v.picklist(['task', 'doc']),
  id,
  title: v.optional(v.pipe(v.string(), v.maxLength(500))),
  status: v.optional(shortText),
  due: v.optional(shortText),
  priority: v.optional(shortText),
});

export type CrossReference = v.InferOutput<typeof crossReference>;

export const messageInput = v.object({
  /** Made by the sender, so that a message which is sent again is stored once. */
  id,
  channelId: id,
  text: v.pipe(v.string(), v.maxLength(20_000)),
  /** Only a file's name and size travel. */
  attachments: v.pipe(v.array(v.object({ id, name: id, size: shortText })), v.maxLength(20)),
  xrefs: v.pipe(v.array(crossReference), v.maxLength(50)),
  threadOf: v.optional(id),
});

export type NewMessage = v.InferOutput<typeof messageInput>;

export interface SharedMessage extends Omit<NewMessage, 'channelId'> {
  channel: string;
  userId: string;
  ts: number;
  position: number;
}

export const presenceStatus = v.picklist(['online', 'away', 'offline']);
export type PresenceStatus = v.InferOutput<typeof presenceStatus>;

export interface PresenceRow {
  userId: string;
  status: PresenceStatus;
  ts: number;
}

export type Receipt = 'delivered' | 'seen';

/** The payloads of the live topic `chat`. The whole company hears them, so none holds a text. */
export type ChatEvent =
  | { type: 'conversation.changed' }
  | { type: 'message.created'; channelId: string }
  | { type: `message.${Receipt}`; channelId: string; messageId: string; position: number; userId: string }
  | { type: 'typing'; channelId: string; userId: string }
  | ({ type: 'presence' } & PresenceRow);
