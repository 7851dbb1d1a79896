import { computed } from '@preact/signals';
import { mailboxKey, sameMailbox } from '#contract/mail/account.ts';
import { INBOX, isSeen, type MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { currentMailbox, mailboxList, preferredMailbox } from '../accounts/mailboxes.ts';
import { needsPassword } from '../accounts/seats.ts';
import { recallFolderList } from '../cache/device-cache.ts';
import { timeOf } from '../inbox/conversations.ts';
import { isOnScreen, messages } from '../inbox/inbox-state.ts';
import { isPaused } from '../live/login-pause.ts';
import { isRateLimited, isSessionError, mailCall } from '../session/mail-call.ts';
import { sessionSignal } from '../session/mail-session.ts';

const MOST_ROWS = 4;
const MAX_RECENT_PEER_BOXES = 5;

type RecentLetter = MailMessage & MailPlace;

const fromOtherMailboxes = sessionSignal<RecentLetter[]>([]);
/** `partial` when a mailbox could not be asked. */
export const recentUnreadState = sessionSignal<'loading' | 'complete' | 'partial'>('loading');

let generation = 0;

const unreadRows = (letters: MailMessage[], mailbox: string): RecentLetter[] =>
  letters.filter((letter) => !isSeen(letter)).map((letter) => ({ ...letter, mailbox, folder: INBOX }));

function ownRows(): RecentLetter[] {
  const inbox = { mailbox: currentMailbox(), folder: INBOX };
  return unreadRows(isOnScreen(inbox) ? messages.value : (recallFolderList(inbox)?.messages ?? []), inbox.mailbox);
}

/** The newest unread letters: those of the open mailbox, then those of the others. */
export const recentUnread = computed(() => {
  const others = fromOtherMailboxes.value.filter(({ mailbox }) => !sameMailbox(mailbox, currentMailbox()));
  return [...ownRows(), ...others].slice(0, MOST_ROWS);
});

const newestFirst = (rows: RecentLetter[]) => rows.toSorted((one, other) => timeOf(other) - timeOf(one));

/** Takes in a fresh look at the newest letters of one inbox. */
export function noteRecentUnread(mailbox: string, newest: MailMessage[]): void {
  const others = fromOtherMailboxes.value.filter((row) => !sameMailbox(row.mailbox, mailbox));
  fromOtherMailboxes.value = newestFirst([...others, ...unreadRows(newest, mailbox)]);
}

/** Asks the other mailboxes one at a time, until there are rows enough. */
export async function loadRecentUnread(): Promise<void> {
  const own = ++generation;
  const peers = [...new Set([preferredMailbox(), ...mailboxList.value].map(mailboxKey))].filter(
    (mailbox) => mailbox && !sameMailbox(mailbox, currentMailbox()) && !needsPassword(mailbox) && !isPaused(mailbox),
  );
  const gathered: RecentLetter[] = [];
  let isComplete = true;
  for (const mailbox of peers.slice(0, MAX_RECENT_PEER_BOXES)) {
    if (ownRows().length + gathered.length >= MOST_ROWS) break;
    const result = await mailCall('GET /mail/messenger/latest', { query: { mailbox, folder: INBOX, limit: 5 } });
    if (own !== generation || (!result.ok && isSessionError(result))) return;
    isComplete &&= result.ok;
    if (result.ok) gathered.push(...unreadRows(result.data.messages ?? [], mailbox));
    else if (isRateLimited(result)) break;
  }
  fromOtherMailboxes.value = newestFirst(gathered);
  recentUnreadState.value = isComplete ? 'complete' : 'partial';
}
