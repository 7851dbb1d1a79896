/*
 * Turns the permission tables a module defines into the roles that team settings can offer. A
 * table counts only if it has a slot; its built-in roles and the company's own active ones then
 * become one list per mode.
 */
import { definedPermissions, type PermissionTable } from '#contract/auth/permissions.ts';
import type { CatalogRole, ModuleEntry, RoleCatalogReply, TeamRoleSource } from '#contract/team/team-member.ts';
import { customRolesOf } from '#server/platform/company/module-roles.ts';
import type { TenantContext } from '#server/platform/context.ts';

const offeredTables = (moduleKey: string) =>
  definedPermissions().filter(({ module, slot }) => module === moduleKey && slot);

/** Where team settings read a module's roles, if it offers any. */
export function teamRoleSource(moduleKey: string): TeamRoleSource | undefined {
  const slot = offeredTables(moduleKey)[0]?.slot;
  return slot && { path: `/tenants/modules/${moduleKey}/roles`, slot };
}

function catalogRoles(context: TenantContext, table: PermissionTable): CatalogRole[] {
  // A custom role without an active flag still counts; only an explicit false drops it.
  const custom = customRolesOf(context, table).filter(({ active }) => active !== false);
  return [
    ...Object.entries(table.roles).map(([key, { label, description, legacy }]) => ({
      key,
      label,
      description,
      legacy,
    })),
    ...custom.map(({ key, label, description }) => ({ key, label, description, custom: true })),
  ];
}

export function roleCatalog(
  context: TenantContext,
  { moduleKey, displayName = moduleKey }: ModuleEntry,
): RoleCatalogReply {
  // A table without a mode takes the module's own key and name, so a single-table module still
  // yields one entry.
  const modes = offeredTables(moduleKey).map((table) => ({
    ...(table.mode ?? { id: moduleKey, labelEn: displayName }),
    roles: catalogRoles(context, table),
  }));
  return { active: modes.length > 0, modes };
}
