import { forgetCachedReplies } from '#core/offline/cached-replies.ts';
import { serverData } from '#core/requests/server-data.ts';
import { eraseCompanyCopies } from '#core/storage/company-copies.ts';
import { syncSessionCopies } from '#core/surface/session-copies.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { hasWorkInProgress } from '#core/web-app/page-reload.ts';
import { noteEndedSession } from './ended-session.ts';
import { getHeaders } from './fetch/request-headers.ts';
import { loginUrl, pageAddress, returnPath } from './landing/page-address.ts';
import { clearAuth } from './session-store.ts';

const FAREWELL_MS = 1500;

export async function forgetSession(): Promise<void> {
  clearAuth();
  await Promise.all([syncSessionCopies(), forgetCachedReplies()]);
}

export function goToSignIn(query = ''): void {
  void leaveUnasked(() => location.replace(pageAddress(loginUrl(query))));
}

/** The session is missing or was refused: sign in, and come back to this very page. */
export async function signInAndReturn(): Promise<void> {
  await forgetSession();
  goToSignIn(`?expired=1&redirect=${encodeURIComponent(returnPath())}`);
}

/** For a refusal that comes while the page is in use: what was typed stays until the member leaves it. */
export async function endRefusedSession(leave: () => unknown): Promise<void> {
  if (hasWorkInProgress()) noteEndedSession();
  else await leave();
}

/** Ends the session on the server if it answers soon, and on this device in any case. */
export async function logout(): Promise<void> {
  // Named here, since a public page would send no token, and the session would live on.
  const signal = AbortSignal.timeout(FAREWELL_MS);
  await serverData.call('POST /auth/logout', { body: {}, headers: getHeaders(), signal });
  const forgotten = forgetSession();
  // Last, since the end of a session has open pages store what they hold.
  eraseCompanyCopies();
  await forgotten;
  goToSignIn();
}
