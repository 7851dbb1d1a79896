/*
 * Turns the hotel's own roles, kept as a tenant setting, into permissions that the platform can
 * check. The setting is read on each call, and from it come the caller's assigned role, the list
 * of custom roles and the comparison that guards changes to them.
 */
import { definePermissions } from '#contract/auth/permissions.ts';
import {
  ABILITIES,
  abilitiesOf,
  type Ability,
  readRolesStore,
  roleOf,
  rolesSettingKey,
} from '#contract/hotel/roles.ts';
import { defineStoredRoles, type Caller } from '#server/platform/company/module-roles.ts';
import { can, isAdmin, requirePermission } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { guests, remembered } from './records.ts';

/**
 * No fixed roles are listed here; they come from `defineStoredRoles` below. A member without one
 * gets what `abilitiesOf(undefined)` returns.
 */
export const hotelRights = definePermissions({
  module: 'hotel',
  permissions: ABILITIES,
  roles: {},
  withoutRole: abilitiesOf(undefined),
});

export const needs = (ability: Ability) => ({ permission: hotelRights.right(ability) });

/** They tell namesakes apart, for those who may read the guests. */
export function guestPhones(context: Caller): (guestId: string | undefined) => string {
  // The right is checked once for each returned function, not for each guest.
  const mayRead = can(context, hotelRights.right('guests.read'));
  return remembered((id) => (mayRead ? guests.find(context, id)?.phone : undefined));
}

const rolesStore = (context: TenantContext) => readRolesStore(readSettings(context)[rolesSettingKey(context.tenantId)]);

const assignedRole = (context: Caller) => roleOf(rolesStore(context), context.member.userId);

/** Keeps a hotel's `manager` apart from the company's role of that name. */
const ownKey = ({ key }: { key: string }) => `hotel_role_${key}`;

defineStoredRoles(hotelRights, {
  customRoles: (context) =>
    Object.values(rolesStore(context).roles).map((role) => ({ key: ownKey(role), permissions: abilitiesOf(role) })),
  // A missing role becomes an empty array that `flat` removes, so the result is an empty list and
  // not a list holding undefined.
  assignedRoles: (context) => [assignedRole(context) ?? []].flat().map(ownKey),
  overridesTicks: (context) => assignedRole(context)?.hotelOnly === true,
});

/** Role managers edit and assign; taking a role or an assignment away is for administrators. */
export function requireRoleManager(context: Caller, nextStore: unknown): void {
  if (isAdmin(context.member)) return;
  requirePermission(context, hotelRights.right('roles.write'));
  // The stored roles are the "before", so this must run before the new ones are saved.
  const [before, after] = [rolesStore(context), readRolesStore(nextStore)];
  // Only keys are compared: giving a member another role passes, while dropping the member's key
  // counts as a loss.
  const loses = (part: 'roles' | 'assignments') => Object.keys(before[part]).some((key) => !(key in after[part]));
  if (loses('roles') || loses('assignments')) {
    refuse(403, 'admin_required', [
      'Only an administrator can delete a role or remove an assignment.',
      'Ni msimamizi pekee anayeweza kufuta jukumu au kumwondolea mtu.',
    ]);
  }
}
