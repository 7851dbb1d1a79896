import { activeLocations } from '#contract/company/location.ts';
import type { MemberScope } from '#contract/team/team-member.ts';
import { branches, warehouses } from '#server/platform/company/locations.ts';
import { members } from '#server/platform/company/members.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';

type Level = 'accessAllBranches' | 'accessAllWarehouses';

/** A new location is for nobody yet. One that opens again keeps those whom `keepStaffOfAll` has noted. */
type Opening = 'new' | 'again';

/** A second location must not open itself to staff whom nobody has assigned to it. */
function pinStaff(context: TenantContext, level: Level, scope: MemberScope, opening: Opening): void {
  for (const member of members.list(context)) {
    const isAssigned = opening === 'again' ? member[level] !== undefined : member[level] === false;
    if (!isAdmin(member) && !isAssigned) members.update(context, member.userId, { ...scope, [level]: false });
  }
}

/** Call it before a branch opens. */
export function keepStaffInBranch(context: TenantContext, opening: Opening): void {
  const [only, another] = activeLocations(branches.list(context));
  if (!only || another) return;
  pinStaff(context, 'accessAllBranches', { branchIds: [only.branchId], primaryBranchId: only.branchId }, opening);
}

/** Call it before a shop opens. */
export function keepStaffInShop(context: TenantContext, opening: Opening): void {
  const [only, another] = activeLocations(warehouses.list(context));
  if (!only || another) return;
  const scope = { warehouseIds: [only.warehouseId], primaryWarehouseId: only.warehouseId };
  pinStaff(context, 'accessAllWarehouses', scope, opening);
}

/** Call it before a location closes: it tells those who may use them all from those who come while it is closed. */
export function keepStaffOfAll(context: TenantContext, level: Level): void {
  for (const member of members.list(context)) {
    if (!isAdmin(member) && member[level] === undefined) members.update(context, member.userId, { [level]: true });
  }
}
