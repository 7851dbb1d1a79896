import { untracked } from '@preact/signals';
import { inWords } from '#contract/wording.ts';
import { lang, language } from '../language.ts';
import { isKept, noteIfKept } from '../offline/kept-replies.ts';
import { fetchOnce, isWithinSave } from '../saves/save.ts';
import { whileSaving } from '../saves/underway.ts';
import { shopHeaders } from '../session/fetch/request-headers.ts';
import { pause } from '../time/pause.ts';
import { announceChanges, areaOf } from './changes.ts';
import { withoutNulls } from './empty-fields.ts';
import { outliveEndingPage } from './ending-page.ts';
import { notePending } from './page-reads.ts';
import { commonRefusal, isUninformative } from './refusal-words.ts';

/** What a refusal carries. A request that got no usable reply has `network_error` or `unreadable_response`. */
export interface Refusal {
  error?: string;
  message?: string;
  [detail: string]: unknown;
}

export interface Success<Data> {
  ok: true;
  status: number;
  data: Data;
}

export interface Failure {
  ok: false;
  /** 0 when no reply arrived. */
  status: number;
  data: Refusal;
}

export type Result<Data = unknown> = Success<Data> | Failure;

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** Empty values are left out of the address. */
export type Query = Record<string, string | number | boolean | null | undefined>;

export interface RequestOptions {
  query?: Query;
  headers?: Record<string, string>;
  /** Sent as JSON, unless it is form data or a file. */
  body?: unknown;
  signal?: AbortSignal;
  cache?: RequestCache;
  /** Lets a small request outlive the page, which need not wait for it. */
  keepalive?: boolean;
  /** The page sends this write by itself, and may go before it is answered. */
  unasked?: boolean;
  /** The reply is a `Blob`, not JSON: a `File` when the server names it. As a `page` it is HTML. */
  as?: 'file' | 'page';
  /** A success may come with no body at all. */
  mayBeEmpty?: boolean;
  /** Whether it changes a stored record, which may be done again on what is stored by then. Else its method tells. */
  updates?: boolean;
  /** It adds nothing, but sends what is stored. */
  sends?: true;
}

/** How one page's requests differ from the rest. */
export interface ApiOptions {
  /** Added to every request's own query and headers. */
  query?: () => Query;
  headers?: () => Record<string, string>;
  /** Repeats a read once, after this long, when it failed in a way that may pass. */
  retryReadsAfterMs?: number;
  /** A read that waits longer has failed, in these words. */
  readPatience?: { ms: number; failure: () => string };
  /** Any success may come with no body at all. */
  mayBeEmpty?: boolean;
  /** By default, a write outdates whatever follows its area. */
  afterWrite?: (path: string) => void;
}

/** Marks the reply to a write that only waits in the offline queue. It is not a saved record. */
export const QUEUED_REPLY_HEADER = 'x-vexla-queued';

/** The failure of a request that no server answered. */
export const NO_REPLY: Failure = { ok: false, status: 0, data: { error: 'network_error' } };

/** A question to a model changes nothing, and may be answered slowly. */
const ASKS_MODEL =
  /^\/(ai-agent\/(sessions(\/[^/]+\/messages)?|recruiting\/[^/]+)$|ads-manager\/ai\/(?!setup)|mail\/ai\/)/;

const PASSING_STATUSES = new Set([502, 503, 504]);

export function succeed<Data>(data: Data): Success<Data> {
  return { ok: true, status: 200, data };
}

/** A failure that the page found by itself, for whatever shows a `Result`. */
export function fail(message: string): Failure {
  return { ok: false, status: 400, data: { message } };
}

export function mapResult<Data, Mapped>(result: Result<Data>, map: (data: Data) => Mapped): Result<Mapped> {
  return result.ok ? { ...result, data: map(result.data) } : result;
}

const isRefused = (status: number) => status >= 400 && status < 500;

export function isNetworkFailure({ status, data }: Failure): boolean {
  return data.error === 'network_error' || (data.error === 'unreadable_response' && !isRefused(status));
}

/** The same request may well succeed a little later. */
export const isPassing = (failure: Failure): boolean => isNetworkFailure(failure) || failure.status >= 429;

