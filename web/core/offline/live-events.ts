import { type RealtimeEvent, topicOf } from '#contract/realtime-event.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { online } from './net-state.ts';

type Handler = (event: RealtimeEvent) => void;

const live = createModuleData();
const EVERY_TOPIC = '*';
const FIRST_RETRY_MS = 1000;
const LONGEST_RETRY_MS = 60_000;

const handlers = new Map<string, Set<Handler>>();
const openHandlers = new Set<() => void>();

/** `source` is absent while the pass is being fetched. */
let stream: { topics: string[]; source?: EventSource } | undefined;
let retryMs = FIRST_RETRY_MS;
let retryTimer: ReturnType<typeof setTimeout> | undefined;
let lastEventId = '';

export const lastLiveEventId = () => lastEventId;

function parseEvent(data: string): RealtimeEvent | undefined {
  try {
    return JSON.parse(data) ?? undefined;
  } catch {
    return undefined;
  }
}

function deliver(message: MessageEvent<string>): void {
  lastEventId = message.lastEventId || lastEventId;
  const event = parseEvent(message.data);
  if (!event) return;
  for (const handler of [topicOf(event), EVERY_TOPIC].flatMap((topic) => [...(handlers.get(topic) ?? [])])) {
    try {
      handler(event);
    } catch (error) {
      reportError(error);
    }
  }
}

function closeStream(): void {
  clearTimeout(retryTimer);
  stream?.source?.close();
  stream = undefined;
}

function connect(topics: string[]): EventSource {
  const query = topics.includes(EVERY_TOPIC) ? '' : `?topics=${encodeURIComponent(topics.join(','))}`;
  const source = new EventSource(`/api/realtime/stream${query}`, { withCredentials: true });
  source.addEventListener('open', () => {
    retryMs = FIRST_RETRY_MS;
    for (const handler of openHandlers) handler();
  });
  source.addEventListener('message', deliver);
  source.addEventListener('error', () => {
    // Until it is closed, the browser is reconnecting by itself.
    if (source.readyState !== EventSource.CLOSED) return;
    closeStream();
    retryTimer = setTimeout(() => void ensureStream(), retryMs);
    retryMs = Math.min(retryMs * 2, LONGEST_RETRY_MS);
  });
  return source;
}

async function ensureStream(): Promise<void> {
  const topics = [...handlers.keys()];
  const asked = stream?.topics ?? [];
  if (!online.peek() || topics.every((topic) => asked.includes(topic) || asked.includes(EVERY_TOPIC))) return;

  closeStream();
  const opening: typeof stream = { topics };
  stream = opening;
  // A stream cannot carry the bearer header, so the server first sets a cookie that names the session.
  await live.call('GET /realtime/pass');
  if (stream !== opening) return;
  try {
    opening.source = connect(topics);
  } catch (error) {
    console.warn('[vexla-net] the event stream is unavailable', error);
  }
}

addEventListener('offline', closeStream);
addEventListener('online', () => void ensureStream());

/** Hears the company's live events of these topics; of every topic for an empty list. Answers the way to stop. */
export function subscribe(topics: string | string[], handler: Handler): () => void {
  const wanted = topics.length > 0 ? [topics].flat() : [EVERY_TOPIC];
  for (const topic of wanted) handlers.set(topic, (handlers.get(topic) ?? new Set<Handler>()).add(handler));
  void ensureStream();

  return () => {
    for (const topic of wanted) {
      handlers.get(topic)?.delete(handler);
      if (handlers.get(topic)?.size === 0) handlers.delete(topic);
    }
    if (handlers.size === 0) closeStream();
  };
}

/** Events are not kept for a stream that is down, so a listener fetches what it missed each time that it opens. */
export function onStreamOpen(handler: () => void): () => void {
  openHandlers.add(handler);
  return () => void openHandlers.delete(handler);
}
