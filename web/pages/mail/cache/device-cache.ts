// Folder lists and letters that have been fetched: in memory, and in a database that outlives the page.
import { type DBSchema, type IDBPDatabase, openDB } from 'idb';
import { mailboxKey } from '#contract/mail/account.ts';
import type { FolderRow, MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { mailToken, onSessionEnd, sessionGeneration } from '../session/mail-session.ts';
import { DEVICE_MAIL_DB } from './device-storage.ts';

const LETTER_CACHE_MAX = 300;

export interface ListContent {
  messages: MailMessage[];
  /** Empty in a list that was only fetched ahead. */
  folders: FolderRow[];
  customFolders: FolderRow[];
}

export interface FolderList extends MailPlace, ListContent {
  fetchedAt: number;
}

interface MailStores extends DBSchema {
  folders: { key: string; value: FolderList & { key: string } };
  letters: { key: string; value: MailPlace & { key: string; uid: number; message: MailMessage; savedAt: number } };
}

const lists = new Map<string, FolderList>();
/** The letter stored longest ago comes first. */
const letters = new Map<string, MailMessage>();
/**
 * The promise is kept rather than the connection, so calls made while the database is opening
 * share one attempt.
 */
let database: Promise<IDBPDatabase<MailStores>> | undefined;

/**
 * The line break keeps the parts apart; without it, `a` with `bc` and `ab` with `c` would share a
 * key.
 */
const listKey = ({ mailbox, folder }: MailPlace) => `${mailboxKey(mailbox)}\n${folder}`;
export const letterKey = (place: MailPlace, uid: number) => `${listKey(place)}\n${uid}`;

async function openDatabase() {
  // `upgrade` runs only when the version rises, so a change to the stores needs a higher number as
  // well as steps for databases that already exist.
  const opened = await openDB<MailStores>(DEVICE_MAIL_DB, 1, {
    upgrade(created) {
      created.createObjectStore('folders', { keyPath: 'key' });
      created.createObjectStore('letters', { keyPath: 'key' });
    },
    // A sign-out, in this window or another, deletes the database.
    blocking: () => opened.close(),
  });
  return opened;
}

/** Without a database the page works from the server, so no failure reaches the person. */
async function onDevice<Value>(work: (stores: IDBPDatabase<MailStores>) => Promise<Value>): Promise<Value | undefined> {
  // Without a session nothing is read from the device or written to it.
  if (!mailToken.peek()) return undefined;
  database ??= openDatabase();
  return database.then(work).catch(() => undefined);
}

export const recallFolderList = (place: MailPlace) => lists.get(listKey(place));
export const rememberedLists = () => [...lists.values()];

/**
 * Memory is updated at once, so a recall right after this call finds the list. The write to the
 * database is not awaited.
 */
export function rememberFolderList(place: MailPlace, content: ListContent): void {
  const key = listKey(place);
  const list = { ...content, mailbox: mailboxKey(place.mailbox), folder: place.folder, fetchedAt: Date.now() };
  lists.set(key, list);
  void onDevice((stores) => stores.put('folders', { ...list, key }));
}

/** Takes a kept list into memory, unless memory holds one that is as new. */
export function restoreFolderList(list: FolderList): void {
  // No list in memory counts as -1, so any kept one is taken. With equal times the one in memory
  // stays.
  if ((recallFolderList(list)?.fetchedAt ?? -1) < list.fetchedAt) lists.set(listKey(list), list);
}

export const getCachedLetter = (place: MailPlace, uid: number) => letters.get(letterKey(place, uid));

/**
 * Leaves out the pending mark and the contents of attachments, so a cached letter carries the
 * details of its files but not their bytes.
 */
function withoutFiles({ bodyPending: _pending, ...letter }: MailMessage): MailMessage {
  return { ...letter, attachments: letter.attachments?.map(({ content: _content, ...file }) => file) };
}

export function putCachedLetter(place: MailPlace, uid: number, letter: MailMessage): void {
  const key = letterKey(place, uid);
  const message = withoutFiles(letter);
  // A `Map` leaves a key that is set again in its old position. Deleting it first moves the letter
  // to the end, which keeps the order that the eviction below relies on.
  letters.delete(key);
  letters.set(key, message);
  const row = { key, mailbox: mailboxKey(place.mailbox), folder: place.folder, uid, message, savedAt: Date.now() };
  void onDevice((stores) => stores.put('letters', row));

  // With 302 letters the slice holds the first two, and with 300 or fewer it is empty. Each letter
  // evicted leaves the database as well.
  for (const oldest of [...letters.keys()].slice(0, -LETTER_CACHE_MAX)) {
    letters.delete(oldest);
    void onDevice((stores) => stores.delete('letters', oldest));
  }
}

export async function loadDeviceMailCache(): Promise<void> {
  const generation = sessionGeneration();
  const kept = await onDevice((stores) => Promise.all([stores.getAll('folders'), stores.getAll('letters')]));
  // The session may have ended during the read, and its mail must not enter the memory of the next
  // one.
  if (!kept || generation !== sessionGeneration()) return;
  const [keptLists, keptLetters] = kept;
  for (const list of keptLists) restoreFolderList(list);
  // Sorted from oldest to newest, so that the slice keeps the latest and they enter the map in the
  // order of eviction.
  const newest = keptLetters.toSorted((one, other) => one.savedAt - other.savedAt).slice(-LETTER_CACHE_MAX);
  for (const { key, message } of newest) letters.set(key, message);
}

// The connection is only forgotten here; its `blocking` handler closes it when a deletion asks for
// that.
onSessionEnd(() => {
  lists.clear();
  letters.clear();
  database = undefined;
});
