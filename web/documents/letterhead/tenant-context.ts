import type { TenantSettings } from '#contract/tenants/settings.ts';
import { serverData } from '#core/requests/server-data.ts';
import { actor, tenant, tenantId as sessionTenantId } from '#core/session/session-store.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { withUndatedSeal } from '../seal/dated-seal.ts';
import { letterheadProfile, type TenantContext } from './letterhead-profile.ts';

const SAVED_AT_KEY = 'vexla-tpl-saved-at';
const LIFETIME_MS = 30_000;

const contexts = new Map<string, Promise<TenantContext>>();
let lastReadAt = 0;

function buildContext(tenantId: string, settings: TenantSettings): TenantContext {
  // A portal prints for an employer who is not the company signed in on this device.
  const session = tenantId === sessionTenantId() ? [{ ...tenant.peek() }, { ...actor.peek() }] : [];
  return { tenantId, settings, profile: letterheadProfile(settings, ...session) };
}

async function readContext(tenantId: string, authToken: string | undefined): Promise<TenantContext> {
  const reply = await serverData.call('GET /tenants/settings', {
    query: { tenantId },
    headers: authToken ? { Authorization: `Bearer ${authToken}` } : {},
    cache: 'reload',
  });
  if (!reply.ok) {
    contexts.delete(tenantId);
    return { ...buildContext(tenantId, {}), isUnread: true };
  }
  lastReadAt = Date.now();
  return buildContext(tenantId, await withUndatedSeal(reply.data.settings ?? reply.data));
}

/** The letterhead to print on. Never rejects; the result is shared, so callers must not change it. */
export function loadTenantContext(
  givenId?: string | null,
  options: { authToken?: string } = {},
): Promise<TenantContext> {
  const tenantId = givenId?.trim() || sessionTenantId();
  if (!tenantId) return Promise.resolve(buildContext('', {}));
  if (Number(readStored(SAVED_AT_KEY)) > lastReadAt) contexts.clear();

  const cached = contexts.get(tenantId);
  if (cached && Date.now() - lastReadAt < LIFETIME_MS) return cached;
  const context = readContext(tenantId, options.authToken);
  contexts.set(tenantId, context);
  return context;
}

/** For a portal, whose token cannot read the settings: its document comes with the letterhead. */
export function rememberTenantContext(tenantId: string, settings: TenantSettings): TenantContext {
  const context = buildContext(tenantId, settings);
  contexts.set(tenantId, Promise.resolve(context));
  lastReadAt = Date.now();
  return context;
}

/** After a save of templates or of the seal: the next document, in any open page, reads the settings afresh. */
export function markLetterheadChanged(): void {
  contexts.clear();
  writeStored(SAVED_AT_KEY, String(Date.now()));
}
