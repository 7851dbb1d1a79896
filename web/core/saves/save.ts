import { KEPT_REPLY_HEADER } from '#contract/app/service-worker.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { fieldsOf } from '#contract/fields.ts';
import { randomUuid } from '../uuid.ts';
import { fingerprint } from './fingerprint.ts';
import { whileSaving } from './underway.ts';

/**
 * A save is what one press of Save asks for, over as many presses as it takes. Each of its writes carries a key, and
 * the server books a key once, however often it comes. After a press, the state of the save says what follows:
 *
 *                  ┌─────────────── a form reads the record again and joins both changes ───────────────┐
 *                  ▼                                                                                    │
 *   press ─▶ its writes go out ─┬─▶ outdated    somebody has changed the record since it was read ──────┘
 *                               ├─▶ finished    all is stored: the next press is another save, with new keys
 *                               ├─▶ unfinished  the next press sends only the rest; what was refused gets a new key
 *                               └─▶ in doubt    a reply was lost, or a 5xx came: the write may be stored or not
 *
 * In doubt, the same press sends the same keys again, also from a form that was closed and filled in anew. If the
 * values were edited since, `#ui/form/form-save.ts` first asks the server to give the lost write up (`settle`). If it has
 * nothing of it, the edits go out; if it is stored, the earlier save is completed, and the person is told that the edits
 * are not in it.
 * An update is never in doubt where the record was read for it, since the next press reads again.
 */
export type SaveState = 'finished' | 'unfinished' | 'in doubt' | 'outdated';

/** A press asks for something new, for the same as the last one, or only for what is left of an earlier save. */
export type Press = 'new' | 'again' | 'rest';

/** The state of a record that a save was worked out from. */
export interface RecordVersion {
  id: string;
  updatedAt: string;
}

/** A record that was read for this press. Only the first write to it names the version: it outdates that itself. */
export interface RecordRead {
  version?: RecordVersion | undefined;
}

export interface PressOptions {
  press?: Press;
  read?: RecordRead | undefined;
}

export interface Save {
  /** One press: runs `work`, whose writes belong to this save. */
  attempt<Outcome>(work: () => Outcome | Promise<Outcome>, options?: PressOptions): Promise<Outcome>;
  state(): SaveState;
  /** Gives up the writes that are in doubt, or learns what became of them. */
  settle(): Promise<Settled>;
}

/** After `unknown` all is as it was before. Its reply says why, where one came. */
export type Settled = { fate: 'stored' | 'refused' } | { fate: 'unknown'; reply: Response | undefined };

const KEY_HEADER = 'idempotency-key';
const VERSION_HEADER = 'X-Record-Version';
const GIVE_UP_HEADER = 'X-Give-Up';
/** Sign in, too slow, too often: of a write that was sent before, these don't say whether it is stored. */
const SAY_NOTHING_OF_BEFORE = [401, 408, 429];
/** When a body was put together. A time that somebody chose is on the full minute, and part of what is asked for. */
const MOMENT = /T\d\d:\d\d:(?!00\.000)\d\d\.\d{3}Z/g;
const CHOSEN_TIME = /[\d-]{10}T[\d:.]+Z/g;
/** After this long, the same request from another form or button is meant as a second one. */
const SAME_SAVE_FOR_MS = 10 * MINUTE_MS;

interface WriteInit extends RequestInit {
  method: string;
  headers: Record<string, string>;
}

/** `unknown` is a lost reply or a 5xx: the server may have stored the write. */
type Fate = 'stored' | 'refused' | 'outdated' | 'unknown';

interface Write {
  address: string;
  /** With its key. */
  init: WriteInit;
  /** What it asks for, apart from the time of day, the language and the session in which it was put together. */
  content: string;
  /** The same without the present minute, which a form proposes: opened again, it proposes a later one. */
  timeless: string;
  /** An update of what was just read. The next press reads and works it out again, so that it undoes no newer work. */
  isFreshUpdate: boolean;
  fate: Fate;
  /** It has been sent while there was a connection. */
  hasLeft?: boolean;
  /** Whether the server's last answer was a 500. The same answer to a repeat says that it can't store this at all. */
  hasFailed?: boolean;
  reply?: Response;
}

