import type { PermissionTable, Right } from '#contract/auth/permissions.ts';
import { isCashierInBooks, moduleKeySpellings } from '#contract/auth/role-access.ts';
import type { Member } from '#contract/company/member.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { holdsEveryModule, isAdminRole } from '#contract/company/role-modules.ts';
import { refuse } from '../refuse.ts';
import { isOpenedDespiteTicks, modulesByRole, roleHolder, type Caller } from './module-roles.ts';

/** The member needs one of these modules, so an empty list admits nobody. */
export type ModuleRule = readonly ModuleKey[] | 'any-member';

export interface AccessRule {
  /** Replaces the area's modules for this route. */
  modules?: ModuleRule | undefined;
  /** Only administrators may call. */
  admin?: boolean | undefined;
  /** Needed besides the module: `lending.right('loan.approve')`. */
  permission?: Right | undefined;
  /** A further test, where a module and one permission do not tell who may. */
  admits?: ((context: Caller) => boolean) | undefined;
  /** Accounting alone does not open it to a cashier. Another of its modules does. */
  closedToCashiers?: boolean | undefined;
}

export function isAdmin(member: Member): boolean {
  return member.roles.some(isAdminRole);
}

export function requireAdmin(member: Member): void {
  if (!isAdmin(member))
    refuse(403, 'admin_required', [
      'Only an administrator can do this.',
      'Msimamizi pekee ndiye anayeweza kufanya hili.',
    ]);
}

export function holdsModule(context: Caller, modules: ModuleRule): boolean {
  if (modules === 'any-member') return true;
  const { moduleAccess, roles } = context.member;
  if (!moduleAccess && holdsEveryModule(roles)) return modules.length > 0;
  const held = (moduleAccess ?? modulesByRole(context)).flatMap(moduleKeySpellings);
  return modules.some((key) => held.includes(key)) || isOpenedDespiteTicks(context, modules);
}

export function requireModule(context: Caller, modules: ModuleRule): void {
  if (!holdsModule(context, modules))
    refuse(403, 'module_access_denied', ['You do not have access to this module.', 'Huna ruhusa ya moduli hii.']);
}

export function permissionsOf<Key extends string>(context: Caller, table: PermissionTable<Key>): Key[] {
  const held = table.permissionsOf(roleHolder(context, table));
  // Otherwise what a member holds without a role would reach those who come in through another module.
  return holdsModule(context, [table.module]) ? held : [];
}

export function can(context: Caller, { table, key }: Right): boolean {
  return permissionsOf(context, table).includes(key);
}

export function requirePermission(context: Caller, right: Right): void {
  if (can(context, right)) return;
  refuse(403, 'permission_denied', ['Your role does not allow this.', 'Jukumu lako haliruhusu hili.'], {
    permission: right.key,
  });
}

/** Whether a cashier comes in through Accounting alone, which opens no more to them than sales and customers. */
export function isCashierOf(context: Caller, modules: ModuleRule): boolean {
  if (modules === 'any-member' || !isCashierInBooks(context.member)) return false;
  return !holdsModule(
    context,
    modules.filter((key) => key !== 'accounting'),
  );
}

function refuseByRole(): never {
  refuse(403, 'permission_denied', ['Your role does not allow this.', 'Jukumu lako haliruhusu hili.']);
}

export function requireAccess(context: Caller, rule: AccessRule): void {
  const { modules = [], admin, permission, admits, closedToCashiers } = rule;
  requireModule(context, modules);
  if (closedToCashiers && isCashierOf(context, modules)) refuseByRole();
  if (admin) requireAdmin(context.member);
  if (permission) requirePermission(context, permission);
  if (admits && !admits(context)) refuseByRole();
}
