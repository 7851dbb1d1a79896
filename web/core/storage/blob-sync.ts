import { type Fields, fieldsOf } from '#contract/fields.ts';
import {
  changesBetween,
  type Clash,
  clashesBetween,
  type JoinedDocument,
  PUSHES_NAMED,
  withChanges,
} from '#contract/joining.ts';
import { isSame } from '#contract/same-value.ts';
import { type Failure, isPassing, type Result, succeed } from '../requests/request.ts';
import { sessionReady } from '../session/session-ready.ts';
import { tenantId, token } from '../session/session-store.ts';
import { poll } from '../time/polling.ts';
import {
  isOutdated,
  MOST_BLOB_TRIES,
  OUTDATED,
  type ReadOptions,
  readTenantBlob,
  type TenantBlob,
  unwrap,
  versionRead,
  wrap,
  type WriteOptions,
  writeTenantBlob,
} from './tenant-blob.ts';
import { tenantText } from './tenant-storage.ts';
import { OLDER_MARK_PREFIX, unsentChanges } from './unsent-changes.ts';

const DEBOUNCE_MS = 350;
const BUSY_RETRY_MS = 400;
const POLL_MS = 60_000;
/** What was read longer ago is read again before anything is put on it. */
const READ_LASTS_MS = 3000;

/** The server would refuse the same again. An ended session says nothing of the data. */
const isRefusal = (result: Failure) => !isPassing(result) && ![401, 408].includes(result.status);

const isSameField = (one: Clash, other: Clash) =>
  one.member === other.member && one.field === other.field && fieldsOf(one.record).id === fieldsOf(other.record).id;

export interface BlobSource<Data> {
  /** The module's data as stored on this device; nothing when there is nothing to send. */
  loadLocal(): Data | null | undefined;
  /** Stores and shows the company's data, this device's unsent changes included. */
  applyRemote(data: Data): void;
  /**
   * What may be made of the company's data. Whatever else was changed here gives way, as to a later change; and what
   * others had changed gives way where it puts another value in its place.
   */
  permitted?(stored: Data, changed: Data): Data;
  /** Learns how each pull ended. After a success the device and the server hold the same. */
  onPulled?(result: Result): void;
  /** Others had changed the same: some of what was changed here has given way to theirs, or has replaced it. */
  onClash?(clashes: Clash[]): void;
  /** The server does not take what was changed here, which stays on this device. Told once. */
  onRefused?(refusal: Failure): void;
}

/** Where the server keeps the data, for a module with a path of its own. */
interface BlobRemote<Data> {
  read(options?: ReadOptions): Promise<Result<TenantBlob<Data>>>;
  write(data: Data, options: WriteOptions): Promise<Result<{ updatedAt?: string }>>;
}

function tenantBlob(key: string): BlobRemote<unknown> {
  return {
    read: (options) => readTenantBlob(key, options),
    write: (data, options) => writeTenantBlob(key, data, { unasked: true, ...options }),
  };
}

interface BlobRead {
  at: number;
  reply: Promise<Result<TenantBlob<unknown>>>;
  /** Once it has arrived. */
  blob?: TenantBlob<unknown> | undefined;
  /** The network may be back by the time that the change is sent. */
  hasFailed?: boolean;
}

