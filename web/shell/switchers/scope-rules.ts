/*
 * Works out which branches and shops a member may pick, from the access flags and id lists on the
 * member.
 */
import type { Actor } from '#contract/auth/session.ts';
import { activeLocations, type Branch, type Warehouse } from '#contract/company/location.ts';

type MemberScope = Pick<Actor, 'accessAllBranches' | 'branchIds' | 'accessAllWarehouses' | 'warehouseIds'>;

/**
 * Only an explicit false restricts: a member without the flag, such as {}, has every branch.
 */
export function isBranchScoped(member: MemberScope): boolean {
  return member.accessAllBranches === false;
}

export function ownBranches(branches: readonly Branch[], member: MemberScope): Branch[] {
  return branches.filter(({ branchId }) => !isBranchScoped(member) || member.branchIds?.includes(branchId));
}

/** Branch scope comes first: a member with every shop but one branch is not offered another branch's shops. */
export function reachableWarehouses(
  all: readonly Warehouse[],
  member: MemberScope,
  activeBranchId: string,
): Warehouse[] {
  // An active branch decides alone; the member's own branches count only while none is active.
  const isInBranch = (branchId: string) =>
    activeBranchId ? branchId === activeBranchId : !isBranchScoped(member) || member.branchIds?.includes(branchId);
  // A shop without a branch passes the branch test but must still pass the warehouse one.
  return activeLocations(all)
    .filter(({ warehouseId }) => member.accessAllWarehouses !== false || member.warehouseIds?.includes(warehouseId))
    .filter(({ branchId }) => !branchId || isInBranch(branchId));
}
