import { activeLocations, type Warehouse } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { getActiveWarehouseId } from '#core/session/active-location.ts';
import { warehouses } from '#core/session/locations.ts';
import { actor } from '#core/session/session-store.ts';
import { writerBranch } from './order-requests.ts';

/** The shops and warehouses that the member may order to. With fewer than two there is nothing to choose. */
export function destinations(): Warehouse[] {
  const { accessAllWarehouses, warehouseIds } = actor.value ?? {};
  const open = activeLocations(warehouses.data ?? []).filter(
    ({ warehouseId }) => accessAllWarehouses !== false || warehouseIds?.includes(warehouseId),
  );
  return open.length < 2 ? [] : open;
}

/** The chosen place, else the shop chosen at the top of the screen, else the member's own, else the default one of the order's branch. Empty when none is offered. */
export function destinationOf(chosenId: string, branchId = writerBranch()): string {
  const offered = destinations();
  const preferred =
    offered.find((place) => place.warehouseId === getActiveWarehouseId() && place.branchId === branchId) ??
    offered.find(({ warehouseId }) => warehouseId === actor.value?.primaryWarehouseId) ??
    offered.find((place) => place.isDefault && place.branchId === branchId) ??
    offered[0];
  return chosenId || (preferred?.warehouseId ?? '');
}

export function destinationOption({ warehouseId, name, kind }: Warehouse) {
  const suffix = kind === 'warehouse' ? lang(' (Warehouse)', ' (Ghala)') : lang(' (Shop)', ' (Duka)');
  return { value: warehouseId, label: (name || warehouseId) + suffix };
}
