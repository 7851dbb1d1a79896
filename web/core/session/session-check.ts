import { storedLanguage } from '#core/storage/language-storage.ts';
import { readStored } from '#core/storage/storage.ts';
import { TOKEN_KEY } from './session-keys.ts';

declare global {
  var __vexlaSessionPrefetch: { token: string; promise: Promise<Response | null> } | undefined;
}

/** A page says so itself, whatever its address: `/solvane/join/` is public though it lies under a module. */
export function isPublicPage(): boolean {
  return document.documentElement.dataset.access !== 'signed-in';
}

let isWithheld = false;

/** A public page and a portal speak for no member, though one may be signed in on this device. */
export function withholdSessionToken(): void {
  isWithheld = true;
}

export const sendsSessionToken = () => !isWithheld;

export function supportToken(): string | null {
  return new URLSearchParams(location.search).get('support_token');
}

/** Null when no reply came. */
export function requestSession(token: string): Promise<Response | null> {
  const headers = { Authorization: `Bearer ${token}`, 'Accept-Language': storedLanguage() };
  return fetch('/api/auth/session', { headers }).catch(() => null);
}

/** Sends the one request that the page waits for before its scripts have even arrived. */
export function prefetchSession(): void {
  const token = readStored(TOKEN_KEY);
  if (token && navigator.onLine && !supportToken()) {
    globalThis.__vexlaSessionPrefetch = { token, promise: requestSession(token) };
  }
}

export async function fetchBootSession(token: string): Promise<Response | null> {
  const prefetch = globalThis.__vexlaSessionPrefetch;
  const early = prefetch?.token === token ? await prefetch.promise : null;
  return early ?? requestSession(token);
}
