import * as v from 'valibot';
import { normalKey } from '#contract/auth/role-access.ts';
import { inBoth } from '#contract/both-languages.ts';
import type { Member } from '#contract/company/member.ts';
import { isAdminRole } from '#contract/company/role-modules.ts';
import { shortText } from '#contract/field-shapes.ts';
import { adminFloor } from '#contract/team/admin-floor.ts';
import { expandBundledModules } from '#contract/team/module-bundles.ts';
import type { MemberAccess, MemberScope, TeamMember } from '#contract/team/team-member.ts';
import { loginEmails } from '#server/auth/memberships.ts';
import { accountEmail } from '#server/auth/registration-routes.ts';
import { branches, warehouses } from '#server/platform/company/locations.ts';
import { members } from '#server/platform/company/members.ts';
import { ownerOf } from '#server/platform/company/owner.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';

const key = v.pipe(shortText, v.transform(normalKey));
const flag = v.optional(v.boolean());

export const fullName = v.pipe(shortText, v.nonEmpty(inBoth(['Full name is required.', 'Jina kamili linahitajika.'])));

export const accessEntries = {
  phone: v.optional(shortText),
  role: v.optional(v.pipe(key, v.nonEmpty())),
  manufacturingRoles: v.optional(v.array(key)),
  moduleAccess: v.optional(v.array(key)),
  primaryModule: v.optional(key),
  accessAllBranches: flag,
  branchIds: v.optional(v.array(shortText)),
  primaryBranchId: v.optional(shortText),
  accessAllWarehouses: flag,
  warehouseIds: v.optional(v.array(shortText)),
  primaryWarehouseId: v.optional(shortText),
  posMayDiscount: flag,
  posRequiresApproval: flag,
};

export const newcomer = v.object({ ...accessEntries, fullName, email: accountEmail });
export type Newcomer = v.InferOutput<typeof newcomer>;

export const asTeamMember = (member: Member): TeamMember => ({ ...member, role: member.roles[0] ?? '' });

const ALL_BRANCHES = { accessAllBranches: true, branchIds: [], primaryBranchId: undefined };
const ALL_WAREHOUSES = { accessAllWarehouses: true, warehouseIds: [], primaryWarehouseId: undefined };

function chosenLocations(ids: string[] = [], primaryId = '') {
  if (ids.length === 0)
    refuse(400, 'empty_scope', ['Choose at least one location, or all of them.', 'Chagua angalau eneo moja, au yote.']);
  return { ids: [...new Set(ids)], primaryId: ids.includes(primaryId) ? primaryId : ids[0] };
}

/** A branch that comes alone narrows nothing: a newcomer starts there. */
function branchScope(context: TenantContext, scope: MemberScope, isNew: boolean): MemberScope {
  if (scope.accessAllBranches === undefined) {
    return isNew && scope.primaryBranchId
      ? { primaryBranchId: branches.get(context, scope.primaryBranchId).branchId }
      : {};
  }
  if (scope.accessAllBranches) return ALL_BRANCHES;
  const { ids, primaryId } = chosenLocations(scope.branchIds, scope.primaryBranchId);
  for (const id of ids) branches.get(context, id);
  return { accessAllBranches: false, branchIds: ids, primaryBranchId: primaryId };
}

function warehouseScope(context: TenantContext, scope: MemberScope): MemberScope {
  if (scope.accessAllWarehouses === undefined) return {};
  if (scope.accessAllWarehouses) return ALL_WAREHOUSES;
  const { ids, primaryId } = chosenLocations(scope.warehouseIds, scope.primaryWarehouseId);
  for (const id of ids) warehouses.get(context, id);
  return { accessAllWarehouses: false, warehouseIds: ids, primaryWarehouseId: primaryId };
}

function rolesAfter({ role, manufacturingRoles }: MemberAccess, held: string[] = []): string[] {
  const [primary = 'cashier', ...specialties] = held;
  // Only the primary role makes an administrator, so that changing it always takes the rights away.
  const others = (manufacturingRoles ?? specialties).filter((other) => other && !isAdminRole(other));
  return [...new Set([role ?? primary, ...others])];
}

/** The fields to store for a requested change. An administrator gets every app, branch and shop. */
export function grantedAccess(context: TenantContext, request: MemberAccess, member?: Member) {
  const roles = rolesAfter(request, member?.roles);
  const primaryModule = (request.primaryModule ?? member?.primaryModule) || undefined;
  if (roles.some(isAdminRole)) {
    const atTheTill = { posMayDiscount: true, posRequiresApproval: false };
    return { roles, primaryModule, moduleAccess: undefined, ...ALL_BRANCHES, ...ALL_WAREHOUSES, ...atTheTill };
  }

  const moduleAccess = request.moduleAccess
    ? expandBundledModules(request.moduleAccess).filter((module) => module !== 'dashboard')
    : member?.moduleAccess;
  return {
    roles,
    moduleAccess,
    primaryModule: !moduleAccess || moduleAccess.includes(primaryModule ?? '') ? primaryModule : undefined,
    ...branchScope(context, request, !member),
    ...warehouseScope(context, request),
    posMayDiscount: request.posMayDiscount ?? member?.posMayDiscount,
    posRequiresApproval: request.posRequiresApproval ?? member?.posRequiresApproval,
  };
}

/** Before an administrator is removed, or gets a role that makes them none. */
export function requireAnotherAdministrator(context: TenantContext, member: Member): void {
  if (adminFloor(members.list(context), member)) {
    refuse(409, 'last_administrator', [
      `${member.fullName} is the only administrator with full access.`,
      `${member.fullName} ndiye msimamizi pekee mwenye ruhusa zote.`,
    ]);
  }
  // Else the first administrator who is left would count as the owner.
  if (ownerOf(context)?.userId === member.userId) {
    refuse(409, 'owner_must_hand_over', [
      `${member.fullName} owns the company, and must hand it over first: Settings → Danger Zone.`,
      `${member.fullName} ndiye mmiliki wa kampuni, na lazima aikabidhi kwanza: Mipangilio → Eneo la Hatari.`,
    ]);
  }
}

export function requireUnusedEmail(context: TenantContext, email: string): void {
  if (members.findBy(context, { email }) ?? loginEmails.findBy(context, { email })) {
    refuse(409, 'email_already_registered', [
      'Someone in this company already signs in with this email.',
      'Mtu mwingine kwenye kampuni hii tayari anaingia kwa barua pepe hii.',
    ]);
  }
}
