import { savesEnd } from '../saves/underway.ts';
import { hasWorkInProgress, reloadOnce } from './page-reload.ts';
import { lookForWorkerUpdate } from './worker-registration.ts';

const SHORTEST_ABSENCE_MS = 3000;
/** The page's own data has the network to itself for this long. */
const FIRST_LOOK_DELAY_MS = 3000;

/** Scripts carry hashed names, so a change to the sidebar's or the session's shows in a page that names them. */
const publishedFiles = () => ({ doc: location.pathname, sidebar: '/dashboard/', auth: '/app-login/' });

async function noteFreshness(kind: string, address: string, reloadIfChanged: boolean): Promise<void> {
  try {
    const reply = await fetch(address, { method: 'HEAD', cache: 'no-cache', credentials: 'same-origin' });
    const etag = reply.ok ? reply.headers.get('etag') : null;
    if (!etag) return;
    const key = `vexla-web-etag:${kind}:${address}`;
    const seen = sessionStorage.getItem(key);
    sessionStorage.setItem(key, etag);
    if (!reloadIfChanged || !seen || seen === etag) return;
    await savesEnd();
    if (!hasWorkInProgress()) await reloadOnce();
  } catch {
    // Offline, the user keeps the page they have.
  }
}

function noteEveryKind(reloadIfChanged: boolean): void {
  for (const [kind, address] of Object.entries(publishedFiles())) void noteFreshness(kind, address, reloadIfChanged);
}

/** An installed web app may stay open for weeks: it catches up with what was published while the user was away. */
export function watchPublishedWeb(): void {
  if (!('serviceWorker' in navigator)) return;
  let hiddenAt = Infinity;
  setTimeout(() => noteEveryKind(false), FIRST_LOOK_DELAY_MS);
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) {
      hiddenAt = Date.now();
    } else if (Date.now() - hiddenAt >= SHORTEST_ABSENCE_MS) {
      lookForWorkerUpdate();
      noteEveryKind(true);
    }
  });
}
