import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { getActiveBranchId, getActiveWarehouseId } from '#core/session/active-location.ts';
import { branches, warehouses } from '#core/session/locations.ts';
import { actor } from '#core/session/session-store.ts';
import { listStockLocations, preferredLocation, type StockLocation } from './location-rules.ts';

/** The shops and warehouses that the member may stock. */
export const stockLocations = createResource(async () => {
  const [branchList, warehouseList] = await Promise.all([branches.load(), warehouses.load()]);
  if (!branchList.ok) return branchList;
  return mapResult(warehouseList, (places) => listStockLocations(branchList.data, places, actor.peek() ?? {}));
});

/** The shop chosen at the top of the screen, else the member's own. */
export function startingLocation(list: readonly StockLocation[]): StockLocation | undefined {
  const chosen = list.find(({ id }) => id === getActiveWarehouseId());
  return chosen ?? preferredLocation(list, actor.peek() ?? {}, getActiveBranchId());
}
