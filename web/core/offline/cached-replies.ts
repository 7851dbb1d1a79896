import { API_CACHE } from '#contract/app/service-worker.ts';

/** The service worker keeps replies for use offline. None may outlive the session that asked for it. */
export async function forgetCachedReplies(): Promise<void> {
  try {
    await caches.delete(API_CACHE);
  } catch {
    // Where there is no cache storage, nothing was kept.
  }
}
