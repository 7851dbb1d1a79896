import { API_CACHE, KEPT_REPLY_HEADER } from '#contract/app/service-worker.ts';
import { offlinePage, offlineReply } from './offline-replies.ts';
import { findCopy, findWholePage, isPage, isWorthKeeping, pageKey, SHELL_CACHE } from './shell-cache.ts';
import type { FetchEvent } from './worker-scope.ts';

const FORWARDING_MS = 5000;
const DASHBOARD = '/dashboard/';

let rootShownAt: number[] = [];

/** Its parts may still be on their way: no request waits for them. */
interface Shelf {
  cache: Promise<Cache>;
  key: RequestInfo | Promise<RequestInfo>;
  accepts?: (reply: Response) => boolean;
}

export async function fromNetwork(event: FetchEvent): Promise<Response> {
  return (await event.preloadResponse) ?? fetch(event.request);
}

async function shelve(reply: Response, shelf: Shelf): Promise<void> {
  await (await shelf.cache).put(await shelf.key, reply);
}

const isJson = (reply: Response) => reply.headers.get('content-type')?.includes('application/json') ?? false;

/** JSON is of use only whole, and a body that is copied while it flows reaches a busy page much later. */
async function takeIn(reply: Response): Promise<Response> {
  return isWorthKeeping(reply) && isJson(reply) ? new Response(await reply.arrayBuffer(), reply) : reply;
}

/** The network's reply, copied to the shelf without making the page wait; nothing when the network fails. */
async function fetchAndKeep(event: FetchEvent, shelf: Shelf) {
  const reply = await fromNetwork(event)
    .then(takeIn)
    .catch(() => undefined);
  if (reply && isWorthKeeping(reply) && (shelf.accepts?.(reply) ?? true)) {
    event.waitUntil(shelve(reply.clone(), shelf).catch(() => {}));
  }
  return reply;
}

/**
 * The root page forwards, first to the missing page's file and then to the dashboard or the sign-in. Without a dashboard
 * that can start, it would lead to an empty page. A third showing in a row means that the forwarding would never end.
 */
async function pageInPlaceOfMissing(): Promise<Response> {
  rootShownAt = [...rootShownAt, Date.now()].filter((time) => Date.now() - time < FORWARDING_MS);
  if (rootShownAt.length > 2) return offlinePage();
  return ((await findWholePage(DASHBOARD)) && (await findWholePage('/'))) ?? offlinePage();
}

export async function navigate(event: FetchEvent): Promise<Response> {
  const key = pageKey(new URL(event.request.url));
  const reply = await fetchAndKeep(event, { cache: caches.open(SHELL_CACHE), key, accepts: isPage });
  return reply ?? (await findWholePage(key)) ?? pageInPlaceOfMissing();
}

export async function cacheFirst(event: FetchEvent): Promise<Response> {
  const copy = await findCopy(event.request);
  return copy ?? staleWhileRevalidate(event);
}

/** For a file of the site. A failure is passed on as one: a browser may remember a made-up reply to a script. */
export async function staleWhileRevalidate(event: FetchEvent): Promise<Response> {
  const cache = caches.open(SHELL_CACHE);
  const fresh = fetchAndKeep(event, { cache, key: event.request });
  event.waitUntil(fresh);
  return (await (await cache).match(event.request, { ignoreVary: true })) ?? (await fresh) ?? Response.error();
}

/** Names the session and its branch and shop, so that a reply is found again only by the one who was given it. */
async function replyKey({ url, headers }: Request): Promise<string> {
  const asker = ['authorization', 'x-active-branch', 'x-active-warehouse'].map((name) => headers.get(name)).join('\n');
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(asker)));
  const key = new URL(url);
  key.searchParams.append('asker', Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join(''));
  return key.href;
}

async function findKeptReply(key: string): Promise<Response | undefined> {
  const copy = await findCopy(key);
  if (!copy) return undefined;
  const headers = new Headers(copy.headers);
  headers.set(KEPT_REPLY_HEADER, '1');
  return new Response(copy.body, { headers });
}

export async function networkFirst(event: FetchEvent): Promise<Response> {
  // Opened before the request: a reply that arrives after a sign-out then goes into the cache that was deleted.
  const cache = caches.open(API_CACHE);
  const key = replyKey(event.request);
  return (
    (await fetchAndKeep(event, { cache, key, accepts: isJson })) ?? (await findKeptReply(await key)) ?? offlineReply()
  );
}
