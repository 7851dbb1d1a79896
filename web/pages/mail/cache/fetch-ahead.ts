// Fills the cache in the background, so that letters and other inboxes open at once.
import { MINUTE_MS } from '#contract/durations.ts';
import { sameMailbox } from '#contract/mail/account.ts';
import { INBOX, isSeen, type MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { savesData } from '#shell/on-demand.ts';
import { isDisconnectedMailbox, mailboxList } from '../accounts/mailboxes.ts';
import { needsPassword } from '../accounts/seats.ts';
import { tab } from '../frame/view-state.ts';
import { shownFolder } from '../inbox/folder-model.ts';
import { currentPlace, isOnScreen, messages, openLetter } from '../inbox/inbox-state.ts';
import { heedRefusal, isPaused } from '../live/login-pause.ts';
import { isRateLimited, mailCall } from '../session/mail-call.ts';
import { onSessionEnd } from '../session/mail-session.ts';
import { getCachedLetter, letterKey, recallFolderList, rememberFolderList } from './device-cache.ts';
import { fetchLetterBody } from './fetch-letter.ts';

const LETTER_PREFETCH = 3;
const LETTER_MAX_BYTES = 200_000;
const PEER_LIST_PREFETCH = 3;
const WARM_TOP_LETTERS = 8;
const WARM_AMONG_NEWEST = 25;
const WARM_DELAY_MS = 600;
const MOST_TRIED = 1500;

/**
 * Holds letters whether or not their fetch succeeded, so one that fails is not asked for again in
 * every round.
 */
const warmTried = new Set<string>();
let isWarming = false;
let warmPausedUntil = 0;
let warmTimer: ReturnType<typeof setTimeout> | undefined;
let peerGeneration = 0;

/** The newest few small letters, all at once. */
export function prefetchLetters(place: MailPlace, rows: MailMessage[]): void {
  if (savesData()) return;
  // A letter without a size counts as small. Filtering comes before the cut, so a large letter at
  // the top does not use up one of the three places.
  const small = rows.filter(({ size = 0 }) => size <= LETTER_MAX_BYTES).slice(0, LETTER_PREFETCH);
  for (const { uid } of small) void fetchLetterBody(place, uid, { peek: true });
}

export async function prefetchOtherInboxes(current: string): Promise<void> {
  // A later call, or the end of the session, raises the number and so stops this loop after the
  // request it is waiting for.
  const generation = ++peerGeneration;
  const places = mailboxList.value
    .filter((mailbox) => !sameMailbox(mailbox, current) && !needsPassword(mailbox) && !isPaused(mailbox))
    .map((mailbox) => ({ mailbox, folder: INBOX }))
    .filter((place) => !recallFolderList(place));
  for (const place of places.slice(0, PEER_LIST_PREFETCH)) {
    const result = await mailCall('GET /mail/messenger/messages', { query: place });
    // Checked before the answer is used, so an outdated one neither affects the pause on logins
    // nor reaches the cache.
    if (generation !== peerGeneration) return;
    heedRefusal(place.mailbox, result);
    // The inbox may have been opened during the request, and that list, which can have its
    // folders, must not be replaced by this one without them.
    if (result.ok && result.data.messages && !recallFolderList(place)) {
      rememberFolderList(place, { messages: result.data.messages, folders: [], customFolders: [] });
    }
  }
}

/**
 * Asked again before each letter, because the person may open a letter, change folder or hide the
 * page between two requests.
 */
function mayWarm(place: MailPlace): boolean {
  const isIdleOnList = tab.value === 'email' && !openLetter.value && !document.hidden && isOnScreen(place);
  const isReachable = !isDisconnectedMailbox(place.mailbox) && !isPaused(place.mailbox);
  return isIdleOnList && isReachable && !savesData() && shownFolder.value.kind !== 'drafts';
}

/** The unread letters at the top of the list first, then the newest read ones. */
function warmCandidates(place: MailPlace): number[] {
  const newest = messages.value.slice(0, WARM_AMONG_NEWEST);
  // A `Set` keeps the first position of a repeated value. If 9 is read, 8 unread and 7 read, the
  // order becomes 8, 9, 7.
  const uids = new Set([...newest.filter((row) => !isSeen(row)), ...newest].map(({ uid }) => uid));
  const wanted = [...uids].filter((uid) => !warmTried.has(letterKey(place, uid)) && !getCachedLetter(place, uid));
  return wanted.slice(0, WARM_TOP_LETTERS);
}

async function warmTopLetters(): Promise<void> {
  // A call during a round is dropped, not queued.
  if (isWarming) return;
  // Keeps the set from growing without end. Letters in the cache are still skipped, as the
  // candidates are checked against that too.
  if (warmTried.size > MOST_TRIED) warmTried.clear();
  const place = currentPlace();
  isWarming = true;
  for (const uid of warmCandidates(place)) {
    // Leaves the round rather than skipping one letter, since these conditions hold for the whole
    // place.
    if (!mayWarm(place) || Date.now() < warmPausedUntil) break;
    warmTried.add(letterKey(place, uid));
    // Awaited one by one, so warming has a single request under way at a time.
    const result = await fetchLetterBody(place, uid, { peek: true });
    heedRefusal(place.mailbox, result);
    // The next turn of the loop sees the pause and ends the round.
    if (!result.ok && isRateLimited(result)) warmPausedUntil = Date.now() + MINUTE_MS;
  }
  isWarming = false;
}

export function scheduleWarmTopLetters(): void {
  clearTimeout(warmTimer);
  // Each call restarts the wait, so a burst of changes leads to one round. Normally that is 600
  // ms; with 20 seconds of a pause left it is 20,050, just past its end.
  warmTimer = setTimeout(() => void warmTopLetters(), Math.max(WARM_DELAY_MS, warmPausedUntil - Date.now() + 50));
}

onSessionEnd(() => {
  clearTimeout(warmTimer);
  warmTried.clear();
  peerGeneration += 1;
});
