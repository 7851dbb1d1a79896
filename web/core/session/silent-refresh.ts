import { effect } from '@preact/signals';
import { DAY_MS } from '#contract/durations.ts';
import { clamp } from '#contract/numbers.ts';
import { serverData } from '#core/requests/server-data.ts';
import { syncSessionCopies } from '#core/surface/session-copies.ts';
import { isPublicPage, sendsSessionToken } from './session-check.ts';
import { adoptRenewedToken, expiresAt, rotateToken, token } from './session-store.ts';
import { endRefusedSession, forgetSession, goToSignIn } from './sign-out.ts';

const REFRESH_WINDOW_MS = 7 * DAY_MS;
/** A refresh that is due already still lets the page load first. */
const SHORTEST_DELAY_MS = 5000;
/** A timer set beyond 24.8 days overflows and fires at once. */
const LONGEST_DELAY_MS = 24 * DAY_MS;

/** Null when the expiry is no date. */
export function refreshDelay(expiry: string | null, now = Date.now()): number | null {
  const due = Date.parse(expiry ?? '') - REFRESH_WINDOW_MS - now;
  return Number.isNaN(due) ? null : clamp(due, SHORTEST_DELAY_MS, LONGEST_DELAY_MS);
}

let inFlight = false;

/** Two tabs that ask at once would have the second refused, with a token that the first has just replaced. */
function inTurn(renew: () => Promise<void>): Promise<void> {
  return 'locks' in navigator ? navigator.locks.request('vexla-session-refresh', renew) : renew();
}

async function silentRefresh(): Promise<void> {
  const dueToken = token.peek();
  if (inFlight || !dueToken || !sendsSessionToken()) return;
  if (!navigator.onLine) return window.addEventListener('online', silentRefresh, { once: true });

  inFlight = true;
  await inTurn(async () => {
    adoptRenewedToken();
    if (token.peek() === dueToken) await renewToken(dueToken);
  });
  inFlight = false;
}

async function renewToken(sentToken: string): Promise<void> {
  const headers = { 'Content-Type': 'application/json' };
  const result = await serverData.call('POST /auth/refresh', { headers });
  // The member signed out or switched company meanwhile, so the answer is about a session that is gone.
  if (token.peek() !== sentToken) return;

  if (result.ok && result.data.token) {
    rotateToken({ ...result.data, token: result.data.token });
    await syncSessionCopies();
  } else if (result.status === 401) {
    await endRefusedSession(async () => {
      await forgetSession();
      if (!isPublicPage()) goToSignIn('?expired=1');
    });
  }
}

/** Renews the token a week before it expires, and plans anew whenever the session changes. */
export function keepSessionAlive(): void {
  effect(() => {
    const delay = token.value ? refreshDelay(expiresAt.value) : null;
    const timer = delay === null ? undefined : setTimeout(silentRefresh, delay);
    return () => clearTimeout(timer);
  });
  window.addEventListener('storage', adoptRenewedToken);
}
