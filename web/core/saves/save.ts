import { KEPT_REPLY_HEADER } from '#contract/app/service-worker.ts';
import { fieldsOf } from '#contract/fields.ts';
import {
  forgetOvertaken,
  keepFailed,
  keepUnderway,
  loadKeeper,
  recallKept,
  rememberFailed,
  takeFailed,
} from './failed-saves.ts';
import { whileSaving } from './underway.ts';
import {
  createWrite,
  type Deed,
  deliver,
  giveUp,
  isInDoubt,
  isSameRequest,
  isStored,
  KEY_HEADER,
  type Write,
  type WriteInit,
} from './write.ts';

/**
 * A save is what one press of Save asks for, over as many presses as it takes. After each, its state says what the next
 * one does:
 *
 * | State      | The server has…                                | The next press…                               |
 * | ---------- | ---------------------------------------------- | --------------------------------------------- |
 * | finished   | all of it                                      | is another save                               |
 * | unfinished | a part, or nothing: something was refused      | sends the rest                                |
 * | outdated   | a colleague's change since the record was read | reads it again, and joins both changes        |
 * | in doubt   | all, a part or nothing: no usable reply came   | sends nothing new before the server has told  |
 *
 * In doubt, what follows rests with the person, who…
 *
 * | …presses again                           | The same requests go out with the same keys, and each is done once. |
 * | …corrects what the server has nothing of | It is given up (`settle`), and the corrected version goes out.      |
 * | …corrects what is stored, if only a part | It is finished as it was begun, and the person is told.             |
 * | …gets no answer again, or has to sign in | All stays as it was.                                                |
 * | …closes the form or the page             | The same, asked for again within ten minutes, is the same save.     |
 *
 * The last row ends where the person is shown that it is stored, and wants one more (`meanOneMore`).
 *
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
  /** Only a form says it. */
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

const VERSION_HEADER = 'X-Record-Version';

/** One press. */
interface Attempt {
  press: Press;
  /** A form's, and not a button's. */
  isTyped: boolean;
  version: RecordVersion | undefined;
  /** The writes of earlier presses that this one has not come to yet. */
  earlier: Write[];
  made: Write[];
  /** By the question, over all presses of this save. */
  answers: Map<string, string>;
  /** Its updates are worked out from what the server held a moment ago. */
  hasFreshRead: boolean;
  readFailed: boolean;
  /** The person was shown what is stored, and wants one more. */
  isOneMore?: boolean;
}

/** The last of these gets the page's writes: a save may open a form of its own. */
const running: Attempt[] = [];

/** Whether a write made now belongs to a save, which then tells how it ended. */
export const isWithinSave = () => running.length > 0;

/** Whether what is saved next was sent before and may be stored, so that a search for duplicates would find it itself. */
export function isSentBefore(): boolean {
  const { press, earlier = [] } = running.at(-1) ?? {};
  return earlier.some((write) => isInDoubt(write) || (press === 'rest' && isStored(write)));
}

/** After a warning that the same is stored already: what is saved now is no repeat of a try that got no answer. */
export function meanOneMore(): void {
  const attempt = running.at(-1);
  if (attempt) attempt.isOneMore = true;
}

/** Asks the person something. What was answered before a request went out holds when that is repeated or completed. */
export async function askWithin(question: string, ask: () => Promise<string | undefined>): Promise<string | undefined> {
  const answers = running.at(-1)?.answers;
  const answer = (isSentBefore() ? answers?.get(question) : undefined) ?? (await ask());
  if (answer !== undefined) answers?.set(question, answer);
  return answer;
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
  if (reply.headers.has(KEPT_REPLY_HEADER)) throw new TypeError('Offline');
  return reply;
}

