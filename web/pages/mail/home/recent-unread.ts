/*
 * Keeps the short list of newest unread letters across mailboxes. Rows come from two places: the
 * inbox on screen is read live from messages, and the others from a stored list that
 * loadRecentUnread fills and noteRecentUnread updates one inbox at a time. The computed
 * recentUnread joins both and cuts the result.
 */
import { computed } from '@preact/signals';
import { mailboxKey, sameMailbox } from '#contract/mail/account.ts';
import { INBOX, isSeen, type MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { mailboxList, preferredMailbox, primaryMailbox } from '../accounts/mailboxes.ts';
import { needsPassword } from '../accounts/seats.ts';
import { timeOf } from '../inbox/conversations.ts';
import { isOnScreen, messages, openMailbox } from '../inbox/inbox-state.ts';
import { heedRefusal, isPaused } from '../live/login-pause.ts';
import { isRateLimited, isSessionError, mailCall } from '../session/mail-call.ts';
import { sessionSignal } from '../session/mail-session.ts';

const MOST_ROWS = 4;
const MAX_RECENT_PEER_BOXES = 5;

type RecentLetter = MailMessage & MailPlace;

/** What was last seen in each inbox, for those that are not on screen. */
const fromOtherInboxes = sessionSignal<RecentLetter[]>([]);
/** `partial` when a mailbox could not be asked. */
export const recentUnreadState = sessionSignal<'loading' | 'complete' | 'partial'>('loading');

/**
 * Each load takes the next number. One that wakes from a request and finds a newer number gives
 * up, so a slow old run can't overwrite a later one.
 */
let generation = 0;

/**
 * Each row carries its mailbox and folder, because a uid alone doesn't say where the letter lies.
 */
const unreadRows = (letters: MailMessage[], mailbox: string): RecentLetter[] =>
  letters.filter((letter) => !isSeen(letter)).map((letter) => ({ ...letter, mailbox, folder: INBOX }));

const isInboxOnScreen = (mailbox: string) => isOnScreen({ mailbox, folder: INBOX });

const ownRows = () => (isInboxOnScreen(openMailbox.value) ? unreadRows(messages.value, openMailbox.value) : []);

/** The newest unread letters: those of the inbox on screen, then those of the others. */
export const recentUnread = computed(() => {
  // An inbox that was stored earlier and has since come on screen would otherwise show its letters
  // twice.
  const others = fromOtherInboxes.value.filter(({ mailbox }) => !isInboxOnScreen(mailbox));
  return [...ownRows(), ...others].slice(0, MOST_ROWS);
});

const newestFirst = (rows: RecentLetter[]) => rows.toSorted((one, other) => timeOf(other) - timeOf(one));

/** Takes in a fresh look at the newest letters of one inbox. */
export function noteRecentUnread(mailbox: string, newest: MailMessage[]): void {
  // The mailbox's old rows are dropped before the new ones go in, so letters read since then
  // disappear, and an empty `newest` clears them all.
  const others = fromOtherInboxes.value.filter((row) => !sameMailbox(row.mailbox, mailbox));
  fromOtherInboxes.value = newestFirst([...others, ...unreadRows(newest, mailbox)]);
}

/** Asks the other inboxes one at a time, until there are rows enough. */
export async function loadRecentUnread(): Promise<void> {
  const own = ++generation;
  const primary = mailboxList.value.filter((address) => sameMailbox(address, primaryMailbox()));
  const asked = [openMailbox.value, preferredMailbox(), ...primary, ...mailboxList.value];
  // The Set keeps the first place of each key, so the order above is the priority: with b
  // preferred and a list of a, b, c, b is asked before a. Empty keys fall out here too.
  const peers = [...new Set(asked.map(mailboxKey))].filter(
    (mailbox) => mailbox && !isInboxOnScreen(mailbox) && !needsPassword(mailbox) && !isPaused(mailbox),
  );
  const gathered: RecentLetter[] = [];
  let isComplete = true;
  for (const mailbox of peers.slice(0, MAX_RECENT_PEER_BOXES)) {
    // The live rows are counted afresh each round, as they can change during a request. With 1 of
    // them and 3 gathered, the loop stops.
    if (ownRows().length + gathered.length >= MOST_ROWS) break;
    const result = await mailCall('GET /mail/messenger/latest', { query: { mailbox, folder: INBOX, limit: 5 } });
    if (own !== generation || (!result.ok && isSessionError(result))) return;
    // One failure is enough for `partial`, yet the loop goes on to the next mailbox, unless the
    // server reports a rate limit; then it stops and keeps what it has.
    isComplete &&= result.ok;
    heedRefusal(mailbox, result);
    if (result.ok) gathered.push(...unreadRows(result.data.messages ?? [], mailbox));
    else if (isRateLimited(result)) break;
  }
  fromOtherInboxes.value = newestFirst(gathered);
  recentUnreadState.value = isComplete ? 'complete' : 'partial';
}
