/*
 * Brings the page from loading to a usable inbox: what the device kept comes first, then the
 * server's lists, then the sheets and letters that were left unfinished. The order matters, as the
 * later steps read what the earlier ones have set. The password prompt runs apart from this, as an
 * effect, and remembers in a module variable which mailbox it has already asked about.
 */
import { sameMailbox } from '#contract/mail/account.ts';
import { askForPassword } from '../accounts/mailbox-actions.ts';
import { homeState, isDisconnectedMailbox, mailboxList, preferredMailbox } from '../accounts/mailboxes.ts';
import { resumePasswordSheet } from '../accounts/password-sheet.tsx';
import { revealSeededPassword } from '../accounts/reveal-sheet.tsx';
import { needsPassword } from '../accounts/seats.ts';
import { startWatching } from '../alerts/alert-settings.ts';
import { flushQueuedAlertOpen } from '../alerts/open-alert.ts';
import { loadDeviceMailCache } from '../cache/device-cache.ts';
import { restoreInboxSnapshot } from '../cache/inbox-snapshot.ts';
import { parkedDrafts, resumeLetters } from '../compose/compose-draft.ts';
import { openCompose } from '../compose/open-compose.ts';
import { inboxLoading, openMailbox } from '../inbox/inbox-state.ts';
import { loadedList, showMailboxFolder } from '../inbox/load-inbox.ts';
import { loadRoleHome } from '../services/hosting.ts';
import { errorActions } from '../session/banner.ts';
import { isInApp, me, onSessionEnd, seededMailbox } from '../session/mail-session.ts';
import { offerInstallIfLinked } from '../sign-in/install-offer.tsx';
import { hasOpenSheet } from './sheets.ts';
import { tab } from './view-state.ts';

let promptedMailbox = '';
// Lets the next session be asked about the same mailbox again.
onSessionEnd(() => (promptedMailbox = ''));

/** Opens the password sheet unasked, once for a mailbox, when an attempt on its inbox has ended for want of it. */
export function promptForPassword(): void {
  const mailbox = openMailbox.value;
  // Once that mailbox no longer needs a password it is forgotten, so losing the password later
  // brings a new prompt.
  if (!needsPassword(promptedMailbox)) promptedMailbox = '';
  // An open sheet only puts the prompt off: `hasOpenSheet` reads a signal, so the effect runs
  // again when the sheets change.
  if (!mailbox || tab.value !== 'email' || inboxLoading.value || hasOpenSheet() || isDisconnectedMailbox(mailbox))
    return;
  if (sameMailbox(mailbox, promptedMailbox) || !errorActions().includes('password') || !needsPassword(mailbox)) return;
  // Set before the sheet opens. Closing the sheet runs the effect again, and without this note it
  // would open at once anew.
  promptedMailbox = mailbox;
  void askForPassword(mailbox);
}

/** Draws the last inbox from the device at once, while the server is asked for it and for the person's services. */
export async function startApp(): Promise<void> {
  offerInstallIfLinked();
  const lastShown = restoreInboxSnapshot();
  // With nothing restored, the device's cache is awaited before the first folder is shown.
  // Otherwise it loads beside the requests below.
  if (!lastShown) await loadDeviceMailCache();
  void startWatching();
  await flushQueuedAlertOpen();
  // A mailbox that has been disconnected is not opened again, even if it was the last one shown.
  const first = lastShown && !isDisconnectedMailbox(lastShown) ? lastShown : preferredMailbox();
  // The first folder is shown only if no mailbox is open by now, so one that a queued alert has
  // opened stays.
  await Promise.all([
    openMailbox.value || showMailboxFolder(first),
    loadRoleHome(),
    lastShown && loadDeviceMailCache(),
  ]);
  // The person may no longer be in the app after these waits, and what follows is for a running
  // session.
  if (!isInApp.value) return;

  // The list of its service may have failed, while the mailbox itself has opened.
  const isServed = sameMailbox(loadedList.value?.place.mailbox, openMailbox.value);
  // A mailbox absent from the list still counts as known if its letters were loaded, or if the
  // services failed to load and the list proves nothing. Failing all three, the preferred mailbox
  // is shown instead.
  const isStillKnown =
    isServed ||
    homeState.value === 'failed' ||
    mailboxList.value.some((known) => sameMailbox(known, openMailbox.value));
  if (!openMailbox.value || !isStillKnown) await showMailboxFolder(preferredMailbox());
  resumePasswordSheet();
  await resumeLetters(me.value?.user.email);
  // Read after `resumeLetters` has ended. Only the last parked letter is opened, and only if no
  // sheet, such as the password sheet, is open.
  const letter = parkedDrafts.value.at(-1);
  if (letter && !hasOpenSheet()) void openCompose(letter);
  // Undefined means there is nothing to reveal; any other falsy value stands for the preferred
  // mailbox.
  if (seededMailbox.value !== undefined) await revealSeededPassword(seededMailbox.value || preferredMailbox());
}