export interface FailureOptions {
  /** When the reply gives no reason. */
  fallback?: string | undefined;
  /** Stands before the reason or the fallback, as "Upload failed: " does. */
  opening?: string;
  /** The whole text when no reply came. */
  unreachable?: string;
  /** Whole texts for some error codes or statuses, which go before anything that the reply says. */
  codes?: Partial<Record<string | number, string>>;
  /** The reply's fields that may hold the reason; `message`, then `error`, unless given. */
  order?: readonly string[];
}

/** How a screen words its failures. A plain text is the fallback. */
export type FailureWording = string | FailureOptions;

/** For a screen that has its own sentence for a reply without a `message`: a bare code never stands in its place. */
export const messageOr = (fallback: string): FailureOptions => ({ fallback, order: ['message'] });

function readableError(error: string): string {
  if (isUninformative(error)) return '';
  return commonRefusal(error) ?? (/\s/.test(error) ? error : inWords(error));
}

function reasonIn(refusal: Refusal, order: readonly string[]): string | undefined {
  const textOf = (field: string) => (typeof refusal[field] === 'string' ? refusal[field] : '');
  const error = readableError(textOf('error'));
  const field = order.find((name) => (name === 'error' ? error : textOf(name)));
  if (field !== 'error') return field && textOf(field);
  // Where the code comes first, the message is still shown, after it.
  const message = textOf('message');
  return message && message !== refusal.error ? `${error.replace(/\.$/, '')}: ${message}` : error;
}

/** A reply may put its code in `error` or `detail`, alone or within a sentence. */
function codesIn({ error, detail, message }: Refusal): string[] {
  const texts = [error, detail, message].filter((text) => typeof text === 'string');
  return [...texts, ...texts.flatMap((text) => text.match(/\w+_\w+/g) ?? [])];
}

/** Words for the user: the server's `message`, else its `error` in readable form, else the fallback. */
export function failureText(failure: Failure, wording: FailureWording = {}): string {
  const options = typeof wording === 'string' ? { fallback: wording } : wording;
  if (isNetworkFailure(failure)) return options.unreachable ?? lang('Network error.', 'Hitilafu ya mtandao.');

  const { fallback, opening = '', order = ['message', 'error'] } = options;
  const codes = new Map(Object.entries(options.codes ?? {}));
  const worded = [...codesIn(failure.data), String(failure.status)].map((code) => codes.get(code)).find(Boolean);
  if (worded) return worded;
  // Whoever has to wait is told so, and how long, also where other reasons stay unsaid.
  const tooLarge = failure.status === 413 ? lang('This is too large to send.', 'Hii ni kubwa mno kutuma.') : undefined;
  const reason = reasonIn(failure.data, failure.status === 429 ? ['message', 'error'] : order) ?? tooLarge ?? fallback;
  return opening + (reason ?? lang('Something went wrong. Please try again.', 'Hitilafu imetokea. Jaribu tena.'));
}

export function withQuery(path: string, query: Query): string {
  const given = Object.entries(query).filter(([, value]) => value != null && value !== '');
  const search = new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString();
  if (!search) return path;
  return `${path}${path.includes('?') ? '&' : '?'}${search}`;
}

function encodeBody(body: unknown): { body?: BodyInit; type?: Record<string, string> } {
  if (body === undefined) return {};
  if (body instanceof FormData || body instanceof Blob) return { body };
  return { body: JSON.stringify(body), type: { 'Content-Type': 'application/json' } };
}

/** A server's front end may refuse in plain text, or with a page of HTML, which gives no reason to show. */
function refusalIn(text: string): Refusal {
  return { message: text.trimStart().startsWith('<') ? '' : text.trim() };
}

export async function readResult<Data>(response: Response, path = ''): Promise<Result<Data>> {
  const { ok, status } = response;
  const refusal = isRefused(status) ? response.clone() : undefined;
  const data = status === 204 ? {} : await response.json().catch(() => null);
  if (data === null || typeof data !== 'object') {
    const text = typeof data === 'string' ? data : await refusal?.text().catch(() => '');
    return { ok: false, status, data: refusal ? refusalIn(text ?? '') : { error: 'unreadable_response' } };
  }
  return { ok: ok && !response.headers.has(QUEUED_REPLY_HEADER), status, data: withoutNulls(data, path) };
}

/** A hotspot answers any request with its sign-in page, which must not be saved or sent as the file. */
function isStrayPage({ headers, url }: Response): boolean {
  const isHtml = headers.get('content-type')?.startsWith('text/html') ?? false;
  return isHtml && !headers.has('content-disposition') && !/\.html?(\?|$)/i.test(url);
}

