// Opens what a notice or a link names. Before sign-in it waits, and outlasts a reload of the tab.
import { type AlertTarget, normalizeAlertOpen, OPEN_MESSAGE, parseOpenSearch } from '#contract/mail/alert-target.ts';
import { writeForTab } from '#core/storage/storage.ts';
import { goToMail } from '../frame/navigation.ts';
import { openMessageUid } from '../reader/open-letter.ts';
import { isInApp } from '../session/mail-session.ts';
import { consumeOpenTarget, listenForOpen } from '../shell/shell-notices.ts';

const WAITING_KEY = 'vexla_mail_alert_open';

let queuedAlertOpen: AlertTarget | undefined;

export async function openMailFromAlert(raw: unknown): Promise<void> {
  const target = normalizeAlertOpen(raw);
  const { mailbox, folder, uid } = target;
  if (!mailbox) return;
  // A target without a uid, or with uid 0, opens the folder instead of a letter.
  if (isInApp.peek()) return uid ? openMessageUid(uid, { mailbox, folder }) : goToMail(mailbox, folder);
  // Kept in memory for this page and in the tab's storage for a reload; the flush empties both.
  queuedAlertOpen = target;
  writeForTab(WAITING_KEY, JSON.stringify(target));
}

function takeFromAddress(): AlertTarget {
  const address = new URL(location.href);
  const target = parseOpenSearch(address.search);
  for (const key of ['openMailbox', 'mailbox', 'folder', 'uid']) address.searchParams.delete(key);
  // Replacing the history entry stops a reload from opening the same target again and adds no step
  // to the back button. An address that names no mailbox is left untouched.
  if (target.mailbox) history.replaceState(null, '', address);
  return target;
}

function takeFromTab(): AlertTarget | undefined {
  try {
    return normalizeAlertOpen(JSON.parse(sessionStorage.getItem(WAITING_KEY) ?? 'null'));
  } catch {
    return undefined;
  } finally {
    // Runs after the value has been read and also when parsing fails, so a broken entry is not met
    // again.
    writeForTab(WAITING_KEY, null);
  }
}

/** Every source is emptied, and the first target opens. It does not wait for the letter. */
export async function flushQueuedAlertOpen(): Promise<void> {
  // The order is the priority: the shell's target, then memory, the address and the tab. Memory is
  // read after the await, so a target queued in the meantime is included.
  const waiting = [await consumeOpenTarget(), queuedAlertOpen, takeFromAddress(), takeFromTab()];
  // Must be cleared before opening, because openMailFromAlert queues the target afresh if the
  // person is still not signed in.
  queuedAlertOpen = undefined;
  void openMailFromAlert(waiting.find((target) => target?.mailbox));
}

export function bindAlertOpenListeners(): void {
  // The first callback opens the target it is given; the second only signals that something waits,
  // and does nothing before sign-in because the queue is kept until then.
  void listenForOpen(
    (target) => void openMailFromAlert(target),
    () => void (isInApp.peek() && flushQueuedAlertOpen()),
  );
  navigator.serviceWorker?.addEventListener('message', ({ data }) => {
    // Other messages from the worker share this channel, so only the agreed type is acted on.
    if (data?.type === OPEN_MESSAGE) void openMailFromAlert(data);
  });
}
