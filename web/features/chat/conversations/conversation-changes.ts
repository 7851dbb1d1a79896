// With a backend a change counts once the server has taken it; without one it is made on this device.
import type { ConversationDetails } from '#contract/chat/chat-records.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { chatData } from '../backend/chat-data.ts';
import { type ChatConversation, hasBackend } from '../chat-state.ts';
import { personOf } from '../people/people.ts';
import { forgetConversation, putConversation } from './conversations.ts';

/**
 * A failed request comes back as a value with ok false and is not thrown, so callers must look at
 * ok.
 */
type Changed = Promise<Result<ChatConversation>>;

/**
 * Takes both outcomes up front: the conversation as it looks once changed, and a function that
 * asks the server. It is a function so that nothing is sent without a backend.
 */
async function change(
  onDevice: ChatConversation,
  send: () => Promise<Result<{ conversation: ChatConversation }>>,
): Changed {
  const result = hasBackend.value ? mapResult(await send(), (reply) => reply.conversation) : succeed(onDevice);
  // With a backend the server's copy is stored and onDevice is ignored. A failure leaves the
  // stored conversation as it was.
  if (result.ok) putConversation(result.data);
  return result;
}

export function createConversation(conversation: ChatConversation): Changed {
  const { id, name, topic, privacy, members } = conversation;
  return change(conversation, () =>
    chatData.call('POST /chat/conversations', { body: { id, name, topic, privacy, members } }),
  );
}

/**
 * The request carries name, topic and privacy together, so fields left out of changes are filled
 * from the given conversation. A stale conversation would therefore send old values back.
 */
export function changeDetails(conversation: ChatConversation, changes: Partial<ConversationDetails>): Changed {
  const changed = { ...conversation, ...changes };
  const { id: channelId, name, topic, privacy } = changed;
  return change(changed, () =>
    chatData.call('PUT /chat/conversations/:channelId', { params: { channelId }, body: { name, topic, privacy } }),
  );
}

export function addMembers(conversation: ChatConversation, userIds: string[]): Changed {
  const params = { channelId: conversation.id };
  return change({ ...conversation, members: [...conversation.members, ...userIds] }, () =>
    chatData.call('POST /chat/conversations/:channelId/members', { params, body: { userIds } }),
  );
}

/**
 * The request names the person by personOf, while the filter compares ids as they stand in
 * members. Pass memberId exactly as listed there, or nothing is removed on this device.
 */
export function removeMember(conversation: ChatConversation, memberId: string): Changed {
  const params = { channelId: conversation.id, userId: personOf(memberId) };
  return change({ ...conversation, members: conversation.members.filter((id) => id !== memberId) }, () =>
    chatData.call('DELETE /chat/conversations/:channelId/members/:userId', { params }),
  );
}

export async function deleteConversation(channelId: string): Promise<Result> {
  const result = hasBackend.value
    ? await chatData.call('DELETE /chat/conversations/:channelId', { params: { channelId } })
    : succeed({});
  // The server does not know a direct chat without messages, nor a conversation that the member has left.
  if (!result.ok && result.status !== 404) return result;
  // Reached after a success or a 404, so any other failure keeps the conversation and its messages
  // on this device.
  forgetConversation(channelId);
  return succeed({});
}