/** A refused file may come with a page of HTML, which is no network failure. */
async function readFile(response: Response, as: 'file' | 'page'): Promise<Result<Blob>> {
  const { ok, status } = response;
  if (!ok || response.headers.has(QUEUED_REPLY_HEADER)) {
    return { ok: false, status, data: (await response.json().catch(() => null)) ?? {} };
  }
  if (as === 'file' && isStrayPage(response)) return { ok: false, status, data: { error: 'unreadable_response' } };
  const name = /filename="?([^";]+)/i.exec(response.headers.get('content-disposition') ?? '')?.[1];
  const named = (blob: Blob) => succeed(name ? new File([blob], name, { type: blob.type }) : blob);
  return response.blob().then(named, () => NO_REPLY);
}

async function isEmpty(response: Response): Promise<boolean> {
  const copy = response.clone();
  return (await copy.text().catch(() => null)) === '';
}

function send<Data>(method: Method, path: string, options: RequestOptions): Promise<Result<Data>>;
async function send(method: Method, path: string, options: RequestOptions): Promise<Result> {
  const { body, type } = encodeBody(options.body);
  const { signal, cache, keepalive, sends, mayBeEmpty } = options;
  const { updates = method === 'PUT' || method === 'PATCH' } = options;
  // A caller that names a branch means that branch, whichever shop is chosen.
  const shop = options.headers?.['X-Active-Branch'] === undefined ? untracked(() => shopHeaders(path)) : {};
  const headers = { 'Accept-Language': language.peek(), ...type, ...shop, ...options.headers };
  const init = { method, body, headers, signal, cache, keepalive };
  // The session wraps `fetch`, adding the token, the anti-forgery header and the active branch.
  const address = withQuery(`/api${path}`, options.query ?? {});
  const response = await fetchOnce(address, init, { updates, sends, mayBeEmpty }).catch(() => null);
  // A copy that the device kept is no answer to who asks past all of them.
  if (!response || (cache === 'no-store' && isKept(response))) {
    await outliveEndingPage();
    return NO_REPLY;
  }
  noteIfKept(path, response);
  if (mayBeEmpty && response.ok && (await isEmpty(response))) return succeed({});
  return options.as ? readFile(response, options.as) : readResult(response, path);
}

function mayPass(failure: Failure): boolean {
  return isNetworkFailure(failure) || PASSING_STATUSES.has(failure.status);
}

/** The request itself goes on, since other readers may share it. */
function replyWithin<Data>(sent: Promise<Result<Data>>, { ms, failure }: NonNullable<ApiOptions['readPatience']>) {
  return new Promise<Result<Data>>((resolve) => {
    const timer = setTimeout(() => resolve({ ok: false, status: 0, data: { message: failure() } }), ms);
    void sent.then(resolve).finally(() => clearTimeout(timer));
  });
}

/**
 * Makes a request function, whose paths leave out `/api` and which never rejects. Pages call the request tables, which
 * `createModuleData` does with it; only a path that the server itself names is asked for directly.
 */
export function createRequest(page: ApiOptions = {}) {
  const { afterWrite = (path) => announceChanges(areaOf(path)) } = page;

  return async <Data>(method: Method, path: string, own: RequestOptions = {}): Promise<Result<Data>> => {
    const options = {
      mayBeEmpty: page.mayBeEmpty,
      ...own,
      query: { ...page.query?.(), ...own.query },
      headers: { ...page.headers?.(), ...own.headers },
    };
    const isAsked = method !== 'GET' && !own.keepalive && !own.unasked;
    const isSave = isAsked && !isWithinSave() && !ASKS_MODEL.test(path);
    const sent = isSave ? whileSaving(() => send<Data>(method, path, options)) : send<Data>(method, path, options);
    const patience = method === 'GET' && !own.signal && !own.as ? page.readPatience : undefined;
    const reply = patience ? replyWithin(sent, patience) : sent;
    notePending(reply);
    const result = await reply;
    if (result.ok && method !== 'GET') afterWrite(path);
    if (result.ok || method !== 'GET' || !page.retryReadsAfterMs || !mayPass(result)) return result;

    await pause(page.retryReadsAfterMs);
    return send(method, path, options);
  };
}
