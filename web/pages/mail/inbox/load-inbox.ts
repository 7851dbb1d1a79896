import { batch } from '@preact/signals';
import { sameMailbox } from '#contract/mail/account.ts';
import { INBOX, isInboxFolderName, type MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { type Failure, type Result, succeed } from '#core/requests/request.ts';
import { notePrefs } from '../accounts/mailboxes.ts';
import { markImapConnected } from '../accounts/seats.ts';
import { type ListContent, recallFolderList, rememberFolderList } from '../cache/device-cache.ts';
import { prefetchLetters, prefetchOtherInboxes } from '../cache/fetch-ahead.ts';
import { writeInboxSnapshot } from '../cache/inbox-snapshot.ts';
import { heedRefusal, isPaused, liftPause } from '../live/login-pause.ts';
import { errorActions, setError, shownError } from '../session/banner.ts';
import { errorCode, failWith, mailCall } from '../session/mail-call.ts';
import { me, sessionSignal } from '../session/mail-session.ts';
import { standardFolders } from './folder-model.ts';
import {
  activeFolder,
  clearSelection,
  currentPlace,
  customFolders,
  folders,
  inboxFetched,
  inboxLoading,
  isOnScreen,
  LIST_PAGE,
  listLimit,
  listTotal,
  mailFilter,
  messages,
  openLetter,
  openMailbox,
  selectedUids,
} from './inbox-state.ts';
import { reconcileInboxUnseen } from './unread-count.ts';

interface LoadOptions {
  /** Leaves the alert strip alone, whatever comes of the load. */
  keepError?: boolean;
  /** Skips the folders and their counts. */
  messagesOnly?: boolean;
  /** Nobody is waiting for it, so nothing shows that it is under way. */
  live?: boolean;
}

export const isLoadingOlder = sessionSignal(false);
/** The last list that came from the server, for the alerts to follow. */
export const loadedList = sessionSignal<{ place: MailPlace; rows: MailMessage[] } | undefined>(undefined);

let loadGeneration = 0;

export const shownList = (): ListContent => ({
  messages: messages.value,
  folders: folders.value,
  customFolders: customFolders.value,
});

/** Brings the device's copies in line with the list on screen. */
export function rememberShownList(): void {
  rememberFolderList(currentPlace(), shownList());
  writeInboxSnapshot(currentPlace(), shownList());
}

async function requestList(
  place: MailPlace,
  { messagesOnly }: LoadOptions,
): Promise<Result<ListContent & { total?: number }>> {
  const limit = listLimit.value > LIST_PAGE ? listLimit.value : undefined;
  const [listed, filed] = await Promise.all([
    mailCall('GET /mail/messenger/messages', { query: { ...place, limit } }),
    messagesOnly ? undefined : mailCall('GET /mail/messenger/folders', { query: { mailbox: place.mailbox } }),
  ]);
  if (!listed.ok) return listed;
  if (filed && !filed.ok) return filed;
  const known = filed?.data ?? shownList();
  if (!Array.isArray(listed.data.messages) || !Array.isArray(known.folders)) return failWith('request_failed');
  // Hosts spell the inbox as they like, and take any spelling of it.
  const rows = known.folders.map((row) => (isInboxFolderName(row.name) ? { ...row, name: INBOX } : row));
  return succeed({ ...listed.data, folders: rows, customFolders: known.customFolders ?? [] });
}

function showFailure({ mailbox }: MailPlace, failure: Failure, { keepError }: LoadOptions): void {
  const wantsPassword = errorCode(failure) === 'mailbox_password_required';
  if (wantsPassword) {
    markImapConnected(mailbox, false);
    showList(undefined);
    folders.value = customFolders.value = [];
  }
  heedRefusal(mailbox, failure);
  if (wantsPassword || !keepError) setError(failure);
}

function showList(list: ListContent | undefined): void {
  messages.value = list?.messages ?? [];
  inboxFetched.value = list !== undefined;
  selectedUids.value = selectedUids.value.filter((uid) => list?.messages.some((row) => row.uid === uid));
}

/** Reads the folder on screen again. What is drawn stays until the reply is there. */
export async function loadInbox(options: LoadOptions = {}): Promise<void> {
  const place = currentPlace();
  if (!place.mailbox) return;
  const generation = ++loadGeneration;
  const before = messages.value;
  const wasPaused = isPaused(place.mailbox);
  inboxLoading.value = !options.live;
  const result = await requestList(place, options);
  if (generation !== loadGeneration || !isOnScreen(place)) return;
  // The list was changed meanwhile, and this reply may be from before the change.
  if (result.ok && messages.value !== before) return loadInbox(options);

  batch(() => {
    inboxLoading.value = false;
    if (!result.ok) return showFailure(place, result, options);
    showList(result.data);
    folders.value = result.data.folders;
    customFolders.value = result.data.customFolders;
    listTotal.value = result.data.total;
    reconcileInboxUnseen();
    // A reply that was on its way when the password was refused says nothing about it.
    const isRefusedSince = !wasPaused && isPaused(place.mailbox);
    const isSettled = errorActions().some((action) => action === 'password' || action === 'resume');
    if (!options.keepError && !isRefusedSince && isSettled) shownError.value = '';
  });
  if (!result.ok) return;

  // The password has been mended elsewhere.
  if (wasPaused) liftPause(place.mailbox);
  rememberShownList();
  loadedList.value = { place, rows: result.data.messages };
  if (!sameMailbox(me.value?.prefs?.lastMailbox, place.mailbox)) notePrefs({ lastMailbox: place.mailbox });
  prefetchLetters(place, result.data.messages);
  void prefetchOtherInboxes(place.mailbox);
}

function turnTo(place: MailPlace): void {
  const known = recallFolderList(place);
  if (!sameMailbox(place.mailbox, openMailbox.value)) {
    // Without the other mailbox's own list, which is on its way, the usual folders stay.
    folders.value = known?.folders.length ? known.folders : standardFolders(folders.value);
    customFolders.value = known?.customFolders ?? [];
    if (errorActions().length > 0) shownError.value = '';
  }
  openMailbox.value = place.mailbox;
  activeFolder.value = place.folder;
  listLimit.value = LIST_PAGE;
  listTotal.value = undefined;
  inboxLoading.value = false;
  // A filter of the old folder would hide mail of the new one.
  mailFilter.value = 'all';
  showList(known);
}

/** Draws what is known of a folder at once, then asks the server. An empty mailbox leaves the list empty. */
export function showMailboxFolder(mailbox: string, folder = INBOX): Promise<void> {
  batch(() => {
    openLetter.value = undefined;
    clearSelection();
    if (!isOnScreen({ mailbox, folder })) turnTo({ mailbox, folder });
  });
  return loadInbox();
}

export const listHasMore = () => (listTotal.value ?? 0) > messages.value.length;

export async function loadOlderMessages(limit = LIST_PAGE): Promise<void> {
  if (isLoadingOlder.value || !listHasMore()) return;
  const [place, generation] = [currentPlace(), loadGeneration];
  // Not the window's size: after letters have left the list, that would skip as many older ones.
  const offset = messages.value.length;
  isLoadingOlder.value = true;
  const result = await mailCall('GET /mail/messenger/messages', { query: { ...place, offset, limit } });
  isLoadingOlder.value = false;
  if (!isOnScreen(place)) return;
  if (!result.ok) return setError(result);

  const held = new Set(messages.value.map(({ uid }) => uid));
  batch(() => {
    messages.value = [...messages.value, ...(result.data.messages ?? []).filter(({ uid }) => !held.has(uid))];
    listLimit.value = Math.max(offset + LIST_PAGE, messages.value.length);
    listTotal.value = result.data.total ?? listTotal.value;
  });
  rememberShownList();
  // The newer part was read again meanwhile, and letters may have slipped between the two.
  if (generation !== loadGeneration) void loadInbox({ keepError: true, live: true });
}
