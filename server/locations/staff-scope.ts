import type { MemberScope } from '#contract/team/team-member.ts';
import { members } from '#server/platform/company/members.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** A second location must not open itself to staff whom nobody has assigned to it. */
function pinStaff(
  context: TenantContext,
  level: 'accessAllBranches' | 'accessAllWarehouses',
  scope: MemberScope,
): void {
  for (const member of members.list(context)) {
    if (!isAdmin(member) && member[level] !== false)
      members.update(context, member.userId, { ...scope, [level]: false });
  }
}

export function keepStaffInBranch(context: TenantContext, branchId: string): void {
  pinStaff(context, 'accessAllBranches', { branchIds: [branchId], primaryBranchId: branchId });
}

export function keepStaffInShop(context: TenantContext, warehouseId: string): void {
  pinStaff(context, 'accessAllWarehouses', { warehouseIds: [warehouseId], primaryWarehouseId: warehouseId });
}
