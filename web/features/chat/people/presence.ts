/*
 * Keeps two short-lived facts about people, their presence and who is typing, in the shared
 * `presence` and `typing` signals. Presence is reported to the server as the page is shown, hidden
 * or left, and the rows in the reply go through `applyPresence`. Typing marks are times per
 * channel and user: `noteTyping` sets them, `endTyping` removes them, and `typingLabel` reads the
 * recent ones. The repeating work runs until the caller's abort signal fires.
 */
import type { PresenceRow, PresenceStatus } from '#contract/chat/chat-records.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { chatData } from '../backend/chat-data.ts';
import { hasBackend, members, presence, typing, without } from '../chat-state.ts';
import { isSelfId, memberById, personOf } from './people.ts';

const TYPING_SHOWS_MS = 4000;
/**
 * Below half of `TYPING_SHOWS_MS`, so a mark that is renewed by each notice outlasts one lost
 * notice: 3600 ms against 4000.
 */
const TYPING_NOTICE_EVERY_MS = 1800;
const TYPING_CLEANUP_EVERY_MS = 3000;
const SIMULATION_EVERY_MS = 15_000;
const SIMULATED: PresenceStatus[] = ['online', 'online', 'away', 'offline'];

let lastTypingBroadcast = 0;

export function applyPresence(rows: PresenceRow[]): void {
  // A server may give null for nobody.
  const changed = (rows ?? []).filter(({ userId, status, ts }) => {
    const known = presence.value[personOf(userId)];
    // Replies can arrive out of order. With 'away' known at 50, an 'online' row stamped 40 is
    // dropped, while one stamped 50 or later is taken.
    return !known || (known.status !== status && known.ts <= ts);
  });
  if (changed.length === 0) return;
  presence.value = { ...presence.value, ...Object.fromEntries(changed.map((row) => [personOf(row.userId), row])) };
}

async function reportPresence(status: PresenceStatus): Promise<void> {
  // `keepalive` lets the report outlive a page that is being closed.
  const result = await chatData.call('PUT /chat/presence', { body: { status }, keepalive: true });
  if (result.ok) applyPresence(result.data.presence);
}

function repeatUntil(stopped: AbortSignal, work: () => void, everyMs: number): void {
  // The first run comes after a full interval, so a caller that needs one at once must make it
  // itself.
  const timer = setInterval(work, everyMs);
  stopped.addEventListener('abort', () => clearInterval(timer));
}

export function bindPresenceLifecycle(stopped: AbortSignal): void {
  // A page that is left is hidden too, and only just after.
  let isLeft = false;
  // Once the page is left, this stays silent; otherwise the hiding that follows would replace
  // 'offline' with 'away'.
  const reportVisibility = () => void (isLeft || reportPresence(document.hidden ? 'away' : 'online'));
  function reportLeaving() {
    isLeft = true;
    void reportPresence('offline');
  }
  function reportReturn() {
    isLeft = false;
    reportVisibility();
  }
  document.addEventListener('visibilitychange', reportVisibility, { signal: stopped });
  addEventListener('pagehide', reportLeaving, { signal: stopped });
  // `persisted` is true for a page brought back from the browser's back/forward cache, where
  // `isLeft` is still set and must be cleared before reporting.
  addEventListener('pageshow', ({ persisted }) => persisted && reportReturn(), { signal: stopped });
  stopped.addEventListener('abort', reportLeaving);
  repeatUntil(stopped, reportVisibility, MINUTE_MS);
  reportVisibility();
}

const anyOf = <Item>(items: Item[]) => items[Math.floor(Math.random() * items.length)];

/** Without a backend nobody's presence is known, and one teammate's changes now and then. */
export function simulatePresence(stopped: AbortSignal): void {
  function changeOne() {
    const [picked, status = 'online'] = [anyOf(members.value), anyOf(SIMULATED)];
    // `picked` is compared by identity, so one entry is replaced, and the new array is what
    // notifies the signal's readers.
    members.value = members.value.map((member) => (member === picked ? { ...member, presence: status } : member));
  }
  repeatUntil(stopped, changeOne, SIMULATION_EVERY_MS);
}

export function announceTyping(channelId: string): void {
  if (!hasBackend.value || Date.now() - lastTypingBroadcast <= TYPING_NOTICE_EVERY_MS) return;
  lastTypingBroadcast = Date.now();
  void chatData.call('POST /chat/typing', { body: { channelId }, keepalive: true });
}

export function noteTyping(channelId: string, userId: string): void {
  typing.value = { ...typing.value, [channelId]: { ...typing.value[channelId], [userId]: Date.now() } };
}

/** What they were typing has arrived. */
export function endTyping(channelId: string, userId: string): void {
  const marks = typing.value[channelId];
  if (marks?.[userId]) typing.value = { ...typing.value, [channelId]: without(marks, userId) };
}

function recent(marks: Record<string, number> = {}): [userId: string, typedAt: number][] {
  return Object.entries(marks).filter(([, typedAt]) => Date.now() - typedAt < TYPING_SHOWS_MS);
}

export function cleanUpTyping(stopped: AbortSignal): void {
  function dropAged() {
    const marked = Object.entries(typing.value);
    if (marked.length === 0) return;
    // The clock notifies nobody, so this fresh object is also what makes a reader of `typingLabel`
    // run again once a mark has aged. A channel with one recent mark keeps its aged ones, which
    // `recent` filters out.
    typing.value = Object.fromEntries(marked.filter(([, marks]) => recent(marks).length > 0));
  }
  repeatUntil(stopped, dropAged, TYPING_CLEANUP_EVERY_MS);
}

export function typingLabel(channelId: string): string {
  const names = recent(typing.value[channelId])
    .filter(([userId]) => !isSelfId(userId))
    .map(([userId]) => memberById(userId).name);
  const [first, second] = names;
  if (names.length > 2) return lang(`${names.length} people are typing…`, `Watu ${names.length} wanaandika…`);
  if (second) return lang(`${first} and ${second} are typing…`, `${first} na ${second} wanaandika…`);
  return first ? lang(`${first} is typing…`, `${first} anaandika…`) : '';
}
