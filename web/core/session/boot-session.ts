import type { ReplyOf } from '#contract/requests.ts';
import { followTenantBrand } from '#core/brand/tenant-brand.ts';
import { readResult } from '#core/requests/request.ts';
import { readStored } from '#core/storage/storage.ts';
import { installSession } from './install-session.ts';
import { enforceRoleAccess, followHotelLock } from './landing/access.ts';
import { mirrorPreferences } from './preference-mirror.ts';
import { fetchBootSession, requestSession, supportToken } from './session-check.ts';
import { TOKEN_KEY } from './session-keys.ts';
import { announceSessionReady } from './session-ready.ts';
import { adoptRenewedToken, token, updateSessionRecords } from './session-store.ts';
import { endRefusedSession, signInAndReturn } from './sign-out.ts';
import type { LinkQuestion } from './support-hand-over.ts';

async function onlineRevalidate(): Promise<void> {
  const response = await requestSession(token.peek());
  if (response?.status === 401) await endRefusedSession(signInAndReturn);
}

/** Only the server's refusal ends a session. Offline, or with the server in trouble, the stored one serves. */
async function sessionStands(): Promise<boolean> {
  if (!token.peek()) return false;
  if (!navigator.onLine) {
    window.addEventListener('online', onlineRevalidate, { once: true });
    return true;
  }
  const response = await fetchBootSession(token.peek());
  const result = response && (await readResult<ReplyOf<'GET /auth/session'>>(response));
  if (result?.ok) updateSessionRecords(result.data);
  return result?.status !== 401;
}

/** What the page shows is for its own member: it goes once they have signed out elsewhere, also when Back brings it up. */
function followSignOut(): void {
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === TOKEN_KEY && newValue === null) void endRefusedSession(signInAndReturn);
  });
  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    adoptRenewedToken();
    if (readStored(TOKEN_KEY) !== token.peek()) location.reload();
  });
}

/**
 * The start of every signed-in page; answers whether the page may go on. When it may not, the browser
 * is either leaving, or `accessNotice` says why the page is closed.
 */
export async function bootSession(linkQuestion: () => Promise<{ mayOpenLink: LinkQuestion }>): Promise<boolean> {
  await installSession();

  const handedOver = supportToken();
  if (handedOver) {
    const { acceptSupportToken } = await import('./support-hand-over.ts');
    await acceptSupportToken(handedOver, async (holders) => (await linkQuestion()).mayOpenLink(holders));
    return false;
  }
  if (!(await sessionStands())) {
    await signInAndReturn();
    return false;
  }
  followSignOut();
  followHotelLock();
  mirrorPreferences();
  if (!enforceRoleAccess()) return false;

  followTenantBrand();
  announceSessionReady();
  return true;
}
