// What the server has agreed to, applied to the folder that it was asked for: on screen, or only remembered by now.
import { batch } from '@preact/signals';
import { sameMailbox } from '#contract/mail/account.ts';
import { type FolderRow, type MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { recallFolderList, rememberFolderList } from '../cache/device-cache.ts';
import {
  clearSelection,
  folders,
  inboxFetched,
  isOnScreen,
  listTotal,
  messages,
  openLetter,
  openMailbox,
} from './inbox-state.ts';
import { rememberShownList, shownList } from './load-inbox.ts';
import { countUnseen, sameFlagSet } from './unread-rules.ts';

/**
 * Applies `change` to the list of a place, then carries the result into the unread counts and the
 * remembered copy. `change` must return the same object for a row it leaves alone, because rows
 * are compared by identity.
 */
function changeList(place: MailPlace, change: (rows: MailMessage[]) => MailMessage[]): void {
  const list = isOnScreen(place) ? shownList() : recallFolderList(place);
  // A folder that is neither shown nor remembered has nothing to correct.
  if (!list) return;
  const rows = change(list.messages);
  if (rows.length === list.messages.length && rows.every((row, index) => row === list.messages[index])) return;
  // The list may hold only part of the folder, so the count is shifted, not replaced. If 5 loaded
  // letters were unseen and 3 still are, the delta is -2 and a folder count of 12 becomes 10.
  const delta = countUnseen(rows) - countUnseen(list.messages);
  const recount = (counted: FolderRow[]) =>
    counted.map((row) =>
      row.name === place.folder ? { ...row, unseen: Math.max(0, (row.unseen ?? 0) + delta) } : row,
    );

  // The folder counts on screen belong to the mailbox, so they change even when another of its
  // folders is open.
  if (sameMailbox(place.mailbox, openMailbox.value)) folders.value = recount(folders.value);
  if (isOnScreen(place)) {
    messages.value = rows;
    if (inboxFetched.value) rememberShownList();
  } else {
    rememberFolderList(place, { messages: rows, folders: recount(list.folders), customFolders: list.customFolders });
  }
}

/**
 * Undefined flags fall back to the row's own, which returns the row itself and so counts as no
 * change.
 */
const withFlags = (row: MailMessage, flags = row.flags) => (sameFlagSet(row.flags, flags) ? row : { ...row, flags });

export function changeFlagsLocally(place: MailPlace, uids: number[], change: (flags: string[]) => string[]): void {
  const wanted = new Set(uids);
  const reflag = (row: MailMessage) => (wanted.has(row.uid) ? withFlags(row, change(row.flags ?? [])) : row);
  // The open letter is held apart from the list and needs the same change. The batch lets readers
  // see both at once.
  batch(() => {
    changeList(place, (rows) => rows.map(reflag));
    if (openLetter.value && isOnScreen(place)) openLetter.value = reflag(openLetter.value);
  });
}

/** Puts the rows that the list on screen lacks in front of it, and gives the others their flags. Answers how many were new. */
export function takeInNewest(place: MailPlace, newest: MailMessage[]): number {
  const held = new Set(messages.value.map(({ uid }) => uid));
  const arrived = newest.filter(({ uid }) => !held.has(uid));
  // A row that is not among the newest finds no flags here and stays as it is.
  const reflag = (row: MailMessage) => withFlags(row, newest.find(({ uid }) => uid === row.uid)?.flags);
  batch(() => {
    changeList(place, (rows) => [...arrived, ...rows.map(reflag)]);
    if (openLetter.value) openLetter.value = reflag(openLetter.value);
  });
  return arrived.length;
}

export function removeMessagesLocally(place: MailPlace, uids: number[]): void {
  const gone = new Set(uids);
  // Counted before the rows go, since afterwards it would be 0. Of four uids with three in the
  // list, a total of 120 becomes 117.
  const listed = messages.value.filter(({ uid }) => gone.has(uid)).length;
  batch(() => {
    changeList(place, (rows) => rows.filter(({ uid }) => !gone.has(uid)));
    // The total, the open letter and the selection belong to the folder on screen, so a removal
    // elsewhere leaves them alone.
    if (!isOnScreen(place)) return;
    if (listTotal.value !== undefined) listTotal.value = Math.max(0, listTotal.value - listed);
    if (gone.has(openLetter.value?.uid ?? 0)) openLetter.value = undefined;
    clearSelection();
  });
}
