import { moduleKeySpellings } from '#contract/auth/role-access.ts';
import type { Member } from '#contract/company/member.ts';
import { isAdminRole, modulesOfRoles } from '#contract/company/role-modules.ts';
import { refuse } from '../refuse.ts';

export function isAdmin(member: Member): boolean {
  return member.roles.some(isAdminRole);
}

export function requireAdmin(member: Member): void {
  if (!isAdmin(member)) refuse(403, 'admin_required', 'Only an administrator can do this.');
}

/** Whether the member holds one of the modules; an empty list asks for none. */
export function holdsModule(member: Member, modules: readonly string[]): boolean {
  const held = member.moduleAccess?.flatMap(moduleKeySpellings) ?? modulesOfRoles(member.roles);
  return modules.length === 0 || !held || modules.some((key) => held.includes(key));
}

export function requireModule(member: Member, modules: readonly string[]): void {
  if (!holdsModule(member, modules)) refuse(403, 'module_access_denied', 'You do not have access to this module.');
}
