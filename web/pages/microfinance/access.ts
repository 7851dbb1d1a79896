/*
 * Decides what the signed-in member may do in microfinance and under which role a request is made.
 * Rights are looked up through the lending permissions, while acting() reads the session's roles
 * directly.
 */
import { rolesOf } from '#contract/auth/role-access.ts';
import { lending, type LendingPermission } from '#contract/microfinance/lending-roles.ts';
import type { Acting } from '#contract/microfinance/loans/loan-requests.ts';
import { lang } from '#core/language.ts';
import { can } from '#core/session/rights.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';

/** From the most senior down. */
const PRIVILEGED_ROLES = ['owner', 'super_admin', 'company_admin', 'director', 'mf_director', 'ceo', 'mf_ceo'];

export function mfCan(permission: LendingPermission): boolean {
  return can(lending.right(permission));
}

/**
 * Section 'x' is looked up as 'open:x'. Where no such permission exists the result is undefined,
 * which mayOpen refuses and warnIfClosed passes over silently.
 */
const permissionToOpen = (sectionId: string | null) => lending.permissions.find((key) => key === `open:${sectionId}`);

export function mayOpen(sectionId: string): boolean {
  const permission = permissionToOpen(sectionId);
  return permission !== undefined && mfCan(permission);
}

/** A link to a section that the member's roles lack opens the dashboard. This says why. */
export function warnIfClosed(sectionId: string | null): void {
  const permission = permissionToOpen(sectionId);
  if (!permission || mfCan(permission)) return;
  toast(lang('This section is not part of your role', 'Sehemu hii haipo kwenye nafasi yako'), 'error');
}

/** For the requests that delete or restore. */
export function acting(): Acting {
  // The order of PRIVILEGED_ROLES decides, not the member's own: ['ceo', 'owner'] acts as 'owner'.
  // With none of those roles the first one held is used, and with no roles at all the empty
  // string.
  const roles = rolesOf(actor.value);
  return { userId: actingUserId(), role: PRIVILEGED_ROLES.find((role) => roles.includes(role)) ?? roles[0] ?? '' };
}
