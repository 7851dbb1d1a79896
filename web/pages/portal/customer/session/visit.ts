import { signal } from '@preact/signals';
import { type CustomerSession, STAFF_VIEW } from '#contract/customer-portal/session-requests.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { isPassing } from '#core/requests/request.ts';
import {
  readForTab,
  readStored,
  readStoredJson,
  writeForTab,
  writeStored,
  writeStoredJson,
} from '#core/storage/storage.ts';
import { goToUnasked } from '#core/unsaved-work.ts';
import type { PortalSession } from '#shell/portal/portal-session.ts';

export const SESSION_KEY = 'vexla-portal-session';
export const TENANT_KEY = 'vexla-portal-preferred-tenant';
export const DEVICE_KEY = 'vexla-portal-device-id';
export const BORROWER_TOKEN_KEY = 'vexla-mf-client-token';
export const EMPLOYEE_TOKEN_KEY = 'vexla-ep-view-as';
/** Payments that were asked for and never answered. */
export const PAYMENTS_KEY = 'vexla-portal-unanswered-payments';
/** The session of this tab. Another one may show another company. */
const TAB_SESSION_KEY = 'vexla-portal-tab-session';
/** The link that opened the stored session, and that session, each by its mark. */
const LINK_KEY = 'vexla-portal-link';
const SIGNED_OUT_KEY = 'vexla-portal-signed-out';
const SCANNED_KEY = 'vexla-portal-scanned-document';

export const addressKeys = new URLSearchParams(location.search);
export const gateState = signal<'no_session' | 'expired' | 'invalid' | 'exchange_failed' | 'unreachable'>('no_session');
export const visit = signal<CustomerSession>({});
const token = signal<string | null>(null);

/** The tab holds a customer's session and the address a staff view, so that both can stand in two tabs. */
export const session: PortalSession = {
  token,
  keep: (next) => void (token.value = next),
  forget: () => void (token.value = null),
  isOutdated: () => wasSignedOut(token.peek() ?? ''),
};

const supplies = () => ({ sessionId: token.peek() ?? '' });
const changes = { '/portals': [] };
export const withoutSession = createModuleData({ changes });
/** Names the session in the query of a read, and in the body of a write. */
export const portal = createModuleData({ supplies, changes });
export const portalByQuery = createModuleData({
  supplies,
  alwaysInQuery: true,
  changes: { ...changes, '/portals/customer/messages': ['/portals/customer/matters'] },
});

export const isStaffView = () => visit.value.authMode === STAFF_VIEW;

/** Only the end of an id or a token is kept: enough to know it again, too little to sign in with. */
const markOf = (secret: string) => secret.slice(-10);
const signedOutMarks = () => readStoredJson<string[]>(SIGNED_OUT_KEY) ?? [];
const wasSignedOut = (sessionId: string) => signedOutMarks().includes(markOf(sessionId));

/** Of whoever used this tab: another page of the company would still open with them. */
function forgetHandOvers(): void {
  for (const key of [BORROWER_TOKEN_KEY, EMPLOYEE_TOKEN_KEY, PAYMENTS_KEY]) writeForTab(key, null);
}

function storedSessionId(): string | undefined {
  const stored = readStored(SESSION_KEY) ?? undefined;
  if (!stored?.startsWith('{')) return stored;
  const record = readStoredJson<{ sessionId?: string; id?: string }>(SESSION_KEY);
  return record?.sessionId ?? record?.id;
}

function apply(sessionId: string, record: CustomerSession): void {
  visit.value = record;
  if (!isStaffView()) {
    writeStored(SESSION_KEY, sessionId);
    if (writeForTab(TAB_SESSION_KEY, sessionId)) clearAddress();
  }
  session.keep(sessionId);
}

export const addressOf = (sessionId: string) => `${location.pathname}?session=${encodeURIComponent(sessionId)}`;

