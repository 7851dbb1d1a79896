import { batch, computed, signal } from '@preact/signals';
import { AUTH_KEYS } from '#contract/app/auth-snapshot.ts';
import type { Actor, SessionCheck, SessionReply, Tenant } from '#contract/auth/session.ts';
import { forgetCachedReplies } from '#core/offline/cached-replies.ts';
import { claimCompanyCopies } from '#core/storage/company-copies.ts';
import { readStored, readStoredJson, writeStored, writeStoredJson } from '#core/storage/storage.ts';
import { syncSessionCopies } from '#core/surface/session-copies.ts';
import { ACTOR_KEY, EXPIRY_KEY, TENANT_KEY, TOKEN_KEY } from './session-keys.ts';
import { noteTabCompany } from './tab-company.ts';

interface Session {
  token: string;
  actor: Actor | null;
  tenant: Tenant | null;
  expiresAt: string | null;
}

const SIGNED_OUT: Session = { token: '', actor: null, tenant: null, expiresAt: null };

function storedSession(): Session {
  const token = readStored(TOKEN_KEY);
  if (!token) return SIGNED_OUT;
  return {
    token,
    actor: readStoredJson(ACTOR_KEY),
    tenant: readStoredJson(TENANT_KEY),
    expiresAt: readStored(EXPIRY_KEY),
  };
}

const session = signal(storedSession());
// Before any module reads one: an installed app may have put another person's session into storage.
claimCompanyCopies(session.peek().actor);

/** Empty when signed out. */
export const token = computed(() => session.value.token);
export const actor = computed(() => session.value.actor);
export const tenant = computed(() => session.value.tenant);
export const expiresAt = computed(() => session.value.expiresAt);

const currentTenantId = computed(() => actor.value?.tenantId || tenant.value?.tenantId || '');

export function tenantId(): string {
  return currentTenantId.value;
}

/** Who a new record is credited to. */
export function actingUserId(): string {
  return actor.value?.userId ?? 'system';
}

export function nameOfMember(member?: Actor | null): string {
  return member?.fullName || member?.name || member?.displayName || member?.userName || member?.email || '';
}

export function nameOfCompany(company?: Tenant | null): string {
  return company?.displayName || company?.name || company?.companyName || company?.tenantKey || '';
}

export const memberName = () => nameOfMember(actor.value);
export const companyName = () => nameOfCompany(tenant.value);

function change(changes: Partial<Session>): void {
  session.value = { ...session.peek(), ...changes };
}

/** False once another tab has signed in afresh or switched company: this page must then leave storage alone. */
function ownsStoredSession(): boolean {
  return readStored(TOKEN_KEY) === token.peek();
}

function storeRecords(reply: SessionCheck): void {
  if (reply.actor) writeStoredJson(ACTOR_KEY, reply.actor);
  if (reply.tenant) writeStoredJson(TENANT_KEY, reply.tenant);
}

function storeToken(reply: SessionReply): void {
  writeStored(TOKEN_KEY, reply.token);
  if (reply.session?.expiresAt) writeStored(EXPIRY_KEY, reply.session.expiresAt);
}

/** Each notes on the device what its author has changed, while that author is still known. */
export const beforeSessionEnds = new Set<() => void>();

export function noteBeforeSessionEnds(): void {
  for (const note of beforeSessionEnds) note();
}

export function saveAuth(reply: SessionReply, by: 'sign-in' | 'switch' = 'sign-in'): void {
  noteBeforeSessionEnds();
  storeRecords(reply);
  storeToken(reply);
  change({
    token: reply.token,
    actor: reply.actor ?? null,
    tenant: reply.tenant ?? null,
    expiresAt: readStored(EXPIRY_KEY),
  });
  claimCompanyCopies(actor.peek(), by);
  noteTabCompany(tenantId());
  void syncSessionCopies();
  void forgetCachedReplies();
  window.dispatchEvent(new Event('vexla-auth-changed'));
}

/** Takes a renewed token for the same member and company. */
export function rotateToken(reply: SessionReply): void {
  if (ownsStoredSession()) storeToken(reply);
  change({ token: reply.token, expiresAt: reply.session?.expiresAt ?? expiresAt.peek() });
  // They are found again only by the token that asked for them.
  void forgetCachedReplies();
}

/** Takes the server's fresh view of the member and the company. */
export function updateSessionRecords(reply: SessionCheck): void {
  batch(() => {
    if (reply.actor) change({ actor: reply.actor });
    if (reply.tenant) change({ tenant: reply.tenant });
  });
  if (!ownsStoredSession()) return;
  storeRecords(reply);
  claimCompanyCopies(actor.peek());
}

/** After the company's details were saved: shows them on the whole page, and on the next. */
export function updateTenant(changes: Partial<Tenant>): void {
  const current = tenant.peek();
  if (current) updateSessionRecords({ tenant: { ...current, ...changes } });
}

export function clearAuth(): void {
  noteBeforeSessionEnds();
  if (ownsStoredSession()) for (const key of AUTH_KEYS) writeStored(key, null);
  session.value = SIGNED_OUT;
}

/** After a shell has put its copy of the session back into storage. */
export function reloadStoredSession(): void {
  session.value = storedSession();
  claimCompanyCopies(actor.peek());
}

/** A token renewed in one tab soon stops working in the others, unless they take the new one. */
export function adoptRenewedToken(): void {
  const stored = storedSession();
  const own = actor.peek();
  if (own && stored.actor?.userId === own.userId && stored.actor.tenantId === own.tenantId) {
    change({ token: stored.token, expiresAt: stored.expiresAt });
  }
}
