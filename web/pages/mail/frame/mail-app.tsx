/*
 * Draws the frame of the mail page around the screen of the current tab, with a rail and, on
 * phones, a tab bar. Loading the module arms the Back handling, the alert listeners and the live
 * inbox, before anything is drawn. Mounting `View` then starts the app, and an effect beside it
 * asks for a missing password.
 */
import { useComputed, useSignalEffect } from '@preact/signals';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { whenIdle } from '#shell/on-demand.ts';
import { classNames } from '#ui/class-names.ts';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { AccountsPage } from '../accounts/accounts-page.tsx';
import { AlertBanners } from '../alerts/alert-banners.tsx';
import { bindAlertOpenListeners } from '../alerts/open-alert.ts';
import { AttachmentHost } from '../attachments/attachment-host.tsx';
import { ComposeDock } from '../compose/compose-dock.tsx';
import { HomePage } from '../home/home-page.tsx';
import { InboxPage } from '../inbox/inbox-page.tsx';
import { activeFolder, openLetter, openMailbox } from '../inbox/inbox-state.ts';
import { armLiveInbox } from '../live/live-inbox.ts';
import { ServicesPage } from '../services/services-page.tsx';
import { SettingsPage } from '../settings/settings-page.tsx';
import { AlertStrip } from './alert-strip.tsx';
import { armBack } from './back.ts';
import { isPageAllowed } from './pages.ts';
import { Rail } from './rail.tsx';
import { promptForPassword, startApp } from './start-app.ts';
import { TabBar } from './tab-bar.tsx';
import { TopBar } from './top-bar.tsx';
import { navOpen, tab } from './view-state.ts';
import './mail-app.css';

const SCREENS = {
  email: InboxPage,
  dashboard: HomePage,
  accounts: AccountsPage,
  services: ServicesPage,
  settings: SettingsPage,
};

// These run at module level, once for each load of the page, so mounting `View` again does not add
// listeners twice.
armBack();
bindAlertOpenListeners();
armLiveInbox();
// Puts the module's exports on the global object once the page is idle. If the wait or the import
// fails, the second handler swallows it, and the page goes on without those names.
void whenIdle()
  .then(() => import('../published.ts'))
  .then(
    (names) => Object.assign(globalThis, names),
    () => {},
  );

/** Each screen opens at its top, but closing a letter returns to where the list was. */
function useScrollMemory(): void {
  // One string for tab, mailbox and folder, so a change in any of them counts as a new screen.
  const screen = `${tab.value} ${openMailbox.value} ${activeFolder.value}`;
  // Computed down to a boolean, so going straight from one letter to another does not run the
  // scroll effect again.
  const isReading = useComputed(() => !!openLetter.value).value;
  const listTop = useRef(0);
  // Must stand before the next effect: effects of one component run in order, so a new screen
  // finds 0 here and not the old list's position.
  useLayoutEffect(() => void (listTop.current = 0), [screen]);
  useLayoutEffect(() => {
    // With the list at 640, opening a letter scrolls to 0 and leaves `listTop` at 640, and closing
    // it scrolls back to 640.
    scrollTo(0, isReading ? 0 : listTop.current);
    // Notes the position only while no letter is open; otherwise scrolling in the letter would
    // overwrite the list's place.
    const note = () => openLetter.peek() ?? (listTop.current = scrollY);
    addEventListener('scroll', note, { passive: true });
    return () => removeEventListener('scroll', note);
  }, [screen, isReading]);
}

export function View() {
  useEffect(() => void startApp(), []);
  // Runs again whenever a signal that `promptForPassword` read on its last run changes.
  useSignalEffect(promptForPassword);
  useScrollMemory();
  // A tab the person may not see, such as `services` without hosting, falls back to the inbox
  // screen.
  const Screen = SCREENS[isPageAllowed(tab.value) ? tab.value : 'email'];
  const isPhone = isPhoneLayout.value;
  return (
    <div class={classNames('mail-app', isPhone && 'is-phone')}>
      {isPhone && navOpen.value && (
        <div class="mail-scrim" aria-hidden="true" onClick={() => (navOpen.value = false)} />
      )}
      {(!isPhone || navOpen.value) && <Rail />}
      <div class="mail-column">
        <TopBar />
        <main class="mail-main">
          <AlertBanners />
          <AlertStrip />
          <Screen />
        </main>
      </div>
      {tab.value === 'email' && <ComposeDock />}
      <AttachmentHost />
      {isPhone && <TabBar />}
    </div>
  );
}
