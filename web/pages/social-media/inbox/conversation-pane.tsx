/*
 * Draws the open conversation: header, message thread, reply bar and, where there is room, the
 * details column. Messages come from withPendingReplies, and lookOf translates each into what the
 * shared MessageThread draws. Quoting writes to the conversation's draft, while other actions are
 * handed to the inbox action functions. Showing a conversation also marks it as read.
 */
import { signal } from '@preact/signals';
import { PanelRight, X } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { connectionName, providerLabel } from '#contract/social-media/connection.ts';
import type { InboxMessage } from '#contract/social-media/inbox.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { MediaView } from '#widgets/media-view.tsx';
import type { MessageLook } from '#widgets/message-thread/message-row.tsx';
import { MessageThread } from '#widgets/message-thread/message-thread.tsx';
import { ProviderIcon } from '../connections/providers.tsx';
import { connections } from '../social-data.ts';
import { smWaFormat } from './chat-text.tsx';
import type { Conversation } from './conversations.ts';
import { DetailPanel } from './detail-panel.tsx';
import { EmojiPicker } from './emoji-picker.tsx';
import { assign, itemTypes, networkActions, react, toggleRead } from './inbox-actions.tsx';
import { markRead, openConversation, openedConversation } from './inbox-store.ts';
import { authorOf, draftOf, Quote, ReplyBar } from './reply-bar.tsx';
import { isUnconfirmed, withPendingReplies } from './send-reply.ts';

/** As in `inbox.css`: a narrower window has no room for a third column. */
const ROOM_FOR_DETAILS = '(min-width: 1400px)';

/**
 * Translates a message's waStatus into the thread's own terms; 'read' becomes 'seen'. A missing or
 * unlisted status gives undefined, so no delivery state is passed on.
 */
const DELIVERIES = new Map<string | undefined, MessageLook['delivery']>([
  ['sending', 'sending'],
  ['sent', 'sent'],
  ['delivered', 'delivered'],
  ['read', 'seen'],
  ['failed', 'failed'],
]);

/**
 * Module-level, so the choice holds when another conversation is opened. It governs the column,
 * not the drawer.
 */
const showsDetails = signal(true);

/**
 * Reads the signal instead of taking a prop, so an open drawer follows a change of conversation
 * and is empty once none is open.
 */
function DetailDrawer() {
  return (
    <Drawer title={lang('Details', 'Maelezo')}>
      {openedConversation.value && <DetailPanel conversation={openedConversation.value} />}
    </Drawer>
  );
}

function toggleDetails(): void {
  // The width is measured at the click: at 1400px the column is toggled, at 1399px the drawer
  // opens and the signal stays as it was.
  if (matchMedia(ROOM_FOR_DETAILS).matches) showsDetails.value = !showsDetails.value;
  else void openDialog(() => <DetailDrawer />);
}

function Marks({ item }: { item: InboxMessage }) {
  // Reactions are offered on WhatsApp messages alone, and not while isUnconfirmed holds for the
  // message.
  const takesReactions = item.provider === 'whatsapp' && !isUnconfirmed(item);
  return (
    <Row gap="tight">
      {item.isHidden && <Badge tone="warning">{lang('Hidden', 'Yamefichwa')}</Badge>}
      {item.liked && <Badge tone="accent">{lang('Liked', 'Umependa')}</Badge>}
      {item.reposted && <Badge tone="success">{lang('Reposted', 'Umesambaza')}</Badge>}
      {item.reaction && <Badge>{item.reaction}</Badge>}
      {takesReactions && (
        <EmojiPicker removable label={lang('React', 'Weka hisia')} onChoose={(emoji) => react(item, emoji)} />
      )}
    </Row>
  );
}

/**
 * Builds the thread's description of one message. Quote, media and text are separate optional
 * parts, so a message with media and no text gets no empty paragraph.
 */
function lookOf(item: InboxMessage, conversation: Conversation): MessageLook {
  // The quoted message is searched for among this conversation's items; when it is not there, the
  // message is drawn without a quote.
  const quoted = item.quotedMessageId && conversation.items.find(({ messageId }) => messageId === item.quotedMessageId);
  // Choosing Quote sends nothing: it stores the message in this conversation's draft.
  const quote = { label: lang('Quote', 'Nukuu'), run: () => (draftOf(conversation).quote.value = item) };
  // Actions need a message that is itself one of conversation.items. One that withPendingReplies
  // adds from elsewhere is drawn without them.
  return {
    author: authorOf(item),
    own: item.isOwnReply,
    sentAt: item.timestamp,
    delivery: DELIVERIES.get(item.waStatus),
    body: (
      <>
        {quoted && <Quote item={quoted} />}
        {item.mediaUrl && <MediaView url={item.mediaUrl} />}
        {item.body && <p class="message-text">{smWaFormat(item.body)}</p>}
      </>
    ),
    footer: <Marks item={item} />,
    actions: conversation.items.includes(item) ? [quote, ...networkActions(item)] : undefined,
  };
}

function Header({ conversation }: { conversation: Conversation }) {
  const { first, isRead } = conversation;
  // An answer goes out in this profile's name, and an agency's belong to different clients.
  const account = connections().data?.find(({ connectionId }) => connectionId === first.connectionId);
  return (
    <header id="sm-inbox-conv-header" class="inbox-header">
      <ProviderIcon provider={first.provider} />
      <div class="inbox-header-name">
        <h2 class="truncate">{first.fromName}</h2>
        <Text size="small" tone="neutral">
          {dotted(account ? connectionName(account) : providerLabel(first.provider), itemTypes.label(first.type))}
        </Text>
      </div>
      <IconButton
        id="sm-inbox-show-detail-btn"
        icon={PanelRight}
        label={lang('Details', 'Maelezo')}
        onClick={toggleDetails}
      />
      <Menu
        actions={[
          { label: lang('Assign', 'Kabidhi'), run: () => assign(conversation) },
          {
            label: isRead ? lang('Mark as unread', 'Weka kuwa haijasomwa') : lang('Mark as read', 'Weka kuwa imesomwa'),
            // This can leave the open conversation unread, because the effect in ConversationPane
            // does not watch isRead.
            run: () => toggleRead(conversation),
          },
          ...networkActions(first),
        ]}
      />
      <IconButton icon={X} label={WORDS.close()} onClick={() => openConversation(undefined)} />
    </header>
  );
}

export function ConversationPane({ conversation }: { conversation: Conversation }) {
  // Runs on mount and whenever heardAt changes, so a message that arrives while the pane is open
  // is marked as read too. Adding isRead to the dependencies would undo "Mark as unread" at once,
  // since the effect would run again and mark it read.
  useEffect(() => {
    if (!conversation.isRead) markRead(conversation);
  }, [conversation.heardAt]);
  return (
    <>
      <section class="inbox-pane">
        <Header conversation={conversation} />
        <MessageThread
          fill
          id="sm-inbox-thread-msgs"
          messages={withPendingReplies(conversation)}
          messageKey={({ messageId }) => messageId}
          describe={(item) => lookOf(item, conversation)}
        />
        <ReplyBar conversation={conversation} />
      </section>
      {showsDetails.value && (
        <div class="inbox-details">
          <DetailPanel conversation={conversation} />
        </div>
      )}
    </>
  );
}
