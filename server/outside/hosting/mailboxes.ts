// A sandbox that plays the mail host: mailboxes with their true passwords, and their folders.
import { mailboxKey } from '#contract/mail/account.ts';
import { INBOX } from '#contract/mail/letter.ts';
import type { FolderEvents } from '#contract/mail/messenger-requests.ts';
import { hashOf } from '#server/platform/company/tokens.ts';
import type { Services, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { OUTSIDE } from './provider.ts';

export interface HostFolder {
  name: string;
  /** Absent for a folder that the person made. */
  specialUse?: string;
  /**
   * The highest UID given out so far, and not the number of letters. It starts at 0 and `takeUids`
   * only moves it forward, so a UID freed by a move or a purge is not given to another letter.
   */
  lastUid: number;
}

export interface HostMailbox {
  /**
   * Kept in the form that `mailboxKey` gives, since it is the id by which mailboxes are looked up.
   */
  address: string;
  /** Absent for an account with another provider. */
  serviceId?: string;
  /**
   * Sealed and not hashed: `isTruePassword` opens it again to compare.
   */
  sealedPassword: string;
  quotaMb: number;
  folders: HostFolder[];
}

export const FOLDERS = {
  inbox: INBOX,
  sent: 'Sent',
  drafts: 'Drafts',
  archive: 'Archive',
  junk: 'Junk',
  trash: 'Trash',
} as const;

export const hostMailboxes = defineCollection<HostMailbox, 'address'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-mailboxes',
  noun: 'mailbox',
  idField: 'address',
  indexes: ['address', 'serviceId'],
});

/** An address on a hosting service belongs to one company of the whole server. */
export function findHostedMailbox(services: Services, address: string) {
  // Mailboxes without a `serviceId` are passed over, so an account with another provider does not
  // claim its address for the whole server.
  return hostMailboxes.acrossTenants(services, { address: mailboxKey(address) }).find(({ serviceId }) => serviceId);
}

interface NewHostMailbox {
  address: string;
  password: string;
  serviceId?: string;
  quotaMb?: number;
}

export function addHostMailbox(context: TenantContext, { password, quotaMb = 0, ...mailbox }: NewHostMailbox) {
  const address = mailboxKey(mailbox.address);
  // The first check looks for a hosted mailbox in every company. The second looks in this company
  // alone, but also finds an account with another provider.
  if (findHostedMailbox(context, address) || hostMailboxes.find(context, address)) {
    refuse(409, 'mailbox_exists', ['This mailbox exists already.', 'Sanduku hili la barua tayari lipo.']);
  }
  // Each standard folder gets its name after one backslash as its special use, such as `\Sent`.
  const folders = Object.values(FOLDERS).map((name) => ({ name, specialUse: `\\${name}`, lastUid: 0 }));
  const sealedPassword = context.secrets.seal(password);
  // `address` comes after the spread so that the normalised form replaces the one the caller
  // typed.
  return hostMailboxes.insert(context, { ...mailbox, address, quotaMb, folders, sealedPassword });
}

export function isTruePassword({ secrets }: Services, mailbox: HostMailbox, password: string): boolean {
  return hashOf(secrets.open(mailbox.sealedPassword)) === hashOf(password);
}

export function setTruePassword(context: TenantContext, address: string, password: string): void {
  hostMailboxes.update(context, mailboxKey(address), { sealedPassword: context.secrets.seal(password) });
  // The notice says only that the password changed and does not carry it.
  tellWatchers(context, address, { name: 'password' });
}

/**
 * Case and outer spaces of the wanted name do not matter, so ` sent ` finds `Sent`. `addFolder`
 * uses the same match, which keeps two folders from differing by case alone.
 */
const findFolder = ({ folders }: HostMailbox, name: string) =>
  folders.find((folder) => folder.name.toLowerCase() === name.trim().toLowerCase());

export function folderOf(mailbox: HostMailbox, name: string): HostFolder {
  return (
    findFolder(mailbox, name) ?? refuse(404, 'folder_not_found', ['The folder was not found.', 'Folda haikupatikana.'])
  );
}

export function addFolder(context: TenantContext, mailbox: HostMailbox, name: string): void {
  if (findFolder(mailbox, name))
    refuse(409, 'folder_exists', ['A folder of this name exists already.', 'Folda yenye jina hili tayari ipo.']);
  // The whole list is written back from the `mailbox` passed in, so that record must be current.
  // An older copy would bring back older `lastUid` values, and UIDs would be given twice.
  hostMailboxes.update(context, mailbox.address, { folders: [...mailbox.folders, { name, lastUid: 0 }] });
}

/** Sets `count` new UIDs of the folder aside, and answers the first. */
export function takeUids(context: TenantContext, address: string, folderName: string, count: number): number {
  // The mailbox is read afresh, because the new count builds on the stored `lastUid`.
  const mailbox = hostMailboxes.get(context, address);
  const { name, lastUid } = folderOf(mailbox, folderName);
  const folders = mailbox.folders.map((folder) =>
    folder.name === name ? { ...folder, lastUid: lastUid + count } : folder,
  );
  hostMailboxes.update(context, address, { folders });
  // With a last UID of 4 and a count of 3, the folder now stores 7 and the answer is 5, so the
  // caller owns 5 to 7. A count of 0 leaves the folder's number as it was.
  return lastUid + 1;
}

export type MailboxChange =
  | { name: 'password' }
  | { name: 'mail'; folder: string }
  | { name: 'flags'; folder: string; change: FolderEvents['flags'] };

// Apart from the company's live events, which every member hears.
const watchers = new Set<{ tenantId: string; address: string; hear: (change: MailboxChange) => void }>();

/** Answers the function that ends the watch. */
export function watchMailbox({ tenantId }: TenantContext, address: string, hear: (change: MailboxChange) => void) {
  // Each call makes its own object, so the same listener can watch twice and end each watch
  // separately. The address is kept as given and must already be in `mailboxKey` form, because
  // `tellWatchers` normalises only its own side.
  const watcher = { tenantId, address, hear };
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

export function tellWatchers({ db, tenantId }: TenantContext, address: string, change: MailboxChange): void {
  // The call waits for the commit, so a watcher that reads the mailbox on hearing of a change
  // finds it stored.
  db.afterCommit(() => {
    for (const watcher of watchers) {
      if (watcher.tenantId === tenantId && watcher.address === mailboxKey(address)) watcher.hear(change);
    }
  });
}
