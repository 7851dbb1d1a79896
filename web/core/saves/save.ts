import { KEPT_REPLY_HEADER } from '#contract/app/service-worker.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { fieldsOf } from '#contract/fields.ts';
import { randomUuid } from '../uuid.ts';
import { fingerprint } from './fingerprint.ts';
import { whileSaving } from './underway.ts';

const KEY_HEADER = 'idempotency-key';
const VERSION_HEADER = 'X-Record-Version';
const MOMENT = /T\d\d:\d\d:\d\d\.\d{3}Z/g;
/** After this long, the same request from another form or button is meant as a second one. */
const SAME_SAVE_FOR_MS = 10 * MINUTE_MS;

interface WriteInit extends RequestInit {
  method: string;
  headers: Record<string, string>;
}

/** `unknown` is a lost reply or a 5xx: the server may have stored the write. */
type Fate = 'stored' | 'refused' | 'unknown';

interface Write {
  address: string;
  /** With its key. */
  init: WriteInit;
  /** What it asks for, apart from the time of day at which it was put together. */
  content: string;
  fate: Fate;
  reply?: Response;
}

/** The state of a record that a save was worked out from. */
export interface RecordVersion {
  id: string;
  updatedAt: string;
}

export interface AttemptOptions {
  /** Nothing was edited since the last attempt, so a body can differ only in what the page makes up, such as an id. */
  isRepeat?: boolean;
  /** Named in the first write to this record, which is refused if the record has changed since. */
  version?: RecordVersion | undefined;
  /** Only what is left of an earlier save is wanted: an update that is stored has had its turn. */
  completes?: boolean;
}

/** One press of Save. */
interface Attempt extends AttemptOptions {
  /** The writes of earlier attempts that this one has not come to yet. */
  earlier: Write[];
  made: Write[];
  readFailed: boolean;
  /** Each update was worked out from a fresh read, and is never replaced by an earlier one. */
  updatesAnew?: boolean;
  isOutdated?: boolean;
}

/** The last of these gets the page's writes: a save may open a form of its own. */
const running: Attempt[] = [];

/** Whether a write made now belongs to a save, which then tells how it ended. */
export const isWithinSave = () => running.length > 0;

/** While one of these runs, no read is answered from what was kept earlier. */
let freshReads = 0;

/** Reads what the server holds at this moment. */
export async function readAfresh<Outcome>(read: () => Promise<Outcome>): Promise<Outcome> {
  const attempt = running.at(-1);
  if (attempt) attempt.updatesAnew = true;
  globalThis.__vexlaEarlyReads?.clear();
  freshReads += 1;
  try {
    return await read();
  } finally {
    freshReads -= 1;
  }
}

/** Saves that failed, for whoever closes the form, or presses a row's button, and asks for the same again. */
let unfinished: { writes: Write[]; at: number }[] = [];

async function fateOf(reply: Response): Promise<Fate> {
  if (reply.status >= 400 && reply.status < 500) return 'refused';
  if (!reply.ok) return 'unknown';
  const copy = reply.clone();
  return reply.status === 204 || (await copy.json().catch(() => null)) ? 'stored' : 'unknown';
}

/** Some of the server's paths take changes by POST. */
const isUpdate = ({ init, address }: Write) =>
  init.method === 'PUT' || init.method === 'PATCH' || /(settings|\/update)(\?|$)/.test(address);

async function deliver(write: Write, signal?: RequestInit['signal']): Promise<Response> {
  if (write.reply) return write.reply.clone();
  const reply = await fetch(write.address, { ...write.init, signal });
  write.fate = await fateOf(reply);
  if (write.fate === 'stored') write.reply = reply.clone();
  return reply;
}

/** `/schedules/7/pause` and `/schedules/7/resume` concern one record. */
function areRelated(one: Write, other: Write): boolean {
  const parentOf = ({ address }: Write) => address.replace(/\/[^/]*(\?.*)?$/, '');
  return one.address.startsWith(parentOf(other)) || other.address.startsWith(parentOf(one));
}

function takeUnfinished(content: string): Write[] {
  unfinished = unfinished.filter(({ at }) => Date.now() - at < SAME_SAVE_FOR_MS);
  return unfinished.find(({ writes }) => writes[0]?.content === content)?.writes.slice() ?? [];
}

/** The earlier write that this one repeats. A refused one is not repeated, which frees its key. */
function takeEarlier(attempt: Attempt, fresh: Write): Write | undefined {
  const { address, init, content } = fresh;
  if (attempt.updatesAnew && isUpdate(fresh) && !attempt.completes) return undefined;
  if (attempt.made.length + attempt.earlier.length === 0) attempt.earlier = takeUnfinished(content);
  const same = attempt.earlier.find((write) => write.content === content);
  const alike = attempt.earlier.filter((write) => write.address === address && write.init.method === init.method);
  const found = same ?? (attempt.isRepeat ? alike[0] : undefined);
  if (!found) return undefined;
  // Alike writes before it were left out by the screen itself, and must not be taken for later ones.
  const passed = alike.slice(0, alike.indexOf(found)).filter(({ fate }) => attempt.isRepeat && fate === 'stored');
  attempt.made.push(...passed);
  attempt.earlier = attempt.earlier.filter((write) => write !== found && !passed.includes(write));
  const isOld = attempt.updatesAnew && isUpdate(fresh) && found.fate !== 'stored';
  return found.fate === 'refused' || isOld ? undefined : found;
}

