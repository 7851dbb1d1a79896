import { useEffect, useRef } from 'preact/hooks';
import { pause } from './pause.ts';

interface PollOptions {
  everyMs: number;
  /** Gives up after this long, but never without one more look once the page is shown again. */
  forMs?: number;
  signal?: AbortSignal;
}

/** Answers at once while the page is in view. */
export function untilShown(): Promise<unknown> | undefined {
  if (!document.hidden) return undefined;
  return new Promise((resolve) => document.addEventListener('visibilitychange', resolve, { once: true }));
}

/**
 * Repeats `look` after each pause until it answers `true`, and resolves with whether it did. Looks never overlap.
 * One that falls due while the page is hidden is made as soon as it shows.
 */
export async function poll(look: () => unknown, { everyMs, forMs = Infinity, signal }: PollOptions): Promise<boolean> {
  const deadline = Date.now() + forMs;
  do {
    await pause(everyMs);
    await untilShown();
    if (signal?.aborted) return false;
    if ((await look()) === true) return true;
  } while (Date.now() < deadline);
  return false;
}

/**
 * Polls while the component lives and `everyMs` is set: `usePolling(() => inbox.reload({ quietly: true }), isOpen && 5000)`.
 */
export function usePolling(look: () => unknown, everyMs: number | false): void {
  const latest = useRef(look);
  latest.current = look;
  useEffect(() => {
    const lifetime = new AbortController();
    if (everyMs) void poll(() => latest.current(), { everyMs, signal: lifetime.signal });
    return () => lifetime.abort();
  }, [everyMs]);
}
