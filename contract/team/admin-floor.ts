import { isAdminRole } from '#contract/company/role-modules.ts';
import { inOrder } from '#contract/in-order.ts';
import { memberRoles, type TeamMember } from './team-member.ts';

type Colleague = Partial<TeamMember>;

const WILDCARD_ROLES = new Set(['company_admin', 'super_admin', 'owner', 'tenant_admin']);

/** On a wildcard administrator, a list this long is a copy of every app and not a real limit. */
const EVERY_APP_FROM = 8;

const isAdministrator = (member: Colleague) => memberRoles(member).some(isAdminRole);

function hasFullAccess(member: Colleague): boolean {
  const { accessAllBranches, accessAllWarehouses, moduleAccess } = member;
  if (!isAdministrator(member) || accessAllBranches === false || accessAllWarehouses === false) return false;
  if (!Array.isArray(moduleAccess)) return true;
  return moduleAccess.length >= EVERY_APP_FROM && memberRoles(member).some((role) => WILDCARD_ROLES.has(role));
}

/** Why this member must stay an administrator, if they must. The earliest administrator created the company. */
export function adminFloor(members: readonly Colleague[], member: Colleague): 'creator' | 'only' | undefined {
  if (members.some((other) => other.userId !== member.userId && hasFullAccess(other))) return undefined;
  const [creator] = members
    .filter(isAdministrator)
    .toSorted((first, second) => inOrder(first.createdAt, second.createdAt));
  if (creator && creator.userId === member.userId) return 'creator';
  return hasFullAccess(member) ? 'only' : undefined;
}
