/*
 * Draws the side list from which a conversation is chosen, along with the sign and the menu that
 * other panes reuse. Starred channels, the remaining channels and direct chats each form a section
 * of rows. A row takes its highlight, star and unread count from shared signals and selects its
 * conversation when clicked. The buttons in the headings open the search, tags, channel and new
 * chat dialogs.
 */
import { Hash, Lock, Plus, Search, Star, Tags, Users } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { classNames } from '#ui/class-names.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { type ChatConversation, selectedChannel, starred } from '../chat-state.ts';
import { unreadFor } from '../messages/messages.ts';
import { MemberAvatar } from '../people/member-avatar.tsx';
import { conversationActions, openChannelEditor, openDmPicker } from './conversation-actions.ts';
import { channels, conversationName, directChats, peerOf, selectChannel } from './conversations.ts';

/** Only a conversation's newest messages are fetched, so a large count would be too low. */
const MOST_COUNTED = 99;

/**
 * The dialog's code is imported when it is asked for, not with the list. If forDialog yields
 * nothing, the optional call opens nothing.
 */
export const openQuickSwitcher = async () =>
  (await forDialog(import('../finding/quick-switcher.tsx')))?.openQuickSwitcher();
const openTagsManager = async () => (await forDialog(import('../finding/tags-manager.tsx')))?.openTagsManager();

function workspaceLabel(): string {
  // Trimmed before splitting, or a leading space would make the first piece empty: "  One Two"
  // gives "One". A blank name falls back to a fixed word.
  const firstWord = companyName().trim().split(/\s/)[0] || 'Vexla';
  return lang(`${firstWord} Team`, `Timu ya ${firstWord}`);
}

export function ConversationSign({ conversation }: { conversation: ChatConversation }) {
  // A direct chat is shown by the other person's avatar, so the icons below serve only groups and
  // channels.
  if (conversation.kind === 'dm') return <MemberAvatar id={peerOf(conversation)} size="small" />;
  const ChannelIcon = conversation.privacy === 'private' ? Lock : Hash;
  // The group check comes last and wins: a group is stored as private, yet it gets the people icon
  // and not the lock.
  const Icon = conversation.kind === 'group' ? Users : ChannelIcon;
  return (
    <span class="chat-sign">
      <Icon size={16} aria-hidden="true" />
    </span>
  );
}

export function ConversationMenu({ conversation }: { conversation: ChatConversation }) {
  const label =
    conversation.kind === 'channel'
      ? lang('Channel options', 'Chaguo za chaneli')
      : lang('Chat options', 'Chaguo za gumzo');
  return <Menu iconOnly size="small" label={label} actions={conversationActions(conversation)} />;
}

function RailRow({ conversation }: { conversation: ChatConversation }) {
  const { id } = conversation;
  const unread = unreadFor(conversation);
  const isActive = id === selectedChannel.value;
  // The menu sits beside the opener and not inside it, because a button may not contain another. A
  // count of 99 is shown as it is and 100 becomes 99+. When the row is not active, undefined
  // leaves aria-current out altogether.
  return (
    <li class={classNames('chat-row', isActive && 'is-active', unread > 0 && 'is-unread')}>
      <button
        type="button"
        class="chat-row-opener"
        aria-current={isActive || undefined}
        onClick={() => selectChannel(id)}
      >
        <ConversationSign conversation={conversation} />
        <span class="chat-row-name">{conversationName(conversation)}</span>
        {starred.value.includes(id) && <Star class="chat-star" size={12} aria-hidden="true" />}
        {unread > 0 && <span class="chat-unread">{unread > MOST_COUNTED ? `${MOST_COUNTED}+` : unread}</span>}
      </button>
      <ConversationMenu conversation={conversation} />
    </li>
  );
}

/**
 * The children are drawn beside the title, which is where a section puts its button for adding.
 */
function RailSection(props: { title: string; listed: ChatConversation[]; children?: ComponentChildren }) {
  return (
    <section>
      <div class="chat-rail-heading">
        <h3>{props.title}</h3>
        {props.children}
      </div>
      <ul class="plain-list">
        {props.listed.map((conversation) => (
          <RailRow key={conversation.id} conversation={conversation} />
        ))}
      </ul>
    </section>
  );
}

export function Rail() {
  // Only channels move to the starred section. A starred direct chat stays in its own section and
  // is known by the star in its row.
  const favourites = channels.value.filter(({ id }) => starred.value.includes(id));
  // Takes what the first filter left, so a channel appears in exactly one section.
  const others = channels.value.filter((channel) => !favourites.includes(channel));
  // The starred section is left out when empty, while the other two are always drawn because their
  // headings hold the buttons for making a first channel or chat.
  return (
    <nav class="chat-rail" aria-label={lang('Conversations', 'Mazungumzo')}>
      <div class="chat-bar">
        <h2 class="chat-bar-title">{workspaceLabel()}</h2>
        <IconButton
          size="small"
          icon={Search}
          label={lang('Jump to… (Ctrl+J)', 'Nenda kwa… (Ctrl+J)')}
          onClick={() => void openQuickSwitcher()}
        />
        <IconButton size="small" icon={Tags} label={lang('Tags', 'Lebo')} onClick={() => void openTagsManager()} />
      </div>
      <div class="chat-rail-lists">
        {favourites.length > 0 && <RailSection title={lang('Starred', 'Zenye nyota')} listed={favourites} />}
        <RailSection title={lang('Channels', 'Chaneli')} listed={others}>
          <IconButton
            size="small"
            icon={Plus}
            label={lang('New channel', 'Chaneli mpya')}
            onClick={() => void openChannelEditor()}
          />
        </RailSection>
        <RailSection title={lang('Direct messages', 'Jumbe binafsi')} listed={directChats.value}>
          <IconButton
            size="small"
            icon={Plus}
            label={lang('New direct message', 'Ujumbe binafsi mpya')}
            onClick={() => void openDmPicker()}
          />
        </RailSection>
      </div>
    </nav>
  );
}
