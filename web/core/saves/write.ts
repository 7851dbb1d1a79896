import { MINUTE_MS } from '#contract/durations.ts';
import { fieldsOf } from '#contract/fields.ts';
import { randomUuid } from '../uuid.ts';
import { fingerprint } from './fingerprint.ts';

export interface WriteInit extends RequestInit {
  method: string;
  headers: Record<string, string>;
}

/** What its caller says of a request, as `RequestOptions` has it. */
export interface Deed {
  updates: boolean;
  sends?: true | undefined;
  /** A success may come without a body. */
  mayBeEmpty?: boolean | undefined;
}

/** One request of a save. The server does it once, however often it comes with its key. */
export interface Write {
  address: string;
  /** With its key. */
  init: WriteInit;
  /** What it asks for, apart from the time of day, the language and the session in which it was put together. */
  content: string;
  /** The same without the present minute, which a form proposes: opened again, it proposes a later one. */
  timeless: string;
  /** It changes a stored record. */
  updates: boolean;
  /** It was typed into a form, and makes something new. */
  adds: boolean;
  /** It adds or sends, so that doing it twice would count: whoever asks for the same after a reload means the same. */
  outlastsPage: boolean;
  /** An update of what was just read. The next press reads and works it out again, so that it undoes no newer work. */
  isFreshUpdate: boolean;
  mayBeEmpty?: boolean | undefined;
  /** `unknown` until a reply tells: the server may have stored it. */
  fate: 'stored' | 'refused' | 'outdated' | 'unknown';
  /** It has been sent while there was a connection. */
  hasLeft?: boolean;
  /** The last answer was a 500. */
  hasFailed?: boolean;
  /** Once it is stored. */
  reply?: Response;
}

export const KEY_HEADER = 'idempotency-key';
const GIVE_UP_HEADER = 'X-Give-Up';
/** Sign in, too slow, too often: of a write that was sent before, these don't say whether it is stored. */
const SAY_NOTHING_OF_BEFORE = [401, 408, 429];

/** After this long, the same request from another form or button is meant as a second one. */
export const SAME_SAVE_FOR_MS = 10 * MINUTE_MS;
/** When a body was put together. A time that somebody chose is on the full minute, and part of what is asked for. */
const MOMENT = /T\d\d:\d\d:(?!00\.000)\d\d\.\d{3}Z/g;
const CHOSEN_TIME = /[\d-]{10}T[\d:.]+Z/g;

export function createWrite(
  address: string,
  init: WriteInit,
  does: Pick<Write, 'updates' | 'adds' | 'outlastsPage' | 'isFreshUpdate' | 'mayBeEmpty'>,
): Write {
  const { 'Accept-Language': _language, Authorization: _token, ...headers } = init.headers;
  const content = fingerprint([init.method, address, headers, init.body]).replaceAll(MOMENT, '');
  const isPresent = (time: string) => Math.abs(Date.now() - Date.parse(time)) < SAME_SAVE_FOR_MS;
  return {
    address,
    init: { ...init, headers: { ...init.headers, [KEY_HEADER]: randomUuid() } },
    content,
    timeless: content.replaceAll(CHOSEN_TIME, (time) => (isPresent(time) ? '' : time)),
    ...does,
    fate: 'unknown',
  };
}

export const isSameRequest = (one: Write, other: Write) =>
  one.content === other.content || one.timeless === other.timeless;

export const isStored = ({ fate }: Write) => fate === 'stored';
export const isInDoubt = ({ fate, isFreshUpdate }: Write) => fate === 'unknown' && !isFreshUpdate;

/** Without a network, no request leaves the device. A server on the device itself is reached all the same. */
const isCutOff = () => navigator.onLine === false && !/^(localhost|127\.|\[)/.test(location.hostname);

async function send(write: Write, init: RequestInit): Promise<{ reply: Response; error: unknown }> {
  const isRepeat = write.hasLeft;
  write.hasLeft ||= !isCutOff();
  const reply = await fetch(write.address, { ...write.init, ...init });
  const { ok, status } = reply;
  const [copy, text] = [reply.clone(), reply.clone()];
  const body: unknown = status === 204 || (await copy.json().catch(() => null));
  const isWhole = body || (write.mayBeEmpty && (await text.text().catch(() => null)) === '');
  const { error } = fieldsOf(body);

  write.hasFailed = status === 500;
  if (isRepeat && SAY_NOTHING_OF_BEFORE.includes(status)) write.fate = 'unknown';
  else if (status >= 400 && status < 500) write.fate = error === 'outdated' ? error : 'refused';
  else write.fate = ok && isWhole ? 'stored' : 'unknown';
  if (isStored(write)) write.reply = reply.clone();
  return { reply, error };
}

/** Answers with the first reply where it is stored already. */
export async function deliver(write: Write, signal?: RequestInit['signal']): Promise<Response> {
  if (write.reply) return write.reply.clone();
  const { reply, error } = await send(write, { signal });
  if (error !== 'given_up') return reply;
  // The correction for which it was given up has been taken back.
  write.init.headers[KEY_HEADER] = randomUuid();
  return (await send(write, { signal })).reply;
}

/** The server does nothing for this write any more, unless it has begun: then its true outcome is the answer. */
export async function giveUp(write: Write): Promise<Response | undefined> {
  if (write.hasLeft) return (await send(write, { headers: { ...write.init.headers, [GIVE_UP_HEADER]: '1' } })).reply;
  write.fate = 'refused';
  return undefined;
}
