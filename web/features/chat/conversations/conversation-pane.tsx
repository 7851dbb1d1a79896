/*
 * Draws an open conversation, and beside it a thread, from the shared chat signals. The main pane
 * stacks a header, the top-level messages, a typing line and a place to write, while the thread
 * pane shows one parent message with its replies. Both end in the same writing place, which gives
 * way to a notice when nothing can be sent. Showing the message list also marks the conversation
 * as read after a short wait, so mounting it has an effect beyond drawing.
 */
import { ArrowLeft, Info, MessageCircle, X } from 'lucide-preact';
import { useEffect, useState } from 'preact/hooks';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { MessageThread } from '#widgets/message-thread/message-thread.tsx';
import { TypingDots } from '#widgets/message-thread/typing-dots.tsx';
import { fetchEarlierMessages } from '../backend/sync.ts';
import { type ChatConversation, type ChatMessage, read, threadOpen } from '../chat-state.ts';
import { Composer } from '../composer/composer.tsx';
import { describeMessage } from '../messages/message-look.tsx';
import { heldRange } from '../messages/message-rules.ts';
import { isUnread, markRead, messagesOf } from '../messages/messages.ts';
import { presenceTerms } from '../people/member-avatar.tsx';
import { lacksSignIn, memberById } from '../people/people.ts';
import { typingLabel } from '../people/presence.ts';
import { openDetails } from './conversation-actions.ts';
import { conversationName, peerOf, selectChannel, takesPart } from './conversations.ts';
import { ConversationMenu, ConversationSign } from './rail.tsx';

/**
 * Passing quickly through a conversation does not mark it: leaving after 200 ms clears the timer
 * before it fires.
 */
const READ_AFTER_MS = 300;

const messageKey = ({ id }: ChatMessage) => id;

/**
 * A group lists its members, oneself included, and a channel shows its topic. What remains is a
 * direct chat, described by the other person's presence and role.
 */
function subtitleOf(conversation: ChatConversation): string {
  const { kind, topic, members } = conversation;
  if (kind === 'group') return members.map((id) => memberById(id).name).join(', ');
  if (kind === 'channel') return topic;
  const peer = memberById(peerOf(conversation));
  return dotted(presenceTerms.label(peer.presence), peer.role);
}

function Header({ conversation }: { conversation: ChatConversation }) {
  return (
    <div class="chat-bar">
      {isPhoneLayout.value && (
        <IconButton icon={ArrowLeft} label={WORDS.back()} onClick={() => selectChannel(undefined)} />
      )}
      <ConversationSign conversation={conversation} />
      <div class="chat-bar-title">
        <h2>{conversationName(conversation)}</h2>
        <small>{subtitleOf(conversation)}</small>
      </div>
      <IconButton
        size="small"
        icon={Info}
        label={lang('Details', 'Maelezo')}
        onClick={() => void openDetails(conversation.id)}
      />
      <ConversationMenu conversation={conversation} />
    </div>
  );
}

function TypingLine({ channelId }: { channelId: string }) {
  const label = typingLabel(channelId);
  // The wrapper is drawn even when nobody is typing, and only its content comes and goes.
  return (
    <div id="vxChatTyping" class="chat-typing">
      {label && <TypingDots>{label}</TypingDots>}
    </div>
  );
}

/** A page in the background has been read by nobody. */
function useMarkRead(channelId: string, messageCount: number): void {
  // Runs again for another conversation or another message count, so a message that arrives while
  // the list is open starts a new wait and is marked too.
  useEffect(() => {
    // Checked when the timer fires as well as on a visibility change. A page hidden at 300 ms
    // marks nothing then, and is marked at once when it is shown again.
    const markIfShown = () => !document.hidden && markRead(channelId);
    const timer = setTimeout(markIfShown, READ_AFTER_MS);
    document.addEventListener('visibilitychange', markIfShown);
    // Without this cleanup the old timer and listener would go on marking the previous
    // conversation as read.
    return () => {
      clearTimeout(timer);
      document.removeEventListener('visibilitychange', markIfShown);
    };
  }, [channelId, messageCount]);
}

