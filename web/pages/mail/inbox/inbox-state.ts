import { sameMailbox } from '#contract/mail/account.ts';
import { type FolderRow, INBOX, type MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { sessionSignal } from '../session/mail-session.ts';

export const LIST_PAGE = 50;

/** The address of the mailbox on screen; empty when there is none. */
export const openMailbox = sessionSignal('');
export const activeFolder = sessionSignal(INBOX);
export const folders = sessionSignal<FolderRow[]>([]);
export const customFolders = sessionSignal<FolderRow[]>([]);
/** The loaded letters of the folder on screen, newest first. */
export const messages = sessionSignal<MailMessage[]>([]);
/** How many letters the folder holds, once the server has said. */
export const listTotal = sessionSignal<number | undefined>(undefined);
/** How many of the newest letters a load asks for. */
export const listLimit = sessionSignal(LIST_PAGE);
export const inboxLoading = sessionSignal(false);
/** False until a list has arrived, so that a failure is never drawn as an empty folder. */
export const inboxFetched = sessionSignal(false);

/** While a letter is open the page is in reading mode. */
export const openLetter = sessionSignal<MailMessage | undefined>(undefined);
export const selectedUids = sessionSignal<number[]>([]);
export const mailSearch = sessionSignal('');
export const mailFilter = sessionSignal<'all' | 'unread' | 'starred' | 'attachments'>('all');

export const currentPlace = (): MailPlace => ({ mailbox: openMailbox.value, folder: activeFolder.value });

export const isOnScreen = ({ mailbox, folder }: MailPlace) =>
  sameMailbox(mailbox, openMailbox.value) && folder === activeFolder.value;

export function clearSelection(): void {
  selectedUids.value = [];
}