/** Whoever is sent an address with a session is signed in by it. */
function clearAddress(): void {
  const address = new URL(location.href);
  address.searchParams.delete('session');
  history.replaceState(null, '', address);
}

async function exchangeLink(linkToken: string): Promise<void> {
  const result = await withoutSession.call('POST /portals/customer/sessions/exchange', { body: { token: linkToken } });
  if (result.ok && result.data.sessionId) {
    const { sessionId, tenantId } = result.data;
    history.replaceState(null, '', addressOf(sessionId));
    apply(sessionId, result.data);
    if (isStaffView()) return;
    if (tenantId) writeStored(TENANT_KEY, tenantId);
    writeStoredJson(LINK_KEY, [markOf(linkToken), markOf(sessionId)]);
    return;
  }
  const error = result.ok ? '' : (result.data.error ?? '');
  if (error.includes('expired')) gateState.value = 'expired';
  else gateState.value = /used|revoked/.test(error) ? 'invalid' : 'exchange_failed';
}

async function checkSession(sessionId: string): Promise<void> {
  const result = await withoutSession.call('GET /portals/customer/sessions/:sessionId', { params: { sessionId } });
  if (result.ok) return apply(sessionId, result.data);
  if (isPassing(result)) return void (gateState.value = 'unreachable');
  writeStored(SESSION_KEY, null);
  writeForTab(TAB_SESSION_KEY, null);
  forgetHandOvers();
  gateState.value = result.data.error?.includes('expired') ? 'expired' : 'invalid';
}

/** The stored session, when this link has opened it. A link can be exchanged only once, and is tapped again. */
function sessionOfLink(linkToken: string): string | undefined {
  const stored = storedSessionId();
  const [link, opened] = readStoredJson<string[]>(LINK_KEY) ?? [];
  return stored && link === markOf(linkToken) && opened === markOf(stored) ? stored : undefined;
}

export async function resolveSession(): Promise<void> {
  const linkToken = addressKeys.get('token');
  const addressed = addressKeys.get('session') || readForTab(TAB_SESSION_KEY) || '';
  const isLeft = wasSignedOut(addressed);
  if (isLeft) {
    history.replaceState(null, '', location.pathname);
    writeForTab(TAB_SESSION_KEY, null);
    forgetHandOvers();
  }
  // After a switch of company, Back leads to the session that was left. The new one is stored.
  const sessionId = (!isLeft && addressed) || storedSessionId();
  // Signing in loads the page afresh, so the document of a QR code waits in the tab.
  if (addressKeys.has('documentId')) writeForTab(SCANNED_KEY, location.search);
  const opened = linkToken && sessionOfLink(linkToken);
  if (opened) {
    history.replaceState(null, '', addressOf(opened));
    await checkSession(opened);
  } else if (linkToken) await exchangeLink(linkToken);
  else if (sessionId) await checkSession(sessionId);
}

export function takeScannedDocument() {
  const scanned = new URLSearchParams(readForTab(SCANNED_KEY) ?? '');
  writeForTab(SCANNED_KEY, null);
  return { documentType: scanned.get('documentType'), documentId: scanned.get('documentId') };
}

export function forgetVisit(): void {
  if (!isStaffView()) {
    for (const key of [SESSION_KEY, TENANT_KEY]) writeStored(key, null);
    writeForTab(TAB_SESSION_KEY, null);
  }
  forgetHandOvers();
}

/** The history still holds the address with the session, so this browser must refuse it from now on. */
export function noteSignedOut(): void {
  writeStoredJson(SIGNED_OUT_KEY, [...signedOutMarks().slice(-199), markOf(token.peek() ?? '')]);
}

export function signOut(): void {
  const deviceId = readStored(DEVICE_KEY);
  if (deviceId)
    void portalByQuery.call('POST /portals/customer/devices/remove', { body: { deviceId }, keepalive: true });
  noteSignedOut();
  forgetVisit();
  void goToUnasked('/');
}
