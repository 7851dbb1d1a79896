// Follows every watched mailbox while someone is signed in: by stream, by a poll behind it, and in the apps' background.
import { computed } from '@preact/signals';
import { sameMailbox } from '#contract/mail/account.ts';
import { INBOX } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { isDisconnectedMailbox } from '../accounts/mailboxes.ts';
import { needsPassword } from '../accounts/seats.ts';
import { isMuted, refreshPermission } from '../alerts/alert-settings.ts';
import { observeMessages } from '../alerts/announce.ts';
import { cursorOf } from '../alerts/cursors.ts';
import { primeAudio } from '../alerts/tones.ts';
import { noteRecentUnread } from '../home/recent-unread.ts';
import { currentPlace, inboxLoading, isOnScreen, openMailbox } from '../inbox/inbox-state.ts';
import { changeFlagsLocally } from '../inbox/list-changes.ts';
import { loadedList, loadInbox } from '../inbox/load-inbox.ts';
import { inboxUnreadCount } from '../inbox/unread-count.ts';
import { flagsAfter, uidsOf } from '../inbox/unread-rules.ts';
import { loadAccount } from '../session/mail-call.ts';
import { isInApp, mailToken } from '../session/mail-session.ts';
import { isAppActive, startDelivery, stopDelivery } from '../shell/background-delivery.ts';
import { detectRuntime, isInShell, mailPlugin, pluginAppears } from '../shell/mail-shell.ts';
import { setLauncherUnread } from '../shell/shell-notices.ts';
import { type FolderListeners, followFolders, isStreaming } from './folder-streams.ts';
import {
  checkShownFolder,
  countHasChanged,
  fetchNewest,
  refreshInboxFromLive,
  resumeWantedRefresh,
} from './live-list.ts';
import { isPaused, LOGIN_FAILED, pauseForLogin } from './login-pause.ts';
import { rememberUsedMailbox, watchedMailboxes } from './watch-set.ts';

const INBOX_POLL_MS = 15_000;
const PEEKS_AT_ONCE = 4;
/** A stream can die unnoticed, so a streamed inbox is still looked at on every fourth round. */
const ROUNDS_PER_STREAMED_PEEK = 4;

let round = 0;
let isPolling = false;
let pollTimer: ReturnType<typeof setTimeout> | undefined;
/**
 * Stays true until a round of polling has finished, so that the whole first round after a return
 * still counts as catching up.
 */
let wasHidden = false;

/** An app has announced by itself what arrived while the page was away. */
const catchUp = () => ({ seedOnly: wasHidden && isInShell() });

const watchedInboxes = () =>
  watchedMailboxes.value.filter((mailbox) => !isPaused(mailbox)).map((mailbox) => ({ mailbox, folder: INBOX }));

function canCheckShownFolder(): boolean {
  const mailbox = openMailbox.value;
  // Also read inside the computed of `followMailboxes`, so a pause that starts or ends changes
  // which folders are streamed.
  return mailbox !== '' && !isPaused(mailbox) && !isDisconnectedMailbox(mailbox) && !needsPassword(mailbox);
}

async function peekInbox(place: MailPlace, options = catchUp()): Promise<void> {
  const rows = await fetchNewest(place);
  // Undefined means the request failed. An empty inbox gives an empty array and is still passed
  // on.
  if (!rows) return;
  noteRecentUnread(place.mailbox, rows);
  await observeMessages(place, rows, options);
}

async function peekInboxes(places: MailPlace[]): Promise<void> {
  // All workers draw from this one iterator, so no place is taken twice. With six places, four
  // start at once and the fifth waits for the first worker that is done.
  const queue = places.values();
  async function work() {
    for (const place of queue) await peekInbox(place);
  }
  await Promise.all(Array.from({ length: PEEKS_AT_ONCE }, work));
}

/** All inboxes while the page is away or catching up; else one, in turn. */
function peekOtherInboxes(): Promise<void> {
  round += 1;
  const others = watchedInboxes().filter((place) => !isOnScreen(place));
  if (wasHidden) return peekInboxes(others);
  const isFullRound = round % ROUNDS_PER_STREAMED_PEEK === 0;
  const due = others.filter((place) => isFullRound || !isStreaming(place));
  // In round 5 with three due, 5 % 3 picks index 2. Full rounds are all multiples of 4, so with
  // four inboxes the bare round would pick index 0 every time; dividing first gives 1, 2, 3 and so
  // on. With none due the turn is NaN, and the slice is empty.
  const turn = (isFullRound ? round / ROUNDS_PER_STREAMED_PEEK : round) % due.length;
  return peekInboxes(due.slice(turn, turn + 1));
}

/** A hidden browser tab asks nothing; the apps go on. */
async function poll(): Promise<void> {
  if (isPolling || !isInApp.peek()) return;
  // A return to the foreground polls ahead of time. Without this the waiting timer would start a
  // second chain of polls beside the new one.
  clearTimeout(pollTimer);
  isPolling = true;
  try {
    if (document.hidden && !isInShell()) return;
    if (canCheckShownFolder() && !inboxLoading.peek()) await checkShownFolder(catchUp());
    await peekOtherInboxes();
    wasHidden = document.hidden;
  } finally {
    // Runs after the early return and after an error too, so polling goes on. The wait counts from
    // the end of a round, and rounds never overlap.
    isPolling = false;
    pollTimer = setTimeout(() => void poll(), INBOX_POLL_MS);
  }
}

