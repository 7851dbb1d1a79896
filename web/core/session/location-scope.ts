import type { Actor } from '#contract/auth/session.ts';
import { activeLocations, type Branch, type Warehouse } from '#contract/company/location.ts';

type MemberScope = Pick<Actor, 'accessAllBranches' | 'branchIds' | 'accessAllWarehouses' | 'warehouseIds'>;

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
  chosenBranchId: string,
): Warehouse[] {
  const isInBranch = (branchId: string) =>
    chosenBranchId ? branchId === chosenBranchId : !isBranchScoped(member) || member.branchIds?.includes(branchId);
  return activeLocations(all)
    .filter(({ warehouseId }) => member.accessAllWarehouses !== false || member.warehouseIds?.includes(warehouseId))
    .filter(({ branchId }) => !branchId || isInBranch(branchId));
}

interface StoredChoice {
  branchId: string;
  warehouseId: string;
  shops: readonly Warehouse[] | null;
  member: MemberScope | null;
}

/** A shop counts only while it is offered, and then its branch is the active one. */
export function locationInForce({ branchId, warehouseId, shops, member }: StoredChoice) {
  const offered = warehouseId ? reachableWarehouses(shops ?? [], member ?? {}, branchId) : [];
  const shop = offered.find((place) => place.warehouseId === warehouseId);
  return { branchId: shop?.branchId || branchId, warehouseId: shop?.warehouseId ?? '' };
}
