import { API_CACHE, IDLE_ANSWER, RELOAD_MESSAGE, WORK_IN_PROGRESS_QUESTION } from '#contract/app/service-worker.ts';
import { isHashedFile, keepFile, SHELL_CACHE } from './shell-cache.ts';
import { takeOver } from './take-over.ts';
import { type InstallEvent, type OpenWindow, worker } from './worker-scope.ts';

const PRECACHE = ['/', '/login/', '/app-login/', '/icon.svg', '/manifest.webmanifest'];
const REPLACEMENT_MARKER = '/__replaces-earlier-worker';
const ANSWER_TIMEOUT_MS = 3000;

const isOld = (cacheName: string) => cacheName !== SHELL_CACHE && cacheName !== API_CACHE;

const openWindows = () => worker.clients.matchAll({ type: 'window', includeUncontrolled: true });

/** A window left on the old build still loads its screens by their old names, which the server no longer has. */
async function carryOverHashedFiles(): Promise<string[]> {
  const current = await caches.open(SHELL_CACHE);
  const kept = new Set((await current.keys()).map(({ url }) => url));
  const carried: string[] = [];
  for (const name of (await caches.keys()).filter(isOld)) {
    const old = await caches.open(name);
    for (const request of await old.keys()) {
      const isNeeded = isHashedFile(new URL(request.url)) && !kept.has(request.url);
      const reply = isNeeded ? await old.match(request) : undefined;
      if (!reply) continue;
      await current.put(request, reply);
      carried.push(request.url);
    }
  }
  return carried;
}

export async function install(event: InstallEvent): Promise<void> {
  // The page waits for the session check, and the worker has nothing to add to it.
  event.addRoutes?.({ condition: { urlPattern: '/api/auth/session' }, source: 'network' }).catch(() => {});
  const isUpdate = worker.registration.active !== null;
  // An idle window is reloaded on the new build, also when the connection has gone by then.
  const windows = isUpdate ? await openWindows() : [];
  const addresses = new Set([...PRECACHE, ...windows.map(({ url }) => new URL(url).pathname)]);
  await Promise.all([...addresses].map((address) => keepFile(address, 'reload')));
  // A first install takes nothing over by force, so the page that was just opened is not reloaded.
  if (!isUpdate) return;
  // All that takes long is done here, while the earlier worker still serves the pages.
  const carried = await carryOverHashedFiles().catch(() => []);
  await (await caches.open(SHELL_CACHE)).put(REPLACEMENT_MARKER, Response.json(carried));
  await takeOver();
}

function askWindow(window: OpenWindow): Promise<unknown> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = ({ data }) => resolve(data);
    window.postMessage(WORK_IN_PROGRESS_QUESTION, [port2]);
  });
}

/** Moves a window to the new build once it says that it is idle, however late. Tells whether it stays on its own. */
async function renewWindow(window: OpenWindow): Promise<boolean> {
  const answer = await askWindow(window);
  if (answer === IDLE_ANSWER) window.postMessage(RELOAD_MESSAGE, []);
  else if (answer === false) window.navigate(window.url).catch(() => {});
  return answer === true;
}

/** Only a busy window needs its own build's files any longer. A silent one may be asleep with a form half filled in. */
async function renewWindows(carried: string[]): Promise<void> {
  const silence = new Promise<boolean>((resolve) => setTimeout(() => resolve(true), ANSWER_TIMEOUT_MS));
  const windows = await openWindows();
  const stay = await Promise.all(windows.map((window) => Promise.race([renewWindow(window), silence])));
  if (stay.includes(true)) return;
  const current = await caches.open(SHELL_CACHE);
  await Promise.all(carried.map((address) => current.delete(address)));
}

export async function activate(): Promise<void> {
  const current = await caches.open(SHELL_CACHE);
  const marker = await current.match(REPLACEMENT_MARKER);
  await current.delete(REPLACEMENT_MARKER);
  await Promise.all((await caches.keys()).filter(isOld).map((name) => caches.delete(name)));
  await worker.registration.navigationPreload?.enable();
  await worker.clients.claim();

  // Not awaited: a page is served only once this activation has ended.
  if (marker) void renewWindows(await marker.json());
}