/** The inbox's badge is on screen while another folder of its mailbox is open. */
function recountIfOpen({ mailbox }: MailPlace): void {
  if (sameMailbox(mailbox, openMailbox.peek()) && !inboxLoading.peek()) void loadInbox({ keepError: true, live: true });
}

const STREAM_LISTENERS: FolderListeners = {
  ready(place, { exists }) {
    // Whatever arrived before the stream opened, or between two streams, is not announced by it,
    // so the inbox is looked at once each time.
    if (!isOnScreen(place)) void peekInbox(place);
    else if (!inboxLoading.peek() && countHasChanged(place, exists)) void refreshInboxFromLive(catchUp());
  },
  mail(place) {
    if (isOnScreen(place)) return void refreshInboxFromLive();
    // Overrides `catchUp()`, since this letter has arrived just now and not while the page was
    // away.
    void peekInbox(place, { seedOnly: false });
    recountIfOpen(place);
  },
  flags(place, event) {
    changeFlagsLocally(place, uidsOf(event), (flags) => flagsAfter(flags, event));
    if (isOnScreen(place)) return;
    void peekInbox(place);
    recountIfOpen(place);
  },
  refused({ mailbox }, { error }) {
    // Reached by an event on the stream and also when the request for the stream is itself
    // answered with an error. The pause takes the mailbox out of the watched inboxes, which closes
    // its stream.
    if (error === LOGIN_FAILED) pauseForLogin(mailbox);
    // The account tells whether the session has ended, and which mailboxes are still connected.
    else if (error === 'unauthorized' || error?.startsWith('mailbox_')) void loadAccount();
  },
};

/** Runs `act` whenever the value differs in content, without following what `act` reads. */
function whenChanged<Value>(read: () => Value, act: (value: Value) => void): void {
  // Strings compare by value, so a new array with the same content does not run `act` again. The
  // subscription also runs it once straight away.
  const content = computed(() => JSON.stringify(read()));
  content.subscribe(() => act(read()));
}

function followMailboxes(): void {
  // The folder on screen comes first because `followFolders` keeps only the first three places
  // over HTTP/1.1. If it is an inbox it is listed twice, and `followFolders` drops the repeat.
  // Signing out gives an empty list, which closes every stream.
  whenChanged(
    () => (isInApp.value ? [...(canCheckShownFolder() ? [currentPlace()] : []), ...watchedInboxes()] : []),
    (places) => {
      followFolders(places, STREAM_LISTENERS);
      // Only inboxes that have no cursor yet are read here; the others wait for their stream or
      // their turn in the poll.
      void peekInboxes(places.filter((place) => !isOnScreen(place) && cursorOf(place) === undefined));
    },
  );
  loadedList.subscribe((list) => {
    if (!list) return;
    rememberUsedMailbox(list.place.mailbox);
    void observeMessages(list.place, list.rows, catchUp());
  });
  // Also fires when a load begins, but then `refreshInboxFromLive` just notes the wish again, and
  // the refresh runs once the load has ended.
  inboxLoading.subscribe(resumeWantedRefresh);
}

async function informDevice(): Promise<void> {
  if (detectRuntime() === 'phone')
    await pluginAppears(() => mailPlugin().configurePush ?? mailPlugin().startInboxWatch);
  whenChanged(() => (isInApp.value ? inboxUnreadCount.value : 0), setLauncherUnread);
  if (!isInShell()) return;
  // `isActive` is not used by the action. It is part of the value so that a change of it alone
  // calls `startDelivery` or `stopDelivery` again.
  whenChanged(
    () => ({
      token: isInApp.value && mailToken.value,
      mailboxes: watchedMailboxes.value,
      muted: isMuted.value,
      isActive: isAppActive.value,
    }),
    ({ token, mailboxes, muted }) => {
      if (token && muted) stopDelivery();
      else if (token) void startDelivery({ origin: location.origin, token, mailboxes });
    },
  );
}

function refreshOnForeground(): void {
  // Only ever sets the mark. A focus event on a page that is visible again must not erase it
  // before `poll` has caught up.
  wasHidden ||= document.hidden;
  if (document.hidden) return;
  void refreshPermission();
  void poll();
}

/**
 * Call it once: each call adds subscriptions and listeners, and nothing here removes them.
 */
export function armLiveInbox(): void {
  followMailboxes();
  void informDevice();
  isInApp.subscribe((isSignedIn) => {
    clearTimeout(pollTimer);
    // `poll` sets no new timer while signed out, so signing in has to start the chain again.
    if (isSignedIn) pollTimer = setTimeout(() => void poll(), INBOX_POLL_MS);
  });
  document.addEventListener('visibilitychange', refreshOnForeground);
  for (const type of ['focus', 'online']) addEventListener(type, refreshOnForeground);
  // A page brought back from the back/forward cache keeps its old state and timers, so it is
  // refreshed like one that returns to the foreground.
  addEventListener('pageshow', ({ persisted }) => persisted && refreshOnForeground());
  // Browsers hold sound back until the person has acted on the page.
  for (const type of ['pointerup', 'keydown']) addEventListener(type, primeAudio, { once: true });
}
