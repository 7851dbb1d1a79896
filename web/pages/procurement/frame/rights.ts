import { isAdministrator } from '#contract/auth/role-access.ts';
import { actor } from '#core/session/session-store.ts';

/** Owners, admins and directors may cancel, reinstate, delete and restore an order. */
export function canRemovePO(): boolean {
  return isAdministrator(actor.value);
}
