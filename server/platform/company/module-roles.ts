import {
  definedPermissions,
  type CustomRole,
  type PermissionTable,
  type RoleHolder,
} from '#contract/auth/permissions.ts';
import type { Member } from '#contract/company/member.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { modulesOfRoles } from '#contract/company/role-modules.ts';
import type { TenantContext } from '../context.ts';

/** Whose rights are asked about. A route's context is one; for a colleague, `{ ...context, member }`. */
export type Caller = TenantContext & { member: Member };

interface StoredRoles {
  customRoles?: (context: TenantContext) => readonly CustomRole[] | undefined;
  /** For a module that keeps its own assignments: the keys of this member's. */
  assignedRoles?: (context: Caller) => readonly string[] | undefined;
  /** Whether the member's assignment opens the module even though it is not among their ticks. */
  overridesTicks?: (context: Caller) => boolean;
}

const storedRoles = new Map<PermissionTable, StoredRoles>();

/** Says where a module keeps the roles that a company has made or assigned. */
export function defineStoredRoles(table: PermissionTable, stored: StoredRoles): void {
  storedRoles.set(table, stored);
}

export function customRolesOf(context: TenantContext, table: PermissionTable): readonly CustomRole[] {
  return storedRoles.get(table)?.customRoles?.(context) ?? [];
}

export function isOpenedDespiteTicks(context: Caller, modules: readonly ModuleKey[]): boolean {
  return [...storedRoles].some(([{ module }, stored]) => modules.includes(module) && stored.overridesTicks?.(context));
}

export function roleHolder(context: Caller, table: PermissionTable): RoleHolder {
  return {
    roles: context.member.roles,
    assignedRoles: storedRoles.get(table)?.assignedRoles?.(context),
    customRoles: customRolesOf(context, table),
  };
}

/**
 * What roles open for a member without ticks. The company-wide table comes first: its `accountant` is not let into
 * every module that also has a role of that name. A role that nothing declares opens nothing.
 */
export function modulesByRole(context: Caller): ModuleKey[] {
  const companyWide = modulesOfRoles(context.member.roles);
  const declared = definedPermissions().flatMap((table) =>
    table.modulesOpenedBy({ ...roleHolder(context, table), ...(companyWide && { roles: [] }) }),
  );
  return [...(companyWide ?? []), ...declared];
}
