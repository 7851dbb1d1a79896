/*
 * Turns a chat message into the look that the shared message row draws: author, body, delivery
 * state, footer and actions. describeMessage puts the parts together, while the footer reads the
 * reaction, reply count and thread signals itself, so it follows their changes. Actions and footer
 * meet in one signal: the reaction action sets it, and the footer that matches it shows the emoji
 * picker.
 */
import { signal } from '@preact/signals';
import { MessageSquareReply, Paperclip, SmilePlus, Trash2 } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import type { MessageLook } from '#widgets/message-thread/message-row.tsx';
import { type ChatConversation, type ChatMessage, reacts, threadOpen } from '../chat-state.ts';
import { EmojiPicker } from '../composer/emoji-picker.tsx';
import { MemberAvatar } from '../people/member-avatar.tsx';
import { isSelfId, memberById, personOf } from '../people/people.ts';
import { deliveryOf } from './message-rules.ts';
import { MessageText } from './message-text.tsx';
import { deliver, discardMessage, replyCounts, toggleReact } from './messages.ts';
import { CrossReferenceCard } from './task-card.tsx';

interface Place {
  /** False inside a thread, which shows its parent a second time. */
  offersThread: boolean;
}

/**
 * One signal for the whole chat, so at most one message is being reacted to at a time. It keeps
 * offersThread beside the id because a thread's parent is drawn twice, and the id alone would open
 * a picker at both copies.
 */
const reactingTo = signal<{ id: string } & Place>();

/**
 * Text, attachments and cards are independent of each other: MessageText draws nothing for an
 * empty text, so a message with attachments alone still shows them.
 */
function MessageBody({ message: { text, attachments, xrefs } }: { message: ChatMessage }) {
  return (
    <>
      <MessageText text={text} />
      {attachments?.map(({ id, name, size }) => (
        <div key={id} class="chat-card">
          <span class="chat-card-title">
            <Paperclip size={14} aria-hidden="true" />
            {name}
          </span>
          <Text size="small" tone="neutral">
            {dotted(size, lang('name and size only', 'jina na ukubwa tu'))}
          </Text>
        </div>
      ))}
      {xrefs?.map((card) => (
        <CrossReferenceCard card={card} />
      ))}
    </>
  );
}

/**
 * After a failed send it shows the refusal that deliver stored on the message. Retrying hands the
 * same message to deliver, so it goes out again under the same id.
 */
function MessageFooter({ message, offersThread }: { message: ChatMessage } & Place) {
  const { id, sending, refusal } = message;
  // The footer element is drawn even when it has nothing to show, which gives the picker an
  // element to attach to on a message without reactions.
  const anchor = useRef<HTMLDivElement>(null);
  // Inside a thread offersThread is false, which makes the count 0 and hides the link to the
  // thread already open.
  const replies = (offersThread && replyCounts.value.get(id)) || 0;
  const isReacting = reactingTo.value?.id === id && reactingTo.value.offersThread === offersThread;
  return (
    <div ref={anchor} class="chat-message-footer">
      {Object.entries(reacts.value[id] ?? {}).map(([emoji, users]) => (
        <button
          key={emoji}
          type="button"
          class="chat-reaction"
          title={users.map((userId) => memberById(userId).name).join(', ')}
          onClick={() => toggleReact(id, emoji)}
        >
          {emoji} {users.length}
        </button>
      ))}
      {replies > 0 && (
        <Button variant="link" size="small" onClick={() => (threadOpen.value = id)}>
          {lang(counted(replies, 'reply', 'replies'), `Majibu ${replies}`)}
        </Button>
      )}
      {sending === 'failed' && (
        <>
          <Text size="small" tone="danger">
            {refusal}
          </Text>
          <Button variant="link" size="small" onClick={() => deliver(message)}>
            {WORDS.retry()}
          </Button>
        </>
      )}
      {isReacting && (
        <EmojiPicker
          anchor={anchor}
          onPick={(emoji) => toggleReact(id, emoji)}
          onClose={() => (reactingTo.value = undefined)}
        />
      )}
    </div>
  );
}

/**
 * An action that does not apply leaves false in the list, so whatever draws the actions has to
 * skip such entries. As an example of the reply rule, a message without a position gets no reply
 * action in a conversation whose firstPosition is 5, but does get one where firstPosition is not
 * set.
 */
export function describeMessage(message: ChatMessage, conversation: ChatConversation, place: Place): MessageLook {
  const { id, userId, ts, sending } = message;
  // Delivery is worked out for the member's own messages alone; on those of others it stays
  // undefined.
  const own = isSelfId(userId);
  // Replies go to the server, so it must know the message that they answer.
  const mayBeAnswered = place.offersThread && (message.position !== undefined || !conversation.firstPosition);
  return {
    author: memberById(userId).name,
    authorId: personOf(userId),
    avatar: <MemberAvatar id={userId} />,
    own,
    sentAt: new Date(ts),
    body: <MessageBody message={message} />,
    delivery: own ? deliveryOf(message, conversation) : undefined,
    footer: <MessageFooter message={message} {...place} />,
    actions: [
      mayBeAnswered && {
        label: lang('Reply in thread', 'Jibu ujumbe huu'),
        icon: MessageSquareReply,
        run: () => (threadOpen.value = id),
      },
      { label: lang('Add reaction', 'Weka hisia'), icon: SmilePlus, run: () => (reactingTo.value = { id, ...place }) },
      sending === 'failed' && { label: WORDS.delete(), icon: Trash2, danger: true, run: () => discardMessage(id) },
    ],
  };
}
