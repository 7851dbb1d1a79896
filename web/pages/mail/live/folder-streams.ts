// One stream for each followed folder, opened again whenever it ends.
import type { FolderEvents, MailPlace } from '#contract/mail/messenger-requests.ts';
import { addressOf } from '#core/requests/call.ts';
import { pause } from '#core/time/pause.ts';
import { placeKey } from '../alerts/cursors.ts';
import { mailToken } from '../session/mail-session.ts';
import { consumeSseStream } from './event-stream.ts';

const FIRST_RETRY_MS = 1000;
const LONGEST_RETRY_MS = 60_000;
/** Over HTTP/1.1 a browser opens six connections to a host, and ordinary requests need some of them. */
const MOST_STREAMS_ON_HTTP1 = 3;

export type FolderListeners = { [Name in keyof FolderEvents]: (place: MailPlace, data: FolderEvents[Name]) => void };

interface Watch {
  abort: AbortController;
  healthy: boolean;
}

const watches = new Map<string, Watch>();

export const isStreaming = (place: MailPlace) => watches.get(placeKey(place))?.healthy === true;

function isMultiplexed(): boolean {
  const [load] = performance.getEntriesByType('navigation');
  return load instanceof PerformanceNavigationTiming && /^h[23]/.test(load.nextHopProtocol);
}

async function listen(place: MailPlace, watch: Watch, listeners: FolderListeners): Promise<void> {
  const { signal } = watch.abort;
  const reply = await fetch(addressOf('GET /mail/messenger/stream', { query: place }), {
    headers: { Accept: 'text/event-stream', Authorization: `Bearer ${mailToken.peek()}` },
    cache: 'no-store',
    signal,
  });
  if (!reply.ok || !reply.body) return listeners.refused(place, await reply.json());
  await consumeSseStream(reply.body.getReader(), (name, data) => {
    if (signal.aborted) return;
    watch.healthy = name !== 'refused';
    Reflect.get(listeners, name)?.(place, data);
  });
}

async function keepListening(place: MailPlace, watch: Watch, listeners: FolderListeners): Promise<void> {
  let retryMs = FIRST_RETRY_MS;
  while (!watch.abort.signal.aborted) {
    await listen(place, watch, listeners).catch(() => {});
    retryMs = watch.healthy ? FIRST_RETRY_MS : Math.min(retryMs * 2, LONGEST_RETRY_MS);
    watch.healthy = false;
    if (!watch.abort.signal.aborted) await pause(retryMs);
  }
}

function openWatch(place: MailPlace, listeners: FolderListeners): Watch {
  const watch = { abort: new AbortController(), healthy: false };
  const follow = () => keepListening(place, watch, listeners);
  if (isMultiplexed() || !navigator.locks) void follow();
  // The tabs share those six connections, so only one of them streams a folder. The others poll it.
  else navigator.locks.request(`vexla-mail ${placeKey(place)}`, { signal: watch.abort.signal }, follow).catch(() => {});
  return watch;
}

/** Follows these folders and no others. Where not all can be streamed, the first ones are. */
export function followFolders(places: MailPlace[], listeners: FolderListeners): void {
  const distinct = [...new Map(places.map((place) => [placeKey(place), place]))];
  const wanted = new Map(isMultiplexed() ? distinct : distinct.slice(0, MOST_STREAMS_ON_HTTP1));
  for (const [key, { abort }] of watches) {
    if (wanted.has(key)) continue;
    abort.abort();
    watches.delete(key);
  }
  for (const [key, place] of wanted) if (!watches.has(key)) watches.set(key, openWatch(place, listeners));
}
