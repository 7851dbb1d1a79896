import { signal } from '@preact/signals';
import { failureText, readResult } from '#core/requests/request.ts';
import { sendsSessionToken } from '#core/session/session-check.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { changeQueueState, online } from './net-state.ts';
import {
  type Author,
  isSameAuthor,
  listRefusals,
  listWrites,
  type MutationRecord,
  noteFailedAttempt,
  type RefusedWrite,
  refuseWrite,
  removeRefusal,
  removeWrite,
} from './queue-store.ts';
import { reviveBody } from './stored-body.ts';

const REPLAY_TIMEOUT_MS = 60_000;
const FIRST_RETRY_MS = 2000;
const LONGEST_RETRY_MS = 120_000;

/** The session ran out, the request timed out, or there were too many: none says that the write is wrong. */
const PASSING_REFUSALS = new Set([401, 408, 429]);

export const refusedWrites = signal<RefusedWrite[]>([]);

let isDraining = false;
let retryTimer: ReturnType<typeof setTimeout> | undefined;
let retryMs = FIRST_RETRY_MS;

export function currentAuthor(): Author | undefined {
  const userId = actor.peek()?.userId;
  return userId && sendsSessionToken() ? { tenantId: tenantId(), userId } : undefined;
}

/** Answers whether the row has left the queue. */
async function replay(row: MutationRecord): Promise<boolean> {
  const reply = await fetch(row.url, {
    method: row.method,
    headers: { ...row.headers, 'idempotency-key': row.idempotencyKey },
    body: reviveBody(row.body),
    credentials: 'same-origin',
    signal: AbortSignal.timeout(REPLAY_TIMEOUT_MS),
  }).catch(() => undefined);

  // A hotspot answers any request with its sign-in page, which says nothing of the write.
  const isStrayPage = reply?.headers.get('content-type')?.startsWith('text/html');
  if (reply?.ok && !isStrayPage) {
    await removeWrite(row);
    return true;
  }
  if (reply && reply.status >= 400 && reply.status < 500 && !PASSING_REFUSALS.has(reply.status)) {
    const result = await readResult(reply);
    const status = `HTTP ${reply.status}`;
    await refuseWrite(row, !result.ok && result.data.message ? failureText(result, status) : status);
    return true;
  }
  await noteFailedAttempt(row, reply ? `HTTP ${reply.status}` : 'network_error');
  return false;
}

/** A write that must wait holds back those after it, which may build on it. */
async function replayInOrder(): Promise<void> {
  for (const row of await listWrites(currentAuthor())) {
    if (!isSameAuthor(row, currentAuthor()) || !(await replay(row))) return;
    retryMs = FIRST_RETRY_MS;
  }
}

/** Tabs share the queue, and take turns. Without locks, the idempotency keys still keep each write single. */
function inTurn(pass: () => Promise<void>): Promise<void> {
  return 'locks' in navigator ? navigator.locks.request('vexla-net-drain', pass) : pass();
}

function retryLater(): void {
  clearTimeout(retryTimer);
  retryTimer = setTimeout(() => {
    retryMs = Math.min(retryMs * 2, LONGEST_RETRY_MS);
    void drainQueue();
  }, retryMs);
}

/** Reads what waits and what was refused, and plans the next pass. */
export async function reviewQueue(): Promise<void> {
  const queued = (await listWrites(currentAuthor())).length;
  refusedWrites.value = await listRefusals(currentAuthor());
  if (!online.peek()) return changeQueueState({ queued, status: 'offline' });
  changeQueueState({ queued, status: queued > 0 ? 'queued' : 'idle' });
  if (queued > 0) retryLater();
}

/** Answers false when no pass was made: offline, or with one already running. */
export async function drainQueue(): Promise<boolean> {
  if (isDraining || !online.peek()) return false;
  isDraining = true;
  changeQueueState({ status: 'syncing' });
  try {
    await inTurn(replayInOrder);
    changeQueueState({ lastSyncAt: Date.now() });
    await reviewQueue();
  } catch (error) {
    changeQueueState({ status: 'error', message: error instanceof Error ? error.message : String(error) });
  }
  isDraining = false;
  return true;
}

export async function dismissRefusals(): Promise<void> {
  await Promise.all(refusedWrites.peek().map(removeRefusal));
  await reviewQueue();
}
