/*
 * Puts the request layer on the global object as `VexlaNet` and keeps the queue moving as
 * connection and session change.
 */
import { shellPlatform } from '#core/surface/surface.ts';
import { lastLiveEventId, subscribe } from './live-events.ts';
import { online, queueState } from './net-state.ts';
import { request } from './queued-request.ts';
import { drainQueue, reviewQueue } from './replay.ts';

function surfaceKind(): string {
  const platform = shellPlatform();
  return platform === 'web' && navigator.serviceWorker?.controller ? 'pwa' : platform;
}

export const VexlaNet = {
  PLATFORM: surfaceKind(),
  request,
  drainQueue,
  subscribe,
  getState: () => ({ online: online.peek(), ...queueState.peek(), lastEventId: lastLiveEventId() }),
};

/** Replays what waits: now, when the connection returns, and when someone signs in. */
export function startRequestLayer(): void {
  Object.assign(globalThis, { VexlaNet });

  function catchUp() {
    if (online.peek()) void drainQueue();
    else reviewQueue().catch(() => {});
  }

  // The listeners in `net-state.ts` were added on import, before these, so `online` already holds
  // the new value when `catchUp` reads it.
  for (const event of ['online', 'offline', 'vexla-auth-changed']) addEventListener(event, catchUp);
  catchUp();
}
