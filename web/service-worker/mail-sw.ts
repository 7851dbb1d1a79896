// The worker of /mail/. It keeps nothing, so that no letter outlives a sign-out in a cache.
import { type AlertTarget, buildOpenSearch, normalizeAlertOpen, OPEN_MESSAGE } from '#contract/mail/alert-target.ts';
import { offlinePage } from './offline-replies.ts';
import { takeOver } from './take-over.ts';
import { worker } from './worker-scope.ts';

const NEEDS_CONNECTION = { en: 'Connect to open your mail.', sw: 'Unganisha intaneti ili kufungua barua zako.' };

/**
 * Reuses the first open window whose path lies under /mail/, even one that this worker does not
 * control, and hands it the target as a message. Without such a window, the target travels in the
 * query of a new one.
 */
async function openTarget(target: AlertTarget): Promise<unknown> {
  const windows = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  const page = windows.find(({ url }) => new URL(url).pathname.startsWith('/mail/'));
  if (!page) return worker.clients.openWindow(`/mail/?${buildOpenSearch(target)}`);
  page.postMessage({ type: OPEN_MESSAGE, ...target }, []);
  return page.focus();
}

worker.addEventListener('install', (event) => event.waitUntil(takeOver()));
worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()));

worker.addEventListener('fetch', (event) => {
  if (event.request.mode !== 'navigate') return;
  // Only a failed fetch leads to the offline page. An error status such as 500 resolves and
  // reaches the reader unchanged.
  event.respondWith(fetch(event.request).catch(() => offlinePage(NEEDS_CONNECTION)));
});

worker.addEventListener('notificationclick', (event) => {
  event.notification.close();
  // Keeps the worker alive until a window is opened or focused.
  event.waitUntil(openTarget(normalizeAlertOpen(event.notification.data)));
});
