import { computed } from '@preact/signals';
import { branches, warehouses } from '#core/session/locations.ts';
import { actor } from '#core/session/session-store.ts';
import { branchOnPaper } from '#features/branch-select.tsx';
import { kindLabel } from '#features/location-kind.ts';
import { defaultIn, type StockLocation } from '#features/stock-locations/location-rules.ts';
import { startingLocation, stockLocations } from '#features/stock-locations/stock-locations.ts';
import type { Option } from '#ui/form/options/options.ts';
import { wholeBranch } from '../catalog/branch-filter.tsx';
import { keepsStockByShop, shownPlace, type StockPlace } from '../catalog/inventory-data.ts';

/** Empty when they cannot be read: the server then takes the member's own location. */
export async function loadStockLocations(): Promise<StockLocation[]> {
  const result = await stockLocations.load();
  return result.ok ? result.data : [];
}

/** Where a count or an adjustment starts: in the place that the page is filtered to, if any. */
export function workingLocation(list: readonly StockLocation[]): StockLocation | undefined {
  const own = startingLocation(list);
  const { branchId } = shownPlace.peek();
  return own?.branchId === branchId ? own : (defaultIn(list, branchId) ?? own);
}

export function locationOptions(list: readonly StockLocation[]): Option[] {
  return list.map(({ id, label, kind }) => ({ value: id, label: `${label} (${kindLabel(kind)})` }));
}

/** The branch in which a count or an adjustment starts. A balance of no branch in particular is that of all together. */
export function workingBranchId(list: readonly StockLocation[]): string {
  const { primaryBranchId, branchId } = actor.peek() ?? {};
  return workingLocation(list)?.branchId || shownPlace.peek().branchId || primaryBranchId || branchId || '';
}

export function branchOptions(list: readonly StockLocation[]): Option[] {
  const ownId = workingBranchId(list);
  const names = new Map(list.map(({ branchId, branchName }) => [branchId, branchName]));
  if (names.size === 0) names.set(ownId, locationName({ branchId: ownId }));
  return [...names].map(([value, name]) => ({ value, label: keepsStockByShop.value ? name : wholeBranch(name) }));
}

/** What can be counted as one: a shop or a warehouse, but a whole branch where the server keeps no stock by shop. */
export function countablePlaces(list: readonly StockLocation[]): Option[] {
  return keepsStockByShop.value && list.length > 0 ? locationOptions(list) : branchOptions(list);
}

/** Which of the countable places a count starts with. */
export function workingPlaceId(list: readonly StockLocation[]): string {
  return (keepsStockByShop.peek() && workingLocation(list)?.id) || workingBranchId(list);
}

export function placeNamed(list: readonly StockLocation[], id: string): StockPlace {
  const location = list.find((place) => place.id === id);
  return location ? { branchId: location.branchId, warehouseId: id } : { branchId: id, warehouseId: '' };
}

const locationNames = computed(
  () =>
    new Map([
      ...(branches.data ?? []).map(({ branchId, name }) => [branchId, name] as const),
      ...(warehouses.data ?? []).map(
        ({ warehouseId, name, kind }) => [warehouseId, `${name} (${kindLabel(kind)})`] as const,
      ),
    ]),
);

const areNamesOnTheirWay = () => [branches, warehouses].some(({ state }) => state.value.status === 'loading');

/** The place whose stock a paper shows. Empty for all of them. */
export const placeOnPaper = (place: StockPlace) =>
  place.warehouseId ? locationName(place) : branchOnPaper(place.branchId);

/** The name of a row's shop or warehouse, else of its branch. */
export function locationName({ warehouseId, branchId }: { warehouseId?: string; branchId?: string }): string {
  const id = warehouseId || branchId || '';
  return locationNames.value.get(id) ?? (id && areNamesOnTheirWay() ? '…' : id);
}
