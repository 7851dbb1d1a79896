export const INBOX = 'INBOX';
export const SEEN = String.raw`\Seen`;
export const FLAGGED = String.raw`\Flagged`;
/** Holds the address of a remote image until the reader asks for it. */
export const HELD_SOURCE = 'data-held-src';

export interface LetterAttachment {
  filename: string;
  contentType: string;
  size: number;
  index?: number;
  /** The file in base64, where the reply carries it. */
  content?: string;
}

/** A row of a folder's list, or an opened letter, which adds the body and the full headers. */
export interface MailMessage {
  /** Unique within one folder of one mailbox. */
  uid: number;
  messageId?: string;
  inReplyTo?: string;
  references?: string[];
  subject?: string;
  from?: string;
  to?: string;
  cc?: string;
  /** Only on the writer's own copy. */
  bcc?: string;
  replyTo?: string;
  mailReplyTo?: string;
  date?: string;
  flags?: string[];
  size?: number;
  preview?: string;
  hasAttachments?: boolean;
  attachmentCount?: number;
  attachmentNames?: string[];
  bodyHtml?: string;
  bodyText?: string;
  /** Read where `bodyText` is empty. */
  body?: string;
  /** Marks the page's stand-in for a letter whose body is on its way. */
  bodyPending?: boolean;
  attachments?: LetterAttachment[];
  listUnsubscribe?: string;
  blockedRemoteImages?: number;
  /** Both are set where a list mixes mailboxes. */
  mailbox?: string;
  folder?: string;
}

export interface FolderRow {
  /** What every `folder` parameter carries. */
  name: string;
  displayName?: string;
  /** Such as `\Junk`, in any letter case. */
  specialUse?: string;
  unseen?: number;
}

export interface FlagPatch {
  add: string[];
  remove: string[];
}

/** A live change of some letters' flags: a patch when it has `remove`, else their whole new set. */
export interface FlagEvent extends Partial<FlagPatch> {
  uid?: number;
  uids?: number[];
  flags?: string[];
}

const includesFlag = (flags: readonly string[], flag: string) =>
  flags.some((held) => held === flag || held.toLowerCase() === flag.toLowerCase());

export const isSeen = ({ flags = [] }: Pick<MailMessage, 'flags'>) => includesFlag(flags, SEEN);
export const isStarred = ({ flags = [] }: Pick<MailMessage, 'flags'>) => includesFlag(flags, FLAGGED);
export const isInboxFolderName = (name: string) => name.trim().toUpperCase() === INBOX;

export function patchFlags(flags: readonly string[], { add, remove }: FlagPatch): string[] {
  const patched = flags.filter((flag) => !includesFlag(remove, flag));
  for (const flag of add) if (!includesFlag(patched, flag)) patched.push(flag);
  return patched;
}