export interface BlobSync<Data = unknown> {
  /** The local data is being changed, and `push` follows. What the server holds is read meanwhile. */
  prepare(): void;
  /** The local data has changed: sends it soon. */
  push(): void;
  pull(): Promise<void>;
  /** Another tab's copy of the data, with what this one has changed meanwhile. */
  joined(data: Data): Data;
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

/**
 * Mirrors one small collection to the server, so that every device of the company sees the same. Only what was changed
 * on this device is put on the server's copy, record by record and field by field.
 */
export function VexlaBlobSync<Data>(key: string, source: BlobSource<Data>, remote?: BlobRemote<Data>): BlobSync<Data>;
export function VexlaBlobSync(
  key: string,
  source: BlobSource<unknown>,
  remote: BlobRemote<unknown> = tenantBlob(key),
): BlobSync {
  const unsent = unsentChanges(key);
  /** The local data, as far as its changes are noted. */
  let noted: Fields | undefined;
  /** The company that the local data belongs to. The page may outlive a switch to another by a moment. */
  let owner = '';
  let isChanging = false;
  let pushTimer: ReturnType<typeof setTimeout> | undefined;
  let isSending = false;
  /** Sends the write that is on its way once more, in a way that outlives the page. */
  let repeatWrite: (() => void) | undefined;
  let lastRead: BlobRead | undefined;
  let seenVersion: string | null = null;
  let pulls = 0;
  /** A strict server may refuse a member that it does not know. */
  let namesPushes = true;
  let hasToldRefusal = false;

  const isSignedIn = () => Boolean(token.peek() && tenantId()) && (!owner || owner === tenantId());
  const localData = () => wrap(attempt(source.loadLocal) ?? {});

  function start() {
    owner ||= tenantId();
    if (noted || !tenantId()) return;
    noted = localData();
    // Older releases kept only a mark, so any record of this copy may be the one that was changed.
    const olderMark = tenantText(`${OLDER_MARK_PREFIX}${key}:`);
    if (!olderMark.read()) return;
    unsent.add(changesBetween({}, noted, 0));
    olderMark.write(null);
  }

  function noteChanges() {
    const local = localData();
    unsent.add(changesBetween(noted ?? {}, local, Date.now()));
    noted = { ...noted, ...local };
  }

  function joined(data: unknown): unknown {
    if (isChanging) noteChanges();
    const { pushes: _pushes, ...document } = withChanges(wrap(data), unsent.all()).document;
    noted = document;
    return unwrap(document);
  }

  function show({ data, updatedAt }: TenantBlob<unknown>) {
    if (!isSignedIn()) return;
    seenVersion = updatedAt;
    if (data !== null) attempt(() => source.applyRemote(joined(data)));
  }

  function startRead(options?: ReadOptions): BlobRead {
    const read: BlobRead = { at: Date.now(), reply: remote.read(options) };
    void read.reply.then((result) => {
      if (result.ok) read.blob = result.data;
      else read.hasFailed = true;
    });
    return read;
  }

  /** What was read before the latest push, of whichever tab, may lack what that brought. */
  const isCurrent = ({ at }: BlobRead) => at > unsent.confirmedAt();

  function takeLastRead(): BlobRead | undefined {
    const read = lastRead;
    lastRead = undefined;
    return read && !read.hasFailed && isCurrent(read) && Date.now() - read.at < READ_LASTS_MS ? read : undefined;
  }

  function prepare() {
    start();
    isChanging = true;
    if (isSignedIn() && !isSending) lastRead = takeLastRead() ?? startRead({ cache: 'no-store' });
  }

  function permitted(before: Fields, joint: JoinedDocument, isFirst: boolean): JoinedDocument {
    const document = source.permitted && !isFirst && wrap(source.permitted(unwrap(before), unwrap(joint.document)));
    const refused = document ? clashesBetween(document, joint.document) : [];
    if (!document || refused.length === 0) return joint;
    const gaveWay = joint.clashes.filter(({ hasReplaced }) => !hasReplaced);
    const given = clashesBetween(document, before);
    const told = refused.map((clash): Clash => {
      const { own, theirs } = clash;
      const isTheirs = given.some((other) => isSameField(other, clash) && isSame(other.own, own));
      return isTheirs ? { ...clash, own: theirs, theirs: own, hasReplaced: true } : clash;
    });
    return { document, clashes: [...gaveWay, ...told], isOverruled: true };
  }

  /** Puts the unsent changes on what the server holds. */
  async function write(stored: TenantBlob<unknown>, keepalive = false): Promise<Result> {
    const before = wrap(stored.data ?? noted ?? {});
    const pushes = Array.isArray(before.pushes) ? before.pushes : [];
    unsent.forget(pushes);
    const joint = permitted(
      before,
      withChanges(before, unsent.all(), Date.parse(stored.updatedAt ?? '') || 0),
      stored.data === null,
    );
    const { document, clashes } = joint;
    const push = unsent.startPush();
    let result: Result<{ updatedAt?: string | null }> = succeed(stored);
    if (stored.data === null || !isSame(before, document)) {
      if (!namesPushes) delete document.pushes;
      else if (!('_value' in document)) document.pushes = [...pushes, push].slice(-PUSHES_NAMED);
      const headers = { ...versionRead(stored), 'idempotency-key': push };
      const send = (options: WriteOptions) => remote.write(unwrap(document), { ...options, headers });
      if (!keepalive) repeatWrite = () => void send({ keepalive: true });
      result = await send({ keepalive });
      repeatWrite = undefined;
    }
    if (isOutdated(result)) return result;
    if (!result.ok) {
      if (document.pushes && isRefusal(result)) {
        namesPushes = false;
        const plain = await write(stored, keepalive);
        namesPushes = !plain.ok;
        return plain;
      }
      // What others have changed is shown all the same.
      if (stored.updatedAt !== seenVersion) show(stored);
      if (isRefusal(result) && !hasToldRefusal) source.onRefused?.(result);
      hasToldRefusal ||= isRefusal(result);
      return result;
    }

    unsent.confirm(push);
    const updatedAt = result.data.updatedAt ?? null;
    if (stored.updatedAt === seenVersion && !joint.isOverruled) seenVersion = updatedAt;
    else show({ data: document, updatedAt });
    if (clashes.length > 0) source.onClash?.(clashes);
    return result;
  }

  async function send(tries = MOST_BLOB_TRIES): Promise<Result> {
    isSending = true;
    const read = takeLastRead() ?? startRead({ cache: 'no-store' });
    const reply = await read.reply;
    const stored = reply.ok && !isCurrent(read) ? OUTDATED : reply;
    const result = stored.ok && isSignedIn() ? await write(stored.data) : stored;
    isSending = false;
    return isOutdated(result) && tries > 1 ? send(tries - 1) : result;
  }

  function schedule(delay: number) {
    clearTimeout(pushTimer);
    pushTimer = setTimeout(() => {
      pushTimer = undefined;
      if (isSending) schedule(BUSY_RETRY_MS + DEBOUNCE_MS);
      else if (isSignedIn()) void send();
    }, delay);
  }

  async function pull() {
    if (!isSignedIn() || pushTimer || isSending) return;
    start();
    const ownPull = ++pulls;
    if (Object.keys(unsent.all()).length > 0) {
      const sent = await send();
      return source.onPulled?.(sent);
    }

    const read = startRead();
    const result = await read.reply;
    // The later pull will tell.
    if (ownPull !== pulls) return;
    if (result.ok && isCurrent(read) && result.data.updatedAt !== seenVersion) show(result.data);
    source.onPulled?.(result);
    if (result.ok && result.data.data === null && !isChanging) noted = localData();
  }

  function flush() {
    if (!isSignedIn()) return;
    const repeat = repeatWrite;
    repeatWrite = undefined;
    if (repeat) return repeat();
    const stored = pushTimer && takeLastRead()?.blob;
    // Without it the change leaves by the timer, or at the next start.
    if (!stored) return;
    clearTimeout(pushTimer);
    pushTimer = undefined;
    isSending = true;
    // Such a request may carry only 64 KiB. If the page lives on, an ordinary one takes what it could not.
    void write(stored, true).then((result) => {
      isSending = false;
      if (!result.ok) schedule(DEBOUNCE_MS);
    });
  }

  const followVisibility = () => (document.hidden ? flush() : void pull());
  const lifetime = new AbortController();
  const { signal } = lifetime;
  void poll(pull, { everyMs: POLL_MS, signal });
  for (const event of ['focus', 'online']) window.addEventListener(event, pull, { signal });
  for (const event of ['pagehide', 'beforeunload']) window.addEventListener(event, flush, { signal });
  document.addEventListener('visibilitychange', followVisibility, { signal });
  void sessionReady.then(() => signal.aborted || void pull());
  start();

  return {
    prepare,
    push() {
      noted ??= {};
      if (!isChanging) prepare();
      noteChanges();
      isChanging = false;
      schedule(DEBOUNCE_MS);
    },
    pull,
    joined(data) {
      // The other tab may be behind this one.
      seenVersion = null;
      return joined(data);
    },
    destroy: () => lifetime.abort(),
  };
}
