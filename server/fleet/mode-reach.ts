import type { RoleHolder } from '#contract/auth/permissions.ts';
import { normalKey } from '#contract/auth/role-access.ts';
import { fleetRoles, OPEN_TO_ALL_MODES } from '#contract/fleet/fleet-roles.ts';
import { type Mode, MODE_API, MODE_ORDER, RECORD_TYPES, type RecordType } from '#contract/fleet/record-types.ts';
import { type Caller, roleHolder } from '#server/platform/company/module-roles.ts';
import { isAdmin } from '#server/platform/company/rights.ts';

interface Role {
  permissions?: readonly string[] | 'all' | undefined;
  mode?: string | undefined;
}

/** A role reads the modes whose records it keeps; one that keeps none reads the mode that it was made for, or all. */
function modesOf({ permissions = [], mode }: Role): readonly Mode[] {
  if (permissions === 'all') return MODE_ORDER;
  const kept = MODE_ORDER.filter((one) => permissions.includes(`${one}.manage`));
  const madeFor = MODE_ORDER.filter((one) => MODE_API[one] === mode);
  return [kept, madeFor].find(({ length }) => length > 0) ?? MODE_ORDER;
}

/** Somebody without a role of this module reads all modes, as far as they may read at all. */
export function modesReadBy(context: Caller, holder = roleHolder(context, fleetRoles)): readonly Mode[] {
  const { roles, assignedRoles = [], customRoles = [] } = holder;
  const keys = new Set([...roles, ...assignedRoles].map(normalKey));
  const held: Role[] = [
    ...Object.entries(fleetRoles.roles).flatMap(([key, role]) => (keys.has(key) ? role : [])),
    ...customRoles.filter(({ key, active }) => active !== false && keys.has(normalKey(key))),
  ];
  if (isAdmin(context.member) || held.length === 0) return MODE_ORDER;
  return MODE_ORDER.filter((mode) => held.some((role) => modesOf(role).includes(mode)));
}

export function readsType(context: Caller, holder?: RoleHolder): (type: RecordType) => boolean {
  const modes = modesReadBy(context, holder);
  return (type) => OPEN_TO_ALL_MODES.has(type) || modes.includes(RECORD_TYPES[type].mode);
}

/** Which mode a reminder tells of. */
export function modeOfReminder(eventName = ''): Mode {
  return MODE_ORDER.find((mode) => eventName.startsWith(`${mode}.`)) ?? 'fleet';
}
