// The letters of the mail host's sandbox.
import { randomUUID } from 'node:crypto';
import { now } from '#contract/clock.ts';
import { mailboxKey } from '#contract/mail/account.ts';
import { type FlagPatch, INBOX, isSeen, type MailMessage, patchFlags } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { folderOf, hostMailboxes, takeUids, tellWatchers } from './mailboxes.ts';
import { OUTSIDE } from './provider.ts';

type Headers = 'messageId' | 'inReplyTo' | 'references' | 'subject' | 'from' | 'to' | 'cc' | 'replyTo' | 'date';
type LetterContent = Pick<MailMessage, Headers | 'bcc' | 'listUnsubscribe' | 'bodyText' | 'bodyHtml'>;

export interface HostLetter extends MailPlace {
  letterId: string;
  uid: number;
  flags: string[];
  /** Follows the flags, so that the store can count the unread. */
  seen: boolean;
  size: number;
  content: LetterContent;
  attachments: { filename: string; contentType: string; size: number }[];
}

export interface ArrivingLetter extends LetterContent {
  folder?: string;
  flags?: string[];
  /** `data` is the file in base64. */
  attachments?: { filename: string; contentType: string; data: string }[];
}

export const hostLetters = defineCollection<HostLetter, 'letterId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-letters',
  noun: 'message',
  idField: 'letterId',
  indexes: ['mailbox'],
});

/** Apart from the letters, so that a list does not read them. */
const letterFiles = defineCollection<{ fileId: string; data: string }, 'fileId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-letter-files',
  noun: 'attachment',
  idField: 'fileId',
});

/**
 * The key joins the letter's id and the attachment's place in the list, so the third file of
 * letter `abc` is `abc/2`. The order of `attachments` must therefore stay as it was at delivery,
 * or descriptions and bytes no longer match.
 */
const fileIdOf = ({ letterId }: HostLetter, index: number) => `${letterId}/${index}`;
/**
 * Flags are written through here, at delivery and at each later patch, so that `seen` cannot drift
 * from them.
 */
const withFlags = (flags: string[]) => ({ flags, seen: isSeen({ flags }) });

/** Files a letter in a mailbox, in its inbox unless it names a folder, and tells whoever watches. */
export function deliverLetter(context: TenantContext, address: string, arriving: ArrivingLetter): HostLetter {
  const { folder: folderName = INBOX, flags = [], attachments: files = [], ...given } = arriving;
  const mailbox = mailboxKey(address);
  // The lookup ignores case, so the folder's own spelling is stored: a letter sent to `sent` is
  // filed under `Sent`. An unknown folder is refused here, before anything is written.
  const folder = folderOf(hostMailboxes.get(context, mailbox), folderName).name;
  // What the caller gives is spread last and wins over the generated message id, recipient and
  // date.
  const content = { messageId: `<${randomUUID()}@sandbox.test>`, to: mailbox, date: now().toISOString(), ...given };
  // The length is worked out for the decoded file, not for its base64 text: `aGk=` counts as 2
  // bytes.
  const attachments = files.map(({ data, ...file }) => ({ ...file, size: Buffer.byteLength(data, 'base64') }));
  // The content counts as the UTF-8 bytes of its JSON, and the decoded attachments are added to
  // that.
  const size = attachments.reduce((sum, file) => sum + file.size, Buffer.byteLength(JSON.stringify(content)));
  const uid = takeUids(context, mailbox, folder, 1);

  const letter = hostLetters.insert(context, { mailbox, folder, uid, size, content, attachments, ...withFlags(flags) });
  // The files come after the letter because their keys need the `letterId` that the insert gives.
  files.forEach(({ data }, index) => letterFiles.insert(context, { fileId: fileIdOf(letter, index), data }));
  tellWatchers(context, mailbox, { name: 'mail', folder });
  return letter;
}

export function attachmentBytes(context: TenantContext, letter: HostLetter, index: number): Buffer<ArrayBuffer> {
  return Buffer.from(letterFiles.get(context, fileIdOf(letter, index)).data, 'base64');
}

/** Oldest first. A UID that has left the folder is passed over, as a mail server does. */
function lettersAt(context: TenantContext, place: MailPlace, uids: number[]): HostLetter[] {
  return hostLetters.list(context, { ...place, uid: { in: uids } }, { orderBy: 'uid' });
}

export function flagLetters(context: TenantContext, place: MailPlace, uids: number[], { add, remove }: FlagPatch) {
  const changed = lettersAt(context, place, uids).map(({ letterId, flags }) =>
    hostLetters.update(context, letterId, withFlags(patchFlags(flags, { add, remove }))),
  );
  // The watchers get the UIDs as they were asked for, including those that no longer match a
  // letter.
  tellWatchers(context, place.mailbox, { name: 'flags', folder: place.folder, change: { uids, add, remove } });
  return changed;
}

export function moveLetters(context: TenantContext, place: MailPlace, uids: number[], toFolder: string): void {
  const folder = folderOf(hostMailboxes.get(context, place.mailbox), toFolder).name;
  // A move to the same folder ends here, so the letters keep their UIDs and nobody is told.
  if (folder === place.folder) return;
  const letters = lettersAt(context, place, uids);
  // One UID is taken for each letter found, not for each one asked for. If the target's last UID
  // is 7 and three letters are found, they become 8, 9 and 10 in their old order.
  const firstUid = takeUids(context, place.mailbox, folder, letters.length);
  // The `letterId` stays, so the keys of the attachments remain valid after a move.
  letters.forEach(({ letterId }, index) => hostLetters.update(context, letterId, { folder, uid: firstUid + index }));
  for (const changed of [place.folder, folder]) tellWatchers(context, place.mailbox, { name: 'mail', folder: changed });
}

export function purgeLetters(context: TenantContext, place: MailPlace, uids: number[]): void {
  for (const letter of lettersAt(context, place, uids)) {
    // The letter's own list is what tells which file keys exist, so the files are removed along
    // with it.
    for (const index of letter.attachments.keys()) letterFiles.remove(context, fileIdOf(letter, index));
    hostLetters.remove(context, letter.letterId);
  }
  tellWatchers(context, place.mailbox, { name: 'mail', folder: place.folder });
}

export function removeMailboxesOf(context: TenantContext, serviceId: string): void {
  for (const { address: mailbox } of hostMailboxes.list(context, { serviceId })) {
    // Letters may lie in different folders, and a purge works on one folder, so each letter is
    // purged under its own place.
    for (const { folder, uid } of hostLetters.list(context, { mailbox }))
      purgeLetters(context, { mailbox, folder }, [uid]);
    hostMailboxes.remove(context, mailbox);
  }
}

/**
 * Adds up the sizes stored at delivery, in bytes, while a mailbox's quota is in megabytes. An
 * empty mailbox gives 0.
 */
export function bytesUsedBy(context: TenantContext, mailbox: string): number {
  return hostLetters.list(context, { mailbox }).reduce((sum, { size }) => sum + size, 0);
}