async function readNow(address: string, init: WriteInit): Promise<Response> {
  if (freshReads === 0) return fetch(address, init);
  const reply = await fetch(address, { ...init, cache: 'reload' });
  if (reply.headers.has(KEPT_REPLY_HEADER)) throw new TypeError('The server cannot be reached.');
  return reply;
}

/** The headers of the first write to the record whose version is known. */
function takeVersion(attempt: Attempt, address: string): Record<string, string> {
  const { version } = attempt;
  const path = address.replace(/\?.*/, '');
  if (!version || !path.endsWith(`/${encodeURIComponent(version.id)}`)) return {};
  attempt.version = undefined;
  return { [VERSION_HEADER]: version.updatedAt };
}

async function tellsOutdated(reply: Response): Promise<boolean> {
  if (reply.status !== 409) return false;
  const refusal: unknown = await reply
    .clone()
    .json()
    .catch(() => null);
  return fieldsOf(refusal).error === 'outdated';
}

async function readDuring(attempt: Attempt, read: Promise<Response>): Promise<Response> {
  const reply = await read.catch(() => undefined);
  if (!reply?.ok) attempt.readFailed = true;
  return read;
}

/** `fetch`, but a write that belongs to a save carries a key, and is not sent again once it is stored. */
export async function fetchOnce(address: string, init: WriteInit): Promise<Response> {
  const attempt = running.at(-1);
  if (init.method === 'GET') {
    const read = readNow(address, init);
    return attempt ? readDuring(attempt, read) : read;
  }
  if (!attempt || KEY_HEADER in init.headers) return fetch(address, init);

  const fresh: Write = {
    address,
    init: { ...init, headers: { ...init.headers, ...takeVersion(attempt, address), [KEY_HEADER]: randomUuid() } },
    content: fingerprint([init.method, address, init.headers, init.body]).replaceAll(MOMENT, ''),
    fate: 'unknown',
  };
  const write = takeEarlier(attempt, fresh) ?? fresh;
  attempt.made.push(write);
  const reply = await deliver(write, init.signal);
  attempt.isOutdated ||= await tellsOutdated(reply);
  return reply;
}

/** What is stored now outdates a failed save of the same record: pause, resume, pause must pause again. */
function forgetOutdated(made: Write[]): void {
  const stored = made.filter(({ fate }) => fate === 'stored');
  const isOutdated = (write: Write) => made.includes(write) || stored.some((later) => areRelated(write, later));
  unfinished = unfinished.filter(({ writes }) => !writes.some(isOutdated));
}

export interface Save {
  /** Runs `work`. Its writes belong to this save, and keep their keys until `finish`. */
  attempt<Outcome>(work: () => Outcome | Promise<Outcome>, options?: AttemptOptions): Promise<Outcome>;
  /** The last attempt was refused, since its record had changed after it was read. */
  isOutdated(): boolean;
  /** The server may hold a write that the page never heard of again. */
  isInDoubt(): boolean;
  /** Repeats the writes that are in doubt, unchanged, to learn what became of them. */
  settle(): Promise<Fate>;
  /** The whole save has succeeded: what follows is another one. */
  finish(): void;
}

/**
 * The writes of one form or action, over as many attempts as it takes to book each of them once. With `updatesAnew`
 * every attempt starts from a fresh read, so an update in doubt is not sent again: it might undo newer work.
 */
export function createSave({ updatesAnew = false } = {}): Save {
  let writes: Write[] = [];
  let isOutdated = false;
  const inDoubt = () => writes.filter((write) => write.fate === 'unknown' && !(updatesAnew && isUpdate(write)));

  return {
    async attempt(work, options) {
      const attempt: Attempt = { ...options, earlier: writes, made: [], readFailed: false, updatesAnew };
      running.push(attempt);
      try {
        return await work();
      } finally {
        running.splice(running.indexOf(attempt), 1);
        isOutdated = attempt.isOutdated ?? false;
        writes = [...attempt.made, ...attempt.earlier];
        forgetOutdated(attempt.made);
        // With every request answered, a screen that still fails has judged a reply ("not paid yet") and asks anew.
        if (!attempt.readFailed && writes.every(({ fate }) => fate === 'stored')) writes = [];
        if (writes.some(({ fate }) => fate !== 'refused')) unfinished.push({ writes, at: Date.now() });
      }
    },
    isOutdated: () => isOutdated,
    isInDoubt: () => inDoubt().length > 0,
    async settle() {
      const asked = inDoubt();
      await Promise.allSettled(asked.map((write) => deliver(write)));
      if (inDoubt().length > 0) return 'unknown';
      return asked.some(({ fate }) => fate === 'stored') ? 'stored' : 'refused';
    },
    finish() {
      unfinished = unfinished.filter((save) => save.writes !== writes);
      writes = [];
    },
  };
}

/** Like `saveOnce`, for a question whose answer the page need not wait for. */
export async function askOnce<Outcome extends { ok: boolean }>(work: () => Promise<Outcome>): Promise<Outcome> {
  const save = createSave();
  const outcome = await save.attempt(work);
  if (outcome.ok) save.finish();
  return outcome;
}

/** For a write outside a form. When it fails and the same is asked for again, the keys are the same too. */
export function saveOnce<Outcome extends { ok: boolean }>(work: () => Promise<Outcome>): Promise<Outcome> {
  return whileSaving(() => askOnce(work));
}