const isInDoubt = ({ fate, isFreshUpdate }: Write) => fate === 'unknown' && !isFreshUpdate;

/** One press. */
interface Attempt {
  press: Press;
  version: RecordVersion | undefined;
  /** The writes of earlier presses that this one has not come to yet. */
  earlier: Write[];
  made: Write[];
  /** Its updates are worked out from what the server held a moment ago. */
  hasFreshRead: boolean;
  readFailed: boolean;
}

/** The last of these gets the page's writes: a save may open a form of its own. */
const running: Attempt[] = [];

/** Whether a write made now belongs to a save, which then tells how it ended. */
export const isWithinSave = () => running.length > 0;

/** Whether what is saved now was sent before and may be stored, so that a search for duplicates would find it itself. */
export function isSentBefore(): boolean {
  const attempt = running.at(-1);
  return attempt?.press === 'rest' || (attempt?.earlier.some(isInDoubt) ?? false);
}

/** While one of these runs, no read is answered from what was kept earlier. */
let freshReads = 0;

/** Reads what the server holds at this moment. */
export async function readAfresh<Outcome>(read: () => Promise<Outcome>): Promise<Outcome> {
  const attempt = running.at(-1);
  if (attempt) attempt.hasFreshRead = true;
  globalThis.__vexlaEarlyReads?.clear();
  freshReads += 1;
  try {
    return await read();
  } finally {
    freshReads -= 1;
  }
}

async function readNow(address: string, init: WriteInit): Promise<Response> {
  if (freshReads === 0) return fetch(address, init);
  const reply = await fetch(address, { ...init, cache: 'reload' });
  if (reply.headers.has(KEPT_REPLY_HEADER)) throw new TypeError('The server cannot be reached.');
  return reply;
}

async function readDuring(attempt: Attempt, read: Promise<Response>): Promise<Response> {
  const reply = await read.catch(() => undefined);
  if (!reply?.ok) attempt.readFailed = true;
  return read;
}

/**
 * Saves that failed, for whoever closes the form, or presses a row's button, and asks for the same again. So are those that
 * the screen calls done although a reply was lost, as a meeting is postponed without its notice.
 */
let failedSaves: { writes: Write[]; at: number }[] = [];

const isSameRequest = (one: Write, other: Write) => one.content === other.content || one.timeless === other.timeless;

function takeFailed(fresh: Write): Write[] {
  failedSaves = failedSaves.filter(({ at }) => Date.now() - at < SAME_SAVE_FOR_MS);
  for (const { writes } of failedSaves) {
    const isAskedAgain = (write: Write, place: number) =>
      (place === 0 || isInDoubt(write)) && isSameRequest(write, fresh);
    const place = writes.findIndex(isAskedAgain);
    if (place >= 0) return writes.slice(place);
  }
  return [];
}

/** `/schedules/7/pause` and `/schedules/7/resume` concern one record. */
function areRelated(one: Write, other: Write): boolean {
  const parentOf = ({ address }: Write) => address.replace(/\/[^/]*(\?.*)?$/, '');
  return one.address.startsWith(parentOf(other)) || other.address.startsWith(parentOf(one));
}

/** What is stored now overtakes a failed save of the same record: pause, resume, pause must pause again. */
function forgetOvertaken(made: Write[]): void {
  const stored = made.filter(({ fate }) => fate === 'stored');
  const isOvertaken = (write: Write) => made.includes(write) || stored.some((later) => areRelated(write, later));
  failedSaves = failedSaves.filter(({ writes }) => !writes.some(isOvertaken));
}

