import { createModuleData } from '../requests/module-data.ts';
import { mapResult, type Result } from '../requests/request.ts';
import { locationHeaders } from '../session/fetch/request-headers.ts';
import { sessionReady } from '../session/session-ready.ts';
import { tenantId, token } from '../session/session-store.ts';
import { poll } from '../time/polling.ts';
import { randomUuid } from '../uuid.ts';
import { tenantText } from './tenant-storage.ts';

const DEBOUNCE_MS = 350;
const BUSY_RETRY_MS = 400;
const POLL_MS = 60_000;

const blobs = createModuleData({ headers: locationHeaders });

export interface TenantBlob<Data> {
  /** Null when nothing was ever stored. */
  data: Data | null;
  updatedAt: string | null;
}

/** The server stores only objects, so a list or a plain value travels as `{ _value }`. */
function wrap(value: unknown): object {
  return typeof value === 'object' && value && !Array.isArray(value) ? value : { _value: value };
}

function isWrapped(data: unknown): data is { _value: unknown } {
  return typeof data === 'object' && data !== null && Object.keys(data).join() === '_value';
}

export function readTenantBlob<Data>(key: string): Promise<Result<TenantBlob<Data>>>;
export async function readTenantBlob(key: string): Promise<Result<TenantBlob<unknown>>> {
  const result = await blobs.call('GET /tenants/blob/:key', { params: { key } });
  return mapResult(result, ({ data = null, updatedAt = null }) => ({
    data: isWrapped(data) ? data._value : data,
    updatedAt,
  }));
}

export function writeTenantBlob(key: string, value: unknown, { keepalive = false } = {}) {
  return blobs.call('PUT /tenants/blob/:key', { params: { key }, body: { data: wrap(value) }, keepalive });
}

export interface BlobSource<Data> {
  /** The module's data as stored on this device; nothing when there is nothing to send. */
  loadLocal(): Data | null | undefined;
  /** Stores and shows another device's data. */
  applyRemote(data: Data): void;
  /** For data that is merged: takes what the server holds into the local data, before each push. */
  absorb?(data: Data): void;
  /** Learns how each pull ended. After a success the device and the server hold the same. */
  onPulled?(result: Result): void;
}

/** Where the server keeps the data, for a module with a path of its own. */
interface BlobRemote<Data> {
  read(): Promise<Result<TenantBlob<Data>>>;
  write(data: Data, options?: { keepalive: boolean }): Promise<Result<{ updatedAt?: string }>>;
}

function tenantBlob<Data>(key: string): BlobRemote<Data> {
  return { read: () => readTenantBlob<Data>(key), write: (data, options) => writeTenantBlob(key, data, options) };
}

export interface BlobSync {
  /** The local data has changed: sends it soon. */
  push(): void;
  pull(): Promise<void>;
  destroy(): void;
}

function attempt<Value>(action: () => Value): Value | null {
  try {
    return action();
  } catch (error) {
    console.warn('[blob-sync]', error);
    return null;
  }
}

/** Mirrors one small collection to the server, so that every device of the company sees the same. The last writer wins. */
export function VexlaBlobSync<Data>(key: string, source: BlobSource<Data>, remote = tenantBlob<Data>(key)): BlobSync {
  // Names the latest change that the server has not confirmed. It outlives the page, and no pull is applied while it stands.
  const unsentChange = tenantText(`vexla-blob-dirty:${key}:`);
  let pushTimer: ReturnType<typeof setTimeout> | undefined;
  let pushing = false;
  let seenVersion: string | null = null;
  // Counts pushes and pulls, so that a reply to a pull is dropped when anything has happened since it was asked for.
  let turn = 0;
  let pulls = 0;

  const isSignedIn = () => Boolean(token.peek() && tenantId());

  function schedule(delay: number) {
    clearTimeout(pushTimer);
    pushTimer = setTimeout(() => {
      pushTimer = undefined;
      if (pushing) schedule(BUSY_RETRY_MS + DEBOUNCE_MS);
      else void send();
    }, delay);
  }

  async function absorbRemote(): Promise<boolean> {
    pushing = true;
    const result = await remote.read();
    pushing = false;
    const data = result.ok ? result.data.data : null;
    if (data !== null) attempt(() => source.absorb?.(data));
    return result.ok;
  }

  /** Answers the server's reply, or nothing when nothing was sent. */
  async function send(options?: { keepalive: boolean }): Promise<Result | undefined> {
    if (!isSignedIn() || (source.absorb && !(await absorbRemote()))) return undefined;
    const change = unsentChange.read();
    const value = attempt(source.loadLocal);
    let result;
    if (value != null) {
      pushing = true;
      result = await remote.write(value, options);
      pushing = false;
      if (!result.ok) return result;
      seenVersion = result.data.updatedAt ?? seenVersion;
    }
    if (unsentChange.read() === change) unsentChange.write(null);
    return result;
  }

  async function pull() {
    if (!isSignedIn() || pushTimer || pushing) return;
    const ownTurn = ++turn;
    const ownPull = ++pulls;
    const sent = unsentChange.read() ? await send() : undefined;
    if (sent) return source.onPulled?.(sent);

    const result = await remote.read();
    // The later pull will tell. A later push has made this reply out of date, but is itself the newest.
    if (ownPull !== pulls) return;
    if (result.ok && turn === ownTurn && !unsentChange.read()) adopt(result.data);
    source.onPulled?.(result);
  }

  function adopt({ data, updatedAt }: TenantBlob<Data>) {
    if (data === null || !updatedAt || updatedAt === seenVersion) return;
    seenVersion = updatedAt;
    attempt(() => source.applyRemote(data));
  }

  function flush() {
    if (!pushTimer && !pushing) return;
    clearTimeout(pushTimer);
    pushTimer = undefined;
    // Such a request may carry only 64 KiB. If the page lives on, an ordinary one takes what it could not.
    void send({ keepalive: true }).then((result) => result?.ok === false && schedule(DEBOUNCE_MS));
  }

  const followVisibility = () => (document.hidden ? flush() : void pull());
  const lifetime = new AbortController();
  const { signal } = lifetime;
  void poll(pull, { everyMs: POLL_MS, signal });
  for (const event of ['focus', 'online']) window.addEventListener(event, pull, { signal });
  for (const event of ['pagehide', 'beforeunload']) window.addEventListener(event, flush, { signal });
  document.addEventListener('visibilitychange', followVisibility, { signal });
  void sessionReady.then(() => signal.aborted || void pull());

  return {
    push() {
      turn += 1;
      unsentChange.write(randomUuid());
      schedule(DEBOUNCE_MS);
    },
    pull,
    destroy: () => lifetime.abort(),
  };
}
