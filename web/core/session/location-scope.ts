import type { Actor } from '#contract/auth/session.ts';
import { activeLocations, type Branch, type Warehouse } from '#contract/company/location.ts';

type MemberScope = Pick<
  Actor,
  'accessAllBranches' | 'branchIds' | 'primaryBranchId' | 'accessAllWarehouses' | 'warehouseIds' | 'primaryWarehouseId'
>;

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

/** Where entries go while no branch is chosen: to the member's own, else to the head office. */
export function homeBranch(branches: readonly Branch[], member: MemberScope): Branch | undefined {
  const own = ownBranches(branches, member);
  return (
    own.find(({ branchId }) => branchId === member.primaryBranchId) ??
    own.find(({ branchId, isHq }) => (isBranchScoped(member) ? branchId === member.branchIds?.[0] : isHq))
  );
}

/** Likewise within a branch, while no shop is chosen. */
export function homeShop(shops: readonly Warehouse[], branchId: string, member: MemberScope): Warehouse | undefined {
  const inBranch = shops.filter((shop) => shop.branchId === branchId);
  return (
    inBranch.find(({ warehouseId }) => warehouseId === member.primaryWarehouseId) ??
    inBranch.find(({ isDefault }) => isDefault) ??
    inBranch[0]
  );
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
