import { API_CACHE, WORK_IN_PROGRESS_QUESTION } from '#contract/app/service-worker.ts';
import { isHashedFile, keepFile, SHELL_CACHE } from './shell-cache.ts';
import { type InstallEvent, type OpenWindow, worker } from './worker-scope.ts';

const PRECACHE = ['/', '/login/', '/app-login/', '/icon.svg', '/manifest.webmanifest'];
const REPLACEMENT_MARKER = '/__replaces-earlier-worker';
const ANSWER_TIMEOUT_MS = 3000;

export async function install(event: InstallEvent): Promise<void> {
  // The page waits for the session check, and the worker has nothing to add to it.
  event.addRoutes?.({ condition: { urlPattern: '/api/auth/session' }, source: 'network' }).catch(() => {});
  const isUpdate = worker.registration.active !== null;
  await Promise.all(PRECACHE.map((address) => keepFile(address, 'reload')));
  // A first install takes nothing over by force, so the page that was just opened is not reloaded.
  if (!isUpdate) return;
  await (await caches.open(SHELL_CACHE)).put(REPLACEMENT_MARKER, new Response('1'));
  await worker.skipWaiting();
}

/** A window that does not answer may be asleep with a form half filled in. */
function hasWorkInProgress(window: OpenWindow): Promise<boolean> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = ({ data }) => resolve(data === true);
    setTimeout(() => resolve(true), ANSWER_TIMEOUT_MS);
    window.postMessage(WORK_IN_PROGRESS_QUESTION, [port2]);
  });
}

/** A window left on the old build still loads its screens by their old names, which the server no longer has. */
async function carryOverHashedFiles(oldName: string, current: Cache): Promise<void> {
  const old = await caches.open(oldName);
  for (const request of await old.keys()) {
    const reply = isHashedFile(new URL(request.url)) ? await old.match(request) : undefined;
    if (reply) await current.put(request, reply);
  }
}

export async function activate(): Promise<void> {
  const current = await caches.open(SHELL_CACHE);
  const replacesEarlier = await current.delete(REPLACEMENT_MARKER);
  const windows = replacesEarlier ? await worker.clients.matchAll({ type: 'window', includeUncontrolled: true }) : [];
  const busy = await Promise.all(windows.map(hasWorkInProgress));

  for (const name of await caches.keys()) {
    if (name === SHELL_CACHE || name === API_CACHE) continue;
    if (busy.includes(true)) await carryOverHashedFiles(name, current).catch(() => {});
    await caches.delete(name);
  }
  await worker.registration.navigationPreload?.enable();
  await worker.clients.claim();

  // Not awaited: a page is served only once this activation has ended.
  for (const window of windows.filter((_window, index) => !busy[index])) window.navigate(window.url).catch(() => {});
}
