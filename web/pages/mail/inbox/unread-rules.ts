import {
  type FlagEvent,
  type FolderRow,
  isInboxFolderName,
  isSeen,
  type MailMessage,
  patchFlags,
} from '#contract/mail/letter.ts';

export const isInboxRow = ({ name, specialUse = '' }: FolderRow) =>
  isInboxFolderName(name) || isInboxFolderName(specialUse);

export const countUnseen = (letters: MailMessage[]) => letters.filter((letter) => !isSeen(letter)).length;

export function sameFlagSet(one: string[] = [], other: string[] = []): boolean {
  const [left, right] = [one, other].map((flags) =>
    flags
      .map((flag) => flag.toLowerCase())
      .toSorted()
      .join(' '),
  );
  return left === right;
}

export const uidsOf = ({ uid, uids = [] }: FlagEvent) => (uid ? [...uids, uid] : uids).map(Number);

export function flagsAfter(held: string[], { flags = [], add = flags, remove }: FlagEvent): string[] {
  return remove ? patchFlags(held, { add, remove }) : add;
}

/**
 * The inbox's unread count. The server's figure lags, so the list on screen overrules it when that list
 * is the inbox and is all read, or holds every unread letter.
 */
export function count(folders: FolderRow[], letters: MailMessage[], folder: string, { unseenComplete = false } = {}) {
  const status = Math.max(0, ...folders.filter(isInboxRow).map(({ unseen = 0 }) => unseen));
  if (!isInboxFolderName(folder) || letters.length === 0) return status;
  const listed = countUnseen(letters);
  return listed === 0 || unseenComplete ? listed : Math.max(status, listed);
}
