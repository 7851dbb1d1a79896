import type { ModuleKey } from '#contract/company/module-keys.ts';
import { holdsEveryModule, isAdminRole, modulesOfRoles } from '#contract/company/role-modules.ts';
import type { Actor } from './session.ts';

/** Keys that count together: the Tools group, where the server's `ai` is the page `ai_cpa`. */
const TOOLS_GROUP: string[] = ['reporting', 'ai', 'ai_cpa'] satisfies ModuleKey[];

/** They keep the books, though the company's role table does not know them. */
const OTHER_BOOKKEEPERS = ['manager', 'finance_manager', 'cfo'];

const POS_REPORT_ROLES = ['cpa', 'accountant', 'manager'];

type Member = Pick<Actor, 'roles' | 'moduleAccess'> | null;

/** `*` is every module; null means that nothing is known to restrict the member. */
export type AllowedModules = ReadonlySet<string> | '*' | null;

/** Roles and module keys are compared in one form: `HR-Payroll` is `hr_payroll`. */
export function normalKey(key: string): string {
  return key
    .trim()
    .toLowerCase()
    .replaceAll(/[\s-]+/g, '_');
}

export function rolesOf(member: Member): string[] {
  return Array.isArray(member?.roles) ? member.roles.map(normalKey) : [];
}

export function isAdministrator(member: Member): boolean {
  return rolesOf(member).some(isAdminRole);
}

/**
 * A cashier sells and takes payments. The books themselves are open only to one who also has a role that opens them by
 * itself: a role inside another app, as a factory's counter clerk, says nothing about them.
 */
export function isCashierInBooks(member: Pick<Actor, 'roles'> | null): boolean {
  const roles = Array.isArray(member?.roles) ? member.roles.map(normalKey) : [];
  const others = roles.filter((role) => role !== 'cashier');
  if (others.length === roles.length || holdsEveryModule(others)) return false;
  return !modulesOfRoles(others)?.includes('accounting') && !others.some((role) => OTHER_BOOKKEEPERS.includes(role));
}

/** `/pos/` is the owners' reports. Those who sell do so in the separate POS app. */
export function mayReadPosReports(member: Member): boolean {
  return isAdministrator(member) || rolesOf(member).some((role) => POS_REPORT_ROLES.includes(role));
}

export function moduleKeySpellings(raw: string): string[] {
  const key = normalKey(raw);
  if (!key) return [];
  return TOOLS_GROUP.includes(key) ? TOOLS_GROUP : [key];
}

/** The ticks of team settings, where a member has them, replace what the roles would give, even an administrator's. */
export function allowedModules(member: Member): AllowedModules {
  const roles = rolesOf(member);
  if (roles.length === 0) return null;

  const byRole = modulesOfRoles(roles);

  if (Array.isArray(member?.moduleAccess)) {
    const ticked = new Set(member.moduleAccess.flatMap(moduleKeySpellings));
    // The dashboard has no tick of its own, so the roles still decide on it.
    if (!byRole || byRole.includes('dashboard')) ticked.add('dashboard');
    return ticked;
  }
  if (holdsEveryModule(roles)) return '*';
  return byRole ? new Set(byRole) : null;
}

export function allowsModule(allowed: AllowedModules, key: string): boolean {
  return allowed === null || allowed === '*' || allowed.has(key);
}
