/*
 * Draws the chat screen: a connection notice above a shell with the rail, the open conversation
 * and, beside it, an open thread. Mounting starts `VxChat` and picks a conversation; after that
 * the `selectedChannel` and `threadOpen` signals decide which panes appear. The conversation and
 * its thread are looked up at each render, so an id that no longer leads to anything simply shows
 * no pane.
 */
import { MessagesSquare } from 'lucide-preact';
import { useEffect, useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { catchUp, syncFailure } from './backend/sync.ts';
import { hasBackend, prefs, selectedChannel, threadOpen } from './chat-state.ts';
import { ConversationPane, ThreadPane } from './conversations/conversation-pane.tsx';
import { conversationById, firstConversationId, selectChannel } from './conversations/conversations.ts';
import { openQuickSwitcher, Rail } from './conversations/rail.tsx';
import { messagesOf } from './messages/messages.ts';
import { VxChat } from './vx-chat.ts';
import './team-chat.css';

/** The page's search has Ctrl+K. */
function globalKeyHandler(event: KeyboardEvent): void {
  if (event.key !== 'j' || !(event.ctrlKey || event.metaKey)) return;
  // Comes before the check for a modal, so the browser's own Ctrl+J stays suppressed while a
  // dialog is open, though the switcher does not open then.
  event.preventDefault();
  if (!document.documentElement.classList.contains('has-modal')) void openQuickSwitcher();
}

/** A phone shows the rail or a conversation, and starts on the rail. */
function mount(): void {
  VxChat.start();
  // A conversation that is already selected is kept. Otherwise the last opened one is tried, and
  // the first in the list takes its place when that one is not found.
  if (selectedChannel.value || isPhoneLayout.value) return;
  selectChannel(conversationById(prefs.value.lastOpened)?.id ?? firstConversationId());
}

function ConnectionNotice() {
  if (!hasBackend.value) {
    return (
      <Notice tone="warning">
        {lang(
          'This server has no chat. Your messages stay on this device, and nobody else receives them.',
          'Seva hii haina gumzo. Jumbe zako zinabaki kwenye kifaa hiki, na hakuna mwingine anayezipokea.',
        )}
      </Notice>
    );
  }
  if (!syncFailure.value) return null;
  const retry = (
    <Button size="small" onClick={catchUp}>
      {WORDS.retry()}
    </Button>
  );
  return (
    <Notice tone="warning" actions={retry}>
      {lang('New messages could not be fetched.', 'Jumbe mpya hazikuweza kupatikana.')} {failureText(syncFailure.value)}
    </Notice>
  );
}

export function TeamChat() {
  // Runs before the browser paints. `mount` returns no cleanup, so the chat goes on listening
  // after this screen is gone.
  useLayoutEffect(mount, []);
  useEffect(() => {
    document.addEventListener('keydown', globalKeyHandler);
    return () => document.removeEventListener('keydown', globalKeyHandler);
  }, []);

  const conversation = conversationById(selectedChannel.value);
  // The search covers the open conversation alone, so a thread id that belongs to another one
  // opens nothing here.
  const parent = conversation && messagesOf(conversation.id).find(({ id }) => id === threadOpen.value);
  // The keys make a change of conversation or thread build a new pane, so no local state carries
  // over from the one before.
  return (
    <>
      <ConnectionNotice />
      <div
        id="vxChatShell"
        class={classNames('vx-chat-shell', conversation && 'with-conversation', parent && 'with-thread')}
      >
        <Rail />
        {conversation ? (
          <ConversationPane key={conversation.id} conversation={conversation} />
        ) : (
          <div class="chat-main">
            <EmptyState icon={MessagesSquare}>
              {lang('Choose or start a conversation.', 'Chagua au anzisha mazungumzo.')}
            </EmptyState>
          </div>
        )}
        {conversation && parent && <ThreadPane key={parent.id} conversation={conversation} parent={parent} />}
      </div>
    </>
  );
}
