// Keeps this device's copy level with the server. Live events only say what to fetch.
import { batch, signal } from '@preact/signals';
import type { ChatEvent, SharedConversation } from '#contract/chat/chat-records.ts';
import type { RealtimeEvent } from '#contract/realtime-event.ts';
import { onStreamOpen, subscribe } from '#core/offline/live-events.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { areSignInsKnown, conversations, hasBackend, messages, signIns } from '../chat-state.ts';
import {
  advance,
  conversationById,
  forgetConversation,
  putConversation,
  settleDirectMessageIds,
} from '../conversations/conversations.ts';
import { heldRange, withFetched } from '../messages/message-rules.ts';
import { messagesOf, sendReceipt } from '../messages/messages.ts';
import { isSelfId } from '../people/people.ts';
import { applyPresence, bindPresenceLifecycle, endTyping, noteTyping, simulatePresence } from '../people/presence.ts';
import { chatData } from './chat-data.ts';

const NO_CHAT_STATUSES = new Set([404, 501]);

/** Why what is shown may be out of date. */
export const syncFailure = signal<Failure>();

let latestOverview: Promise<unknown> | undefined;

const fetchMessages = (channelId: string, query: { after?: number; before?: number }) =>
  chatData.rows('GET /chat/conversations/:channelId/messages', 'messages', { params: { channelId }, query });

async function fetchNewMessages(channelId: string): Promise<void> {
  const result = await fetchMessages(channelId, { after: heldRange(messagesOf(channelId)).to });
  if (!result.ok) {
    if (result.status !== 404) syncFailure.value = result;
    return;
  }
  if (!conversationById(channelId)) return;
  messages.value = withFetched(messages.value, result.data);
  const lastIncoming = result.data.findLast(({ userId }) => !isSelfId(userId));
  if (!lastIncoming) return;
  endTyping(channelId, lastIncoming.userId);
  sendReceipt(lastIncoming.id, 'delivered');
}

export async function fetchEarlierMessages(channelId: string): Promise<void> {
  const result = await fetchMessages(channelId, { before: heldRange(messagesOf(channelId)).from });
  if (result.ok) messages.value = withFetched(messages.value, result.data);
  else toast(failureText(result), 'error');
}

function applyOverview(shared: SharedConversation[]): void {
  for (const conversation of shared) {
    // An emptied direct chat stays, for the member may have opened it again to write.
    if (conversation.hidden && !(conversation.kind === 'dm' && conversationById(conversation.id))) {
      forgetConversation(conversation.id);
    } else putConversation(conversation);
  }
  const firstPositions = new Map(shared.map(({ id, firstPosition }) => [id, firstPosition]));
  messages.value = messages.value.filter(
    ({ channel, position }) => !position || position >= (firstPositions.get(channel) ?? 0),
  );
  // One that the member has been taken out of stays on this device, to be read.
  for (const left of conversations.value.filter(({ id, kind }) => kind !== 'dm' && !firstPositions.has(id))) {
    putConversation({ ...left, privacy: 'private', members: left.members.filter((id) => !isSelfId(id)) });
  }
}

/** Fetches what was missed. */
export async function catchUp(): Promise<void> {
  const reading = chatData.call('GET /chat/overview');
  latestOverview = reading;
  const result = await reading;
  if (latestOverview !== reading) return;
  syncFailure.value = result.ok ? undefined : result;
  if (!result.ok) return;

  const shared = result.data.conversations ?? [];
  batch(() => {
    signIns.value = result.data.signIns;
    areSignInsKnown.value = true;
    settleDirectMessageIds();
    applyOverview(shared);
    applyPresence(result.data.presence);
  });
  const behind = shared.filter(
    ({ id, firstPosition, lastPosition }) =>
      lastPosition >= firstPosition && lastPosition > heldRange(messagesOf(id)).to,
  );
  await Promise.all(behind.map(({ id }) => fetchNewMessages(id)));
}

function applyEvent(event: ChatEvent): unknown {
  switch (event.type) {
    case 'conversation.changed':
      return catchUp();
    case 'message.created':
      return conversationById(event.channelId)?.firstPosition ? fetchNewMessages(event.channelId) : catchUp();
    case 'message.delivered':
      return !isSelfId(event.userId) && advance(event.channelId, 'deliveredTo', event.position);
    case 'message.seen':
      return advance(event.channelId, isSelfId(event.userId) ? 'readTo' : 'seenTo', event.position);
    case 'typing':
      return conversationById(event.channelId) && noteTyping(event.channelId, event.userId);
    case 'presence':
      return applyPresence([event]);
  }
}

const isChatEvent = (payload: object | undefined): payload is ChatEvent => payload !== undefined && 'type' in payload;

function handleStreamEvent({ envelope }: RealtimeEvent): void {
  if (isChatEvent(envelope?.payload)) applyEvent(envelope.payload);
}

/** The first read is the probe. A server that cannot be reached may well have a chat, so only a refusal rules one out. */
export async function connect(stopped: AbortSignal): Promise<void> {
  await catchUp();
  if (stopped.aborted) return;
  hasBackend.value = !NO_CHAT_STATUSES.has(syncFailure.value?.status ?? 0);
  if (!hasBackend.value) return simulatePresence(stopped);

  stopped.addEventListener('abort', subscribe('chat', handleStreamEvent));
  stopped.addEventListener(
    'abort',
    onStreamOpen(() => void catchUp()),
  );
  bindPresenceLifecycle(stopped);
}
