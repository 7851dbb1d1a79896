/*
 * Names the storage entries that hold the session and finds the company's id straight from
 * storage, without the session's signals.
 */
import type { SessionCheck } from '#contract/auth/session.ts';
import { readStoredJson } from '#core/storage/storage.ts';

export const TOKEN_KEY = 'vexla-auth-token';
export const ACTOR_KEY = 'vexla-auth-actor';
export const TENANT_KEY = 'vexla-auth-tenant';
export const EXPIRY_KEY = 'vexla-auth-expires-at';
/** These are followed by the tenant id. */
export const ACTIVE_BRANCH_PREFIX = 'activeBranch:';
export const ACTIVE_WAREHOUSE_PREFIX = 'activeWarehouse:';
export const WAREHOUSES_PREFIX = 'vexla-warehouses:';

export function storedTenantId(): string {
  // Only a missing id falls through to the tenant's record; an empty one in the actor's is
  // returned as it is.
  return (
    readStoredJson<SessionCheck['actor']>(ACTOR_KEY)?.tenantId ??
    readStoredJson<SessionCheck['tenant']>(TENANT_KEY)?.tenantId ??
    ''
  );
}
