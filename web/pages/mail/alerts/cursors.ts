// The highest letter accounted for in each folder: by this device, and by the person's other devices.
import { mailboxKey } from '#contract/mail/account.ts';
import { INBOX } from '#contract/mail/letter.ts';
import type { AlertCursor, MailPlace } from '#contract/mail/messenger-requests.ts';
import { readStoredJson, writeStoredJson } from '#core/storage/storage.ts';
import { pause } from '#core/time/pause.ts';
import { ALERT_CURSORS_KEY } from '../cache/device-storage.ts';
import { mailCall } from '../session/mail-call.ts';
import { onSessionEnd } from '../session/mail-session.ts';

const POST_DELAY_MS = 1200;
const PULL_PATIENCE_MS = 4000;
const PULL_FRESH_MS = 3000;

const remoteCursors = new Map<string, number>();
const pendingPosts = new Map<string, AlertCursor>();
let postTimer: ReturnType<typeof setTimeout> | undefined;
let pulledAt = 0;
let pulling: Promise<unknown> | undefined;

export const placeKey = ({ mailbox, folder }: MailPlace) => `${mailboxKey(mailbox)}\0${folder || INBOX}`;

/** Read afresh each time, since two tabs share them. */
const deviceCursors = () => readStoredJson<Record<string, number>>(ALERT_CURSORS_KEY) ?? {};

/** Undefined for a folder that this device has never looked at. */
export function cursorOf(place: MailPlace): number | undefined {
  const own = deviceCursors()[placeKey(place)];
  return own === undefined ? undefined : Math.max(own, remoteCursors.get(placeKey(place)) ?? 0);
}

function postCursors(): void {
  for (const body of pendingPosts.values())
    void mailCall('POST /mail/messenger/alert-cursors', { body, keepalive: true });
  pendingPosts.clear();
  postTimer = undefined;
}

/** A cursor never moves back, and the server is not told what it has told us. */
export function advanceCursor(place: MailPlace, uid: number): void {
  const [key, cursors] = [placeKey(place), deviceCursors()];
  if (uid <= (cursors[key] ?? -1)) return;
  writeStoredJson(ALERT_CURSORS_KEY, { ...cursors, [key]: uid });
  if (uid <= (remoteCursors.get(key) ?? 0)) return;
  pendingPosts.set(key, { mailbox: place.mailbox, folder: place.folder, lastUid: uid });
  postTimer ??= setTimeout(postCursors, POST_DELAY_MS);
}

async function pullCursors(): Promise<void> {
  const result = await mailCall('GET /mail/messenger/alert-cursors');
  if (!result.ok) return;
  for (const cursor of result.data.cursors ?? []) {
    if (cursor.lastUid > (remoteCursors.get(placeKey(cursor)) ?? 0))
      remoteCursors.set(placeKey(cursor), cursor.lastUid);
  }
  pulledAt = Date.now();
}

/** Holds an alert back for four seconds at most. A later reply still counts. */
export async function syncRemoteCursors(): Promise<void> {
  if (Date.now() - pulledAt < PULL_FRESH_MS) return;
  pulling ??= Promise.race([pullCursors(), pause(PULL_PATIENCE_MS)]).finally(() => (pulling = undefined));
  await pulling;
}

onSessionEnd(() => {
  remoteCursors.clear();
  pendingPosts.clear();
  pulledAt = 0;
});