async function readDuring(attempt: Attempt, read: Promise<Response>): Promise<Response> {
  const reply = await read.catch(() => undefined);
  if (!reply?.ok) attempt.readFailed = true;
  return read;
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
  if (!attempt.isOneMore && attempt.made.length + attempt.earlier.length === 0) attempt.earlier = takeFailed(fresh);
  const alike = attempt.earlier.filter((write) => write.address === address && write.init.method === init.method);
  const isSamePress = attempt.press !== 'new';
  // On the same press, a body can differ only in what the page makes up, such as an id.
  const found = attempt.earlier.find((write) => isSameRequest(write, fresh)) ?? (isSamePress ? alike[0] : undefined);
  if (!found) return undefined;
  // Alike writes before it were left out by the screen itself, and must not be taken for later ones.
  const passed = alike.slice(0, alike.indexOf(found)).filter((write) => isSamePress && isStored(write));
  attempt.made.push(...passed);
  attempt.earlier = attempt.earlier.filter((write) => write !== found && !passed.includes(write));
  return isStored(found) || isInDoubt(found) ? found : undefined;
}

/** `fetch`, but a write that belongs to a save carries a key, and is not sent again once it is stored. */
export async function fetchOnce(
  address: string,
  init: WriteInit,
  { updates, sends, mayBeEmpty }: Deed,
): Promise<Response> {
  const attempt = running.at(-1);
  if (init.method === 'GET') {
    const read = readNow(address, init);
    return attempt ? readDuring(attempt, read) : read;
  }
  if (!attempt || KEY_HEADER in init.headers) return fetch(address, init);

  const adds = attempt.isTyped && init.method === 'POST' && !updates && !sends;
  const fresh = createWrite(address, init, {
    updates,
    adds,
    outlastsPage: adds || sends === true,
    isFreshUpdate: attempt.hasFreshRead && updates,
    mayBeEmpty,
  });
  Object.assign(fresh.init.headers, takeVersion(attempt, address));
  if (fresh.outlastsPage && !attempt.isOneMore) attempt.earlier = [...(await recallKept(fresh)), ...attempt.earlier];
  const write = takeEarlier(attempt, fresh) ?? fresh;
  // Whoever was asked to sign in again has another one by now.
  if (init.headers.Authorization) write.init.headers.Authorization = init.headers.Authorization;
  attempt.made.push(write);
  if (write.outlastsPage) void keepUnderway(write, running);
  try {
    return await deliver(write, init.signal);
  } finally {
    if (write.outlastsPage) keepFailed(running);
  }
}

function stateAfter({ made, earlier, readFailed, hasFreshRead }: Attempt): SaveState {
  const writes = [...made, ...earlier];
  if (writes.some(isInDoubt)) return 'in doubt';
  if (hasFreshRead && made.some(({ fate }) => fate === 'outdated')) return 'outdated';
  // With every request answered, a screen that still fails has judged a reply ("not paid yet") and asks anew.
  return !readFailed && writes.every(isStored) ? 'finished' : 'unfinished';
}

export function createSave(): Save {
  let writes: Write[] = [];
  let state: SaveState = 'finished';
  const answers = new Map<string, string>();
  // Not at the press, since the connection may go with it.
  void loadKeeper();

  return {
    async attempt(work, { press, read } = {}) {
      const attempt: Attempt = {
        press: press ?? 'new',
        isTyped: press !== undefined,
        version: read?.version,
        earlier: writes,
        made: [],
        answers,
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
        if (all.some(isInDoubt) || writes.some(isStored)) rememberFailed(all);
        keepFailed(running, attempt.made);
      }
    },
    state: () => state,
    async settle() {
      const asked = writes.filter(isInDoubt);
      // Of a save that is stored in part, the rest is done too: sent anew, a corrected row would be stored twice.
      const ask = writes.some(isStored) ? deliver : giveUp;
      const askAbout = async (write: Write) => {
        const { hasFailed } = write;
        const reply = await ask(write).catch(() => undefined);
        if (hasFailed && write.hasFailed) write.fate = 'refused';
        return isInDoubt(write) ? reply : undefined;
      };
      const replies = await Promise.all(asked.map(askAbout));
      if (asked.some(isInDoubt)) return { fate: 'unknown', reply: replies.find(Boolean) };
      return { fate: asked.some(isStored) ? 'stored' : 'refused' };
    },
  };
}

/** For a question whose answer the page need not wait for. */
export const askOnce = <Outcome extends { ok: boolean }>(work: () => Promise<Outcome>) => createSave().attempt(work);

/** For a write outside a form. When it fails and the same is asked for again, the keys are the same too. */
export const saveOnce = <Outcome extends { ok: boolean }>(work: () => Promise<Outcome>) =>
  whileSaving(() => askOnce(work));
