/*
 * Shows the session's current error, or else its success notice, above the screen. The error's
 * actions decide which buttons come with it, and each button starts a repair: reconnecting, asking
 * for the password, opening the hosting page or loading again. Everything is read from signals
 * while drawing, so the strip follows them without state of its own.
 */
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { setMailboxDisconnected } from '../accounts/connection.ts';
import { askForPassword } from '../accounts/mailbox-actions.ts';
import { currentMailbox, homeState } from '../accounts/mailboxes.ts';
import { inboxLoading, openMailbox } from '../inbox/inbox-state.ts';
import { loadInbox, showMailboxFolder } from '../inbox/load-inbox.ts';
import { loadRoleHome, showHosting } from '../services/hosting.ts';
import { clearAlert, errorActions, shownError, shownNotice } from '../session/banner.ts';
import { friendlyError } from '../session/error-texts.ts';
import { goToTab } from './navigation.ts';
import { tab } from './view-state.ts';

/** Reads again whatever the screen shows. */
export async function retryLoad(): Promise<void> {
  // Cleared before the loads start, so that an error they report themselves is not wiped.
  clearAlert();
  // On the Mail tab the services are read again only if their last load failed. This is awaited
  // first, so `currentMailbox()` below is asked after that load has ended.
  if (tab.value !== 'email' || homeState.value === 'failed') await loadRoleHome();
  // With a mailbox open its list is reloaded, and otherwise the current mailbox is opened. Away
  // from the Mail tab `keepError` is set, as the services were read just before and may have
  // reported an error.
  await (openMailbox.value ? loadInbox({ keepError: tab.value !== 'email' }) : showMailboxFolder(currentMailbox()));
}

/**
 * Each entry is a button or `false`, and the filter drops the latter, so the order here is the
 * order on screen. With the actions `host` and `retry`, and hosting shown, the result is
 * "Reconnect mailbox", "Open hosting" and the reload of services.
 */
function errorButtons(): { label: string; run: () => unknown }[] {
  const actions = new Set(errorActions());
  const mailbox = currentMailbox();
  const isHost = actions.has('host');
  const connect = actions.has('wrongpw')
    ? lang('Enter the correct password', 'Weka nenosiri sahihi')
    : lang('Connect mailbox', 'Unganisha sanduku');
  return [
    actions.has('resume') && {
      label: lang('Reconnect', 'Unganisha tena'),
      run: () => setMailboxDisconnected(mailbox, false),
    },
    (actions.has('password') || isHost) && {
      label: isHost ? lang('Reconnect mailbox', 'Unganisha sanduku tena') : connect,
      run: () => void askForPassword(mailbox),
    },
    isHost && showHosting() && { label: lang('Open hosting', 'Fungua hosting'), run: () => goToTab('services') },
    actions.has('retry') && {
      label: isHost ? lang('Reload services', 'Pakia huduma upya') : WORDS.retry(),
      run: retryLoad,
    },
  ].filter((button) => button !== false);
}

/**
 * The status region stays in the page even when it is empty, because screen readers announce
 * changes within a live region more reliably than a region that arrives already filled. A notice
 * waits for as long as an error is shown.
 */
export function AlertStrip() {
  // A mailbox that is about to open must not flash a call for its password.
  const error = inboxLoading.value && errorActions().includes('password') ? '' : shownError.value;
  const buttons = errorButtons().map(({ label, run }) => (
    <Button size="small" onClick={run}>
      {label}
    </Button>
  ));
  return (
    <>
      {error && (
        <div class="mail-error">
          <Notice tone="danger" actions={buttons.length > 0 && buttons} onDismiss={clearAlert}>
            {friendlyError(error)}
          </Notice>
        </div>
      )}
      <div class="mail-notice" role="status">
        {!error && shownNotice.value && (
          <Notice tone="success" onDismiss={clearAlert}>
            {shownNotice.value}
          </Notice>
        )}
      </div>
    </>
  );
}
