import type { ModuleKey } from '#contract/company/module-keys.ts';
import { isAdminRole } from '#contract/company/role-modules.ts';
import { normalKey } from './role-access.ts';

type Granted<Key extends string> = readonly Key[] | 'all';

interface BuiltInRole<Key extends string> {
  label: string;
  swahiliLabel?: string;
  description?: string;
  swahiliDescription?: string;
  permissions: Granted<Key>;
  /** The modules that it opens besides its own. */
  alsoOpens?: readonly ModuleKey[];
  /** Other role keys that count as this one. */
  aliases?: readonly string[];
  /** Kept for the members who hold it, and no longer offered. */
  legacy?: boolean;
}

/** A role that a company made for itself. */
export interface CustomRole {
  key: string;
  label?: string | undefined;
  description?: string | undefined;
  permissions?: readonly string[] | undefined;
  /** `false` suspends it: it grants nothing. */
  active?: boolean | undefined;
}

/** A custom role that also shapes its holder's page. */
export interface PageRole extends CustomRole {
  tabs?: string[] | undefined;
  /** The forms that it may open. Empty for those of its tabs. */
  flows?: string[] | undefined;
  /** Empty for the reports of its work. */
  reports?: string[] | undefined;
  kpis?: string[] | undefined;
  /** The built-in role that it was started from. */
  basedOn?: string | undefined;
}

interface Declaration<Key extends string, Role extends string> {
  module: ModuleKey;
  /** For a module whose modes each have roles of their own. */
  mode?: { id: string; labelEn: string; labelSw?: string };
  /** Where team settings offer the roles: as a member's main role, or as ticks beside it. Absent for nowhere. */
  slot?: 'primary' | 'specialty';
  permissions: readonly Key[];
  roles: Record<Role, BuiltInRole<NoInfer<Key>>>;
  /** Held with every active role. */
  always?: readonly NoInfer<Key>[];
  /** Held by a member of the module who has none of its roles. Nothing by default. */
  withoutRole?: Granted<NoInfer<Key>>;
  /** A member whose only roles are those of another mode of the module then holds nothing here. */
  yieldsToOtherModes?: boolean;
  /** How custom keys begin. The holder of a deleted one then counts as suspended, and not as without a role. */
  customKeyPrefix?: string;
}

export interface RoleHolder {
  /** The member's own roles. Only these can make an administrator. */
  roles: readonly string[];
  /** The roles that the module itself has assigned to the member. */
  assignedRoles?: readonly string[] | undefined;
  customRoles?: readonly CustomRole[] | undefined;
}

/** One permission of one module, as routes, status actions and `can` take it. */
export interface Right {
  table: PermissionTable;
  key: string;
}

export interface PermissionTable<Key extends string = string, Role extends string = string> extends Declaration<
  Key,
  Role
> {
  right(key: Key): Right;
  /** What all of the holder's roles grant together. An administrator holds everything. */
  permissionsOf(holder: RoleHolder): Key[];
  modulesOpenedBy(holder: RoleHolder): ModuleKey[];
}

const tables: PermissionTable[] = [];

export function definedPermissions(): readonly PermissionTable[] {
  return tables;
}

function heldRoles({ roles, customKeyPrefix }: Declaration<string, string>, holder: RoleHolder) {
  const keys = [...holder.roles, ...(holder.assignedRoles ?? [])].map(normalKey);
  const builtIn = Object.entries(roles)
    .filter(([key, { aliases = [] }]) => [key, ...aliases].some((name) => keys.includes(name)))
    .map(([, role]) => role);
  const custom = (holder.customRoles ?? []).filter(({ key }) => keys.includes(normalKey(key)));
  const hasCustomKey = customKeyPrefix !== undefined && keys.some((key) => key.startsWith(customKeyPrefix));
  return {
    builtIn,
    custom: custom.filter(({ active }) => active !== false),
    hasNone: builtIn.length + custom.length === 0 && !hasCustomKey,
  };
}

/** True for the holder of a role of another mode. Whether they hold one of this mode too is not asked. */
export function worksInOtherMode(module: ModuleKey, modeId: string | undefined, roles: readonly string[]): boolean {
  return tables.some(
    (other) => other.module === module && other.mode?.id !== modeId && !heldRoles(other, { roles }).hasNone,
  );
}

function grantsOf(declaration: Declaration<string, string>, holder: RoleHolder): Granted<string>[] {
  if (holder.roles.map(normalKey).some(isAdminRole)) return ['all'];
  const { module, mode, yieldsToOtherModes, always = [], withoutRole = [] } = declaration;
  const { builtIn, custom, hasNone } = heldRoles(declaration, holder);
  if (hasNone) return yieldsToOtherModes && worksInOtherMode(module, mode?.id, holder.roles) ? [] : [withoutRole];
  return [...builtIn, ...custom].flatMap((role) => [always, role.permissions ?? []]);
}

/** Declares a module's roles and their rights, once for the server's routes, the page and team settings. */
export function definePermissions<const Key extends string, Role extends string>(
  declaration: Declaration<Key, Role>,
): PermissionTable<Key, Role> {
  const table: PermissionTable<Key, Role> = {
    ...declaration,
    right: (key) => ({ table, key }),
    permissionsOf(holder) {
      const grants = grantsOf(declaration, holder);
      return declaration.permissions.filter((key) => grants.some((grant) => grant === 'all' || grant.includes(key)));
    },
    modulesOpenedBy(holder) {
      const { builtIn, custom } = heldRoles(declaration, holder);
      if (builtIn.length + custom.length === 0) return [];
      return [declaration.module, ...builtIn.flatMap((role) => role.alsoOpens ?? [])];
    },
  };
  tables.push(table);
  return table;
}