function MessageList({ conversation }: { conversation: ChatConversation }) {
  const { id, firstPosition = 1, lastPosition = 0 } = conversation;
  const all = messagesOf(id);
  // Replies belong to the thread pane. The full list is still kept for the counts and the held
  // range below.
  const topLevel = all.filter(({ threadOf }) => !threadOf);
  // Worked out once per mount, so the unread marker stays in place although useMarkRead soon moves
  // the read mark. Peek reads without subscribing. A conversation with no entry in read gets no
  // marker.
  const [firstUnread] = useState(
    () => read.peek()[id] && topLevel.find((message) => isUnread(message, conversation))?.id,
  );
  // Tells messages still to come from a conversation without any. Positions 1 to 12 with nothing
  // held means loading; the defaults, first 1 and last 0, mean an empty conversation.
  const isAwaited = all.length === 0 && lastPosition >= firstPosition;
  useMarkRead(id, all.length);

  // Earlier messages are offered only while the oldest one held lies after the first position:
  // held from 41 with a first position of 1 offers them, held from 1 does not.
  return (
    <MessageThread
      fill
      id="vxChatMsgs"
      messages={topLevel}
      messageKey={messageKey}
      describe={(message) => describeMessage(message, conversation, { offersThread: true })}
      firstUnread={firstUnread || undefined}
      onEarlier={heldRange(all).from > firstPosition ? () => fetchEarlierMessages(id) : undefined}
      empty={
        <EmptyState icon={MessageCircle}>
          {isAwaited
            ? WORDS.loading()
            : lang('This is the very beginning of your conversation.', 'Huu ndio mwanzo wa mazungumzo yenu.')}
        </EmptyState>
      }
    />
  );
}

/**
 * Undefined means that writing is open. Having left is checked first, because it closes a
 * conversation of any kind, while the later reasons concern direct chats only.
 */
function whyClosed(conversation: ChatConversation): string | undefined {
  if (!takesPart(conversation))
    return lang('You are no longer in this conversation.', 'Haumo tena kwenye mazungumzo haya.');
  const peer = memberById(peerOf(conversation));
  // Groups and channels stay open even when a member lacks a sign-in, since the others can still
  // read.
  if (conversation.kind !== 'dm' || !lacksSignIn(peer)) return undefined;
  if (!peer.email)
    return lang(
      `${peer.name} has no email address in HR, so the chat cannot tell which account is theirs. Add it there to connect them.`,
      `${peer.name} hana barua pepe kwenye Wafanyakazi na Mishahara, kwa hiyo gumzo halijui akaunti yake ni ipi. Iongeze huko ili kumuunganisha.`,
    );
  return lang(
    `${peer.name} has no sign-in yet, so the chat cannot reach them.`,
    `${peer.name} bado hana akaunti ya kuingia, kwa hiyo gumzo haliwezi kumfikia.`,
  );
}

/**
 * The composer is not mounted at all while a reason stands. With threadOf set, what is written
 * goes to that thread.
 */
function WritingPlace({ conversation, threadOf }: { conversation: ChatConversation; threadOf?: string }) {
  const reason = whyClosed(conversation);
  return (
    <div class="chat-writing">
      {reason ? <Notice>{reason}</Notice> : <Composer conversation={conversation} threadOf={threadOf} />}
    </div>
  );
}

export function ConversationPane({ conversation }: { conversation: ChatConversation }) {
  return (
    <section class="chat-main">
      <Header conversation={conversation} />
      <MessageList conversation={conversation} />
      <TypingLine channelId={conversation.id} />
      <WritingPlace conversation={conversation} />
    </section>
  );
}

/**
 * The parent is put first by hand, because the filter finds only messages whose threadOf is its
 * id. Messages here offer no thread of their own, so threads do not nest.
 */
export function ThreadPane({ conversation, parent }: { conversation: ChatConversation; parent: ChatMessage }) {
  const title = lang('Thread', 'Majibu');
  return (
    <aside class="vx-thread" aria-label={title}>
      <div class="chat-bar">
        <h2 class="chat-bar-title">{title}</h2>
        <IconButton
          icon={X}
          label={lang('Close thread', 'Funga majibu')}
          onClick={() => (threadOpen.value = undefined)}
        />
      </div>
      <MessageThread
        fill
        ungrouped
        messages={[parent, ...messagesOf(conversation.id).filter(({ threadOf }) => threadOf === parent.id)]}
        messageKey={messageKey}
        describe={(message) => describeMessage(message, conversation, { offersThread: false })}
      />
      <WritingPlace conversation={conversation} threadOf={parent.id} />
    </aside>
  );
}
