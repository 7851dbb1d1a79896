/*
 * Decides which newly listed letters deserve an alert, and delivers it as a notice, a sound or
 * both. Letters enter through observeMessages, which compares them with the folder's cursor, moves
 * the cursor on and passes the rest to announce. That weighs focus, muting and push delivery, then
 * sends each notice through the browser or the app. A sent letter has only a sound.
 */
import { sameMailbox } from '#contract/mail/account.ts';
import { normalizeAlertOpen } from '#contract/mail/alert-target.ts';
import { isInboxFolderName, isSeen, type MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { tab } from '../frame/view-state.ts';
import { activeFolder, openMailbox } from '../inbox/inbox-state.ts';
import { isInApp } from '../session/mail-session.ts';
import { isAppActive, isPushReady } from '../shell/background-delivery.ts';
import { askShell, isInShell } from '../shell/mail-shell.ts';
import { playSentCue, showIncoming } from '../shell/shell-notices.ts';
import { webPermission } from '../shell/shell-permission.ts';
import {
  deliveryPlan,
  type IncomingAlert,
  incomingNotificationCopy,
  messagesAboveUid,
  noticeTag,
} from './alert-rules.ts';
import { isMuted, permission } from './alert-settings.ts';
import { advanceCursor, cursorOf, syncRemoteCursors } from './cursors.ts';
import { openMailFromAlert } from './open-alert.ts';
import { playTone } from './tones.ts';

/** After a week away, the newest few say enough. */
const MOST_AT_ONCE = 5;
const PULSE_MS = 80;

function showWindowNotification(title: string, options: NotificationOptions): void {
  // The target reaches the click handler through the closure, so the notification itself carries
  // no data.
  const notification = new Notification(title, { ...options, data: undefined });
  notification.addEventListener('click', () => {
    focus();
    notification.close();
    void openMailFromAlert(options.data);
  });
}

async function showWebNotification(alert: IncomingAlert): Promise<void> {
  if (webPermission() !== 'granted') return;
  const { title, body } = incomingNotificationCopy(alert);
  const options = {
    body,
    icon: '/mail/icons/mail-192.png',
    tag: noticeTag(alert, 'incoming'),
    renotify: true,
    silent: true,
    data: normalizeAlertOpen(alert),
  };
  const workers = navigator.serviceWorker;
  // showNotification resolves to undefined, so true is returned in its place to mark success. The
  // line below can then tell a delivered notice from a failed one and fall back to a window
  // notification. It also checks for a controller first, because ready may wait forever where no
  // worker is registered.
  const byWorker = () => workers.ready.then((worker) => worker.showNotification(title, options)).then(() => true);
  if (!workers?.controller || !(await askShell(byWorker))) await askShell(() => showWindowNotification(title, options));
}

export async function showNotice(alert: IncomingAlert): Promise<void> {
  if (!isInShell()) await showWebNotification(alert);
  else if (permission.peek() !== 'denied') await showIncoming(alert);
}

function announce(place: MailPlace, letters: MailMessage[]): void {
  const appActive = isAppActive.peek();
  const { notify, sound } = deliveryPlan({
    muted: isMuted.peek(),
    isFacing: !document.hidden && document.hasFocus() && appActive !== false,
    appActive,
    pushOwnsShade: isPushReady(),
    viewingMailbox:
      tab.peek() === 'email' &&
      sameMailbox(place.mailbox, openMailbox.peek()) &&
      isInboxFolderName(activeFolder.peek()),
  });
  // Each letter gets its own notice, but the sound below plays once for the whole batch.
  if (notify) for (const { uid, from, subject } of letters) void showNotice({ ...place, uid, from, subject });
  if (!sound) return;
  void askShell(() => playTone('incoming'));
  if (isInShell()) navigator.vibrate?.(PULSE_MS);
}

/**
 * Announces the unread letters above the folder's cursor, and moves it. A folder seen for the first time
 * only sets its cursor, as does any folder but the inbox.
 */
export async function observeMessages(place: MailPlace, letters: MailMessage[], { seedOnly = false } = {}) {
  // A function because it is run again after the sync, which may have raised the cursor. With
  // letters 11, 12 and 13 and a cursor of 10, a remote cursor of 12 leaves only 13. A folder
  // without a cursor compares with Infinity, so nothing in it is new.
  const unannounced = () => messagesAboveUid(letters, cursorOf(place) ?? Infinity).filter((letter) => !isSeen(letter));
  const mayAnnounce = !seedOnly && isInboxFolderName(place.folder) && unannounced().length > 0;
  if (mayAnnounce) await syncRemoteCursors();
  // The session may have ended during the wait, and the cursor must then stay where it was.
  if (!isInApp.peek()) return;

  const fresh = mayAnnounce ? unannounced() : [];
  // The fresh letters are picked before this, since nothing would lie above the moved cursor. An
  // empty new folder gets 0, so its first letter will count as new.
  advanceCursor(place, Math.max(0, ...letters.map(({ uid }) => uid)));
  // The letters run from oldest to newest, so the slice keeps the newest five. Older ones are
  // passed by the cursor without a notice.
  if (fresh.length > 0) announce(place, fresh.slice(-MOST_AT_ONCE));
}

export async function notifySent(): Promise<void> {
  if (!isMuted.peek() && !(await playSentCue())) await askShell(() => playTone('sent'));
}