/** The headers of the first write to the record whose version is known. */
function takeVersion(attempt: Attempt, address: string): Record<string, string> {
  const { version } = attempt;
  const path = address.replace(/\?.*/, '');
  if (!version || !path.endsWith(`/${encodeURIComponent(version.id)}`)) return {};
  attempt.version = undefined;
  return { [VERSION_HEADER]: version.updatedAt };
}

/** The earlier write that this one repeats, with its key. One that was refused is not repeated, but sent as a new one. */
function takeEarlier(attempt: Attempt, fresh: Write): Write | undefined {
  const { address, init } = fresh;
  if (fresh.isFreshUpdate && attempt.press !== 'rest') return undefined;
  if (attempt.made.length + attempt.earlier.length === 0) attempt.earlier = takeFailed(fresh);
  const alike = attempt.earlier.filter((write) => write.address === address && write.init.method === init.method);
  const isSamePress = attempt.press !== 'new';
  // On the same press, a body can differ only in what the page makes up, such as an id.
  const found = attempt.earlier.find((write) => isSameRequest(write, fresh)) ?? (isSamePress ? alike[0] : undefined);
  if (!found) return undefined;
  // Alike writes before it were left out by the screen itself, and must not be taken for later ones.
  const passed = alike.slice(0, alike.indexOf(found)).filter(({ fate }) => isSamePress && fate === 'stored');
  attempt.made.push(...passed);
  attempt.earlier = attempt.earlier.filter((write) => write !== found && !passed.includes(write));
  return found.fate === 'stored' || isInDoubt(found) ? found : undefined;
}

async function fateOf(reply: Response): Promise<Fate> {
  const copy = reply.clone();
  const body: unknown = reply.status === 204 || (await copy.json().catch(() => null));
  if (reply.status === 409 && fieldsOf(body).error === 'outdated') return 'outdated';
  if (reply.status >= 400 && reply.status < 500) return 'refused';
  return reply.ok && body ? 'stored' : 'unknown';
}

async function isGivenUp(reply: Response): Promise<boolean> {
  if (reply.status !== 409) return false;
  const copy = reply.clone();
  return fieldsOf(await copy.json().catch(() => null)).error === 'given_up';
}

/** Without a network, no request leaves the device. A server on the device itself is reached all the same. */
const isCutOff = () => navigator.onLine === false && !/^(localhost|127\.0\.0\.1|\[::1\])$/.test(location.hostname);

async function send(write: Write, init: RequestInit = {}): Promise<Response> {
  const isRepeat = write.hasLeft;
  write.hasLeft ||= !isCutOff();
  try {
    const reply = await fetch(write.address, { ...write.init, ...init });
    write.fate = isRepeat && SAY_NOTHING_OF_BEFORE.includes(reply.status) ? 'unknown' : await fateOf(reply);
    write.hasFailed = reply.status === 500;
    if (write.fate === 'stored') write.reply = reply.clone();
    return reply;
  } finally {
    // The network may have come back meanwhile.
    write.hasLeft ||= !isCutOff();
  }
}

async function deliver(write: Write, signal?: RequestInit['signal']): Promise<Response> {
  if (write.reply) return write.reply.clone();
  const reply = await send(write, { signal });
  if (!(await isGivenUp(reply))) return reply;
  // It was given up for a correction that has been taken back.
  write.init.headers = { ...write.init.headers, [KEY_HEADER]: randomUuid() };
  return send(write, { signal });
}

/** Has the server do nothing for this write, unless it has begun: then its true outcome is the answer. */
async function giveUp(write: Write): Promise<Response | undefined> {
  if (write.hasLeft) return send(write, { headers: { ...write.init.headers, [GIVE_UP_HEADER]: '1' } });
  write.fate = 'refused';
  return undefined;
}

