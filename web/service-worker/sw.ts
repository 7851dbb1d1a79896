import type { PageMessage } from '#contract/app/service-worker.ts';
import { activate, install } from './lifecycle.ts';
import { isHashedFile, isServerAddress, keepFile } from './shell-cache.ts';
import { cacheFirst, fromNetwork, navigate, networkFirst, staleWhileRevalidate } from './strategies.ts';
import { worker } from './worker-scope.ts';

/** Replies that hold secrets, that must be current, or that a page edits and saves back whole. */
const NEVER_CACHED = /^\/api\/(auth|backup|realtime|releases|tenants\/(settings|blob))(\/|$)/;

/** Nothing for a request that passes the worker untouched. */
function strategyFor(request: Request) {
  const url = new URL(request.url);
  if (request.method !== 'GET' || url.origin !== location.origin) return undefined;
  // The browser has already sent a navigation. Passing it on would send it again, and some links open only once.
  if (request.mode === 'navigate') return isServerAddress(url) || request.cache === 'no-store' ? fromNetwork : navigate;
  if (request.cache === 'no-store') return undefined;
  if (isServerAddress(url)) {
    // A page that asks past every cache is about to change what it reads.
    const mayBeKept = request.cache !== 'reload' && !NEVER_CACHED.test(url.pathname);
    return request.headers.has('authorization') && mayBeKept ? networkFirst : undefined;
  }
  return isHashedFile(url) ? cacheFirst : staleWhileRevalidate;
}

worker.addEventListener('install', (event) => event.waitUntil(install(event)));
worker.addEventListener('activate', (event) => event.waitUntil(activate()));

worker.addEventListener('fetch', (event) => {
  const strategy = strategyFor(event.request);
  if (strategy) event.respondWith(strategy(event));
});

worker.addEventListener('message', (event) => {
  const message: PageMessage = event.data;
  if (message.type === 'take-over') event.waitUntil(worker.skipWaiting());
  if (message.type === 'keep') event.waitUntil(Promise.all(message.addresses.map((address) => keepFile(address))));
});
