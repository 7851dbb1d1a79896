import type { Warehouse } from '#contract/company/location.ts';
import { mayUseWarehouse } from '#server/platform/company/branch-scope.ts';
import { branches, headOffice, warehouses } from '#server/platform/company/locations.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { Place } from './stock-records.ts';

/** With a member, stock moves only within their scope. */
export type StockContext = TenantContext & Partial<Pick<MemberContext, 'member' | 'activeWarehouseId'>>;

export interface PlaceRequest {
  branchId?: string | undefined;
  warehouseId?: string | undefined;
}

export function isOpenPlace({ member }: StockContext, place: Place): boolean {
  return !member || mayUseWarehouse(member, place);
}

/** The shop chosen at the top of the screen, where it lies in this branch. */
export function chosenShopIn(context: StockContext, branchId: string): Warehouse | undefined {
  const shop = warehouses.find(context, context.activeWarehouseId);
  return shop?.branchId === branchId ? shop : undefined;
}

/**
 * The named place, else the chosen shop: what it lacks is not taken from another. Without either, those of the branch:
 * the member's own first, then the default one.
 */
export function placesFor(context: StockContext, request: PlaceRequest): [Place, ...Place[]] {
  const named = request.warehouseId ? warehouses.get(context, request.warehouseId) : undefined;
  if (named && request.branchId && named.branchId !== request.branchId) {
    refuse(400, 'warehouse_branch_mismatch', ['The location is in another branch.', 'Eneo hilo liko tawi jingine.']);
  }
  const wanted = named?.branchId || request.branchId || context.homeBranchId;
  const { branchId } = wanted ? branches.get(context, wanted) : headOffice(context);
  const ownId = context.member?.primaryWarehouseId;
  const only = named ?? chosenShopIn(context, branchId);
  const rank = (place: { warehouseId: string; isDefault: boolean }) =>
    Number(place.warehouseId === ownId) * 2 + Number(place.isDefault);

  const [first, ...rest] = (only ? [only] : warehouses.list(context, { branchId }))
    .filter((place) => isOpenPlace(context, place))
    .toSorted((one, other) => rank(other) - rank(one))
    .map(({ warehouseId }) => ({ branchId, warehouseId }));
  if (!first)
    refuse(403, 'location_forbidden', ['You do not have access to this location.', 'Huna ruhusa ya eneo hili.']);
  return [first, ...rest];
}