/** `fetch`, but a write that belongs to a save carries a key, and is not sent again once it is stored. */
export async function fetchOnce(address: string, init: WriteInit, isUpdate: boolean): Promise<Response> {
  const attempt = running.at(-1);
  if (init.method === 'GET') {
    const read = readNow(address, init);
    return attempt ? readDuring(attempt, read) : read;
  }
  if (!attempt || KEY_HEADER in init.headers) return fetch(address, init);

  const { 'Accept-Language': _language, Authorization: token, ...headers } = init.headers;
  const content = fingerprint([init.method, address, headers, init.body]).replaceAll(MOMENT, '');
  const fresh: Write = {
    address,
    init: { ...init, headers: { ...init.headers, ...takeVersion(attempt, address), [KEY_HEADER]: randomUuid() } },
    content,
    timeless: content.replaceAll(CHOSEN_TIME, (time) =>
      Math.abs(Date.now() - Date.parse(time)) < SAME_SAVE_FOR_MS ? '' : time,
    ),
    isFreshUpdate: attempt.hasFreshRead && isUpdate,
    fate: 'unknown',
  };
  const write = takeEarlier(attempt, fresh) ?? fresh;
  // Whoever was asked to sign in again has another one by now.
  if (token) write.init.headers.Authorization = token;
  attempt.made.push(write);
  return deliver(write, init.signal);
}

function stateAfter({ made, earlier, readFailed, hasFreshRead }: Attempt): SaveState {
  const writes = [...made, ...earlier];
  if (writes.some(isInDoubt)) return 'in doubt';
  if (hasFreshRead && made.some(({ fate }) => fate === 'outdated')) return 'outdated';
  // With every request answered, a screen that still fails has judged a reply ("not paid yet") and asks anew.
  return !readFailed && writes.every(({ fate }) => fate === 'stored') ? 'finished' : 'unfinished';
}

export function createSave(): Save {
  let writes: Write[] = [];
  let state: SaveState = 'finished';

  return {
    async attempt(work, { press = 'new', read } = {}) {
      const attempt: Attempt = {
        press,
        version: read?.version,
        earlier: writes,
        made: [],
        hasFreshRead: read !== undefined,
        readFailed: false,
      };
      running.push(attempt);
      let outcome: unknown;
      try {
        return (outcome = await work());
      } finally {
        running.splice(running.indexOf(attempt), 1);
        forgetOvertaken(attempt.made);
        state = fieldsOf(outcome).ok ? 'finished' : stateAfter(attempt);
        const all = [...attempt.made, ...attempt.earlier];
        writes = state === 'finished' ? [] : all;
        if (all.some(isInDoubt) || writes.some(({ fate }) => fate === 'stored' || fate === 'unknown'))
          failedSaves.push({ writes: all, at: Date.now() });
      }
    },
    state: () => state,
    async settle() {
      const asked = writes.filter(isInDoubt);
      // Of a save that is stored in part, the rest is done too: sent anew, a corrected row would be stored twice.
      const ask = writes.some(({ fate }) => fate === 'stored') ? deliver : giveUp;
      const askAbout = async (write: Write) => {
        const { hasFailed } = write;
        const reply = await ask(write).catch(() => undefined);
        if (hasFailed && write.hasFailed) write.fate = 'refused';
        return isInDoubt(write) ? reply : undefined;
      };
      const replies = await Promise.all(asked.map(askAbout));
      if (asked.some(isInDoubt)) return { fate: 'unknown', reply: replies.find(Boolean) };
      return { fate: asked.some(({ fate }) => fate === 'stored') ? 'stored' : 'refused' };
    },
  };
}

/** For a question whose answer the page need not wait for. */
export const askOnce = <Outcome extends { ok: boolean }>(work: () => Promise<Outcome>) => createSave().attempt(work);

/** For a write outside a form. When it fails and the same is asked for again, the keys are the same too. */
export const saveOnce = <Outcome extends { ok: boolean }>(work: () => Promise<Outcome>) =>
  whileSaving(() => askOnce(work));
