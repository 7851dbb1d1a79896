import type { Own } from '../requests.ts';
import type {
  Conversation,
  ConversationDetails,
  NewMessage,
  PresenceRow,
  PresenceStatus,
  Receipt,
  SharedConversation,
  SharedMessage,
} from './chat-records.ts';

type OneConversation = { conversation: SharedConversation };

/** Wherever these take a member's id, an employee's id does as well, with or without `u-`. */
type Chat = Own<{
  /** A server without a chat answers 404, and the chat then stays on the device. */
  'GET /chat/overview': {
    reply: {
      conversations: SharedConversation[];
      /** The user id of each employee who can sign in, by employee id. */
      signIns: Record<string, string>;
      presence: PresenceRow[];
    };
  };
  'POST /chat/conversations': { body: Omit<Conversation, 'kind'>; reply: OneConversation };
  'PUT /chat/conversations/:channelId': { body: ConversationDetails; reply: OneConversation };
  /** For the member who asks, and nobody else. */
  'DELETE /chat/conversations/:channelId': {};
  'POST /chat/conversations/:channelId/members': { body: { userIds: string[] }; reply: OneConversation };
  'DELETE /chat/conversations/:channelId/members/:userId': { reply: OneConversation };
  /** The newest 200 between two positions, oldest first. */
  'GET /chat/conversations/:channelId/messages': {
    query: { after?: number; before?: number };
    reply: { messages: SharedMessage[] };
  };
  /** The first message of a direct chat makes it. The reply names the chat by the user ids of the two. */
  'POST /chat/messages': { body: NewMessage; reply: { message: SharedMessage } };
  /** Covers the conversation's earlier messages too. */
  'POST /chat/messages/:messageId/receipt': { body: { receipt: Receipt } };
  'POST /chat/typing': { body: { channelId: string } };
  'PUT /chat/presence': { body: { status: PresenceStatus }; reply: { presence: PresenceRow[] } };
}>;

declare module '#contract/requests.ts' {
  interface Requests extends Chat {}
}
