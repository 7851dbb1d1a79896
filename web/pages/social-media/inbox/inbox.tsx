/*
 * The inbox screen: platform tabs, the conversation list and, beside it, the opened conversation
 * or a hint to choose one. It polls the store while it is shown, and loads the code of the
 * conversation pane separately. Which conversation is open lives in the store, whereas the wish
 * for full view is local and is lost when the screen is left.
 */
import { useSignal } from '@preact/signals';
import {
  ArrowLeft,
  CalendarDays,
  ChartColumn,
  Images,
  LayoutDashboard,
  Maximize2,
  MessageCircle,
  Minimize2,
} from 'lucide-preact';
import { useEffect, useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { NO_REPLY, succeed } from '#core/requests/request.ts';
import { createResource, useFresh } from '#core/requests/resource.ts';
import { usePolling } from '#core/time/polling.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { smOpenWhatsAppCompose } from '../frame/openers.ts';
import { activeClient, smSetActiveClient } from '../social-data.ts';
import { ConversationList, PlatformTabs } from './conversation-list.tsx';
import { inbox, openConversation, openedConversation } from './inbox-store.ts';
import './inbox.css';

/**
 * Twelve seconds between quiet reloads. These read what the server already has, since only
 * rebuildInbox sets the flag that forces a fresh query of the networks.
 */
const SM_INBOX_POLL_MS = 12_000;

/** No conversation is open at first, and the list shows sooner without it. */
const paneCode = createResource(() => import('./conversation-pane.tsx').then(succeed, () => NO_REPLY));

/**
 * Shared by the screen's main action and the menu of the full view. Being a function, it takes its
 * label in the current language at each render.
 */
const newMessage = () => ({
  label: lang('New WhatsApp message', 'Ujumbe mpya wa WhatsApp'),
  icon: MessageCircle,
  run: smOpenWhatsAppCompose,
});

/** The full view covers the page's own navigation, so it brings a way back and a way on. */
function FullViewBar({ onShrink }: { onShrink: () => void }) {
  const client = activeClient.value;
  // Goes back one level at a time on a phone, where an open conversation is closed first and only
  // the next press leaves for the overview. On wider screens it leaves at once.
  const goBack = () =>
    isPhoneLayout.value && openedConversation.value ? openConversation(undefined) : showSection('overview');
  return (
    <div class="inbox-header">
      <IconButton icon={ArrowLeft} label={WORDS.back()} onClick={goBack} />
      <h2 class="inbox-header-name">{lang('Inbox', 'Kikasha')}</h2>
      {client && <Badge onRemove={() => smSetActiveClient()}>{client.name}</Badge>}
      {!isPhoneLayout.value && (
        <IconButton icon={Minimize2} label={lang('Leave full view', 'Toka skrini nzima')} onClick={onShrink} />
      )}
      <Menu
        label={lang('More', 'Zaidi')}
        variant="ghost"
        actions={[
          { label: WORDS.overview(), icon: LayoutDashboard, run: () => showSection('overview') },
          { label: lang('Calendar', 'Kalenda'), icon: CalendarDays, run: () => showSection('calendar') },
          { label: lang('Analytics', 'Takwimu'), icon: ChartColumn, run: () => showSection('analytics') },
          { label: lang('Media', 'Picha na video'), icon: Images, run: () => showSection('library') },
          { ...newMessage(), startsGroup: true },
        ]}
      />
    </div>
  );
}

export function View() {
  const wantsFullView = useSignal(false);
  // A phone is always in full view, whatever the member's own wish, which is why the button to
  // leave it is hidden there.
  const isFullView = wantsFullView.value || isPhoneLayout.value;
  const opened = openedConversation.value;
  // Fetches the pane's code once the page's first reads are over, so that it does not compete with
  // them. The void keeps the promise from being returned, as an effect may return only a cleanup
  // function.
  useEffect(() => void afterFirstReads().then(() => paneCode.load()), []);
  useFresh(inbox(), 2000);
  usePolling(() => inbox().reload({ quietly: true }), SM_INBOX_POLL_MS);
  // The class sits on the body, outside this component, so it is set before the browser paints and
  // must be removed on leaving. Without the cleanup, other sections would keep the full view
  // styling.
  useLayoutEffect(() => {
    document.body.classList.toggle('sm-inbox-immersive', isFullView);
    return () => document.body.classList.remove('sm-inbox-immersive');
  }, [isFullView]);

  // In full view the main action and the menu entry are left out, because the bar inside the shell
  // brings its own. The pane is keyed by conversation id, so switching mounts a new one and no
  // local state, such as a running recording, passes from one person to the next.
  return (
    <Screen
      id="tab-inbox"
      title={lang('Inbox', 'Kikasha')}
      mainAction={!isFullView && newMessage()}
      moreActions={[
        !isFullView && {
          label: lang('Full view', 'Skrini nzima'),
          icon: Maximize2,
          run: () => (wantsFullView.value = true),
        },
      ]}
    >
      <div id="sm-inbox-shell" class={classNames('inbox-shell', opened && 'mob-conv-open')}>
        {isFullView && <FullViewBar onShrink={() => (wantsFullView.value = false)} />}
        <PlatformTabs />
        <div class="inbox-columns">
          <ConversationList />
          {opened ? (
            <Loaded resource={paneCode}>
              {({ ConversationPane }) => <ConversationPane key={opened.id} conversation={opened} />}
            </Loaded>
          ) : (
            <div class="inbox-pane inbox-unchosen">
              <EmptyState icon={MessageCircle}>
                {lang('Select a conversation to view', 'Chagua mazungumzo ili uyaone')}
              </EmptyState>
            </div>
          )}
        </div>
      </div>
    </Screen>
  );
}
