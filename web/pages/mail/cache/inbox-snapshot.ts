// The lists of this browsing session, which can be read at once, before the device's database has answered.
import { DAY_MS } from '#contract/durations.ts';
import { isInboxFolderName } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { type FolderList, type ListContent, rememberedLists, restoreFolderList } from './device-cache.ts';
import { INBOX_SNAPSHOT_KEY } from './device-storage.ts';

interface InboxSnapshot extends FolderList {
  version: number;
  /** By mailbox, then by folder. */
  boxes?: Record<string, Record<string, ListContent & { fetchedAt?: number }>>;
}

export function writeInboxSnapshot(place: MailPlace, content: ListContent): void {
  const boxes: InboxSnapshot['boxes'] = {};
  for (const { mailbox, folder, ...list } of rememberedLists()) boxes[mailbox] = { ...boxes[mailbox], [folder]: list };
  const snapshot: InboxSnapshot = { version: 2, ...place, ...content, boxes, fetchedAt: Date.now() };
  try {
    sessionStorage.setItem(INBOX_SNAPSHOT_KEY, JSON.stringify(snapshot));
  } catch {
    // Storage is full or blocked, and the database has the lists anyway.
  }
}

function readSnapshot(): InboxSnapshot | undefined {
  try {
    const snapshot: InboxSnapshot = JSON.parse(sessionStorage.getItem(INBOX_SNAPSHOT_KEY) ?? '');
    const isWarm = snapshot.messages.length > 0 || isInboxFolderName(snapshot.folder);
    const isUsable =
      snapshot.mailbox.trim() && snapshot.folders.length > 0 && Date.now() - snapshot.fetchedAt <= DAY_MS;
    return isWarm && isUsable ? snapshot : undefined;
  } catch {
    return undefined;
  }
}

/** Takes the snapshot's lists into memory, and answers the mailbox that was on screen. */
export function restoreInboxSnapshot(): string | undefined {
  const snapshot = readSnapshot();
  if (!snapshot) return undefined;
  const { boxes, version: _version, ...shown } = snapshot;
  if (!boxes) restoreFolderList(shown);
  for (const [mailbox, box] of Object.entries(boxes ?? {})) {
    for (const [folder, list] of Object.entries(box))
      restoreFolderList({ fetchedAt: shown.fetchedAt, ...list, mailbox, folder });
  }
  return shown.mailbox;
}
