import { computed } from '@preact/signals';
import {
  cachedBranches,
  cachedWarehouses,
  chosenBranchId,
  getActiveBranchId,
  getActiveWarehouseId,
  setActiveBranch,
  setActiveWarehouse,
} from '#core/session/active-location.ts';
import { reachableWarehouses } from '#core/session/location-scope.ts';
import { branches, warehouses } from '#core/session/locations.ts';
import { actor } from '#core/session/session-store.ts';
import { currentPage } from '../current-page.ts';
import type { ScopeChange } from '../page-declaration.ts';

// The switchers paint from the cached lists, which every read of the lists renews.
export const knownBranches = computed(() => cachedBranches.read() ?? []);

export const offeredWarehouses = computed(() =>
  reachableWarehouses(cachedWarehouses.read() ?? [], actor.value ?? {}, chosenBranchId()),
);

/** The shop whose figures the page shows. Any read of the lists may let the chosen one go, also before the top bar asks. */
let shownShop = getActiveWarehouseId();

function announce(event: string, detail: ScopeChange): void {
  shownShop = getActiveWarehouseId();
  dispatchEvent(new CustomEvent(event, { detail }));
  dispatchEvent(new CustomEvent('vexla:data-changed', { detail }));
  const { reloadData = () => location.reload() } = currentPage.peek();
  try {
    reloadData(detail);
  } catch {
    location.reload();
  }
}

/** Takes a branch id or `all`. */
export function applyBranchChange(value: string): void {
  setActiveBranch(value);
  announce('vexla:branch-changed', { branchId: getActiveBranchId() });
}

export function applyWarehouseChange(value: string): void {
  setActiveWarehouse(value);
  announce('vexla:warehouse-changed', { warehouseId: getActiveWarehouseId() });
}

/** A chosen place that the server's lists no longer hold gives way to all of them. A failed read changes nothing. */
export async function refreshLocations(): Promise<void> {
  const chosen = getActiveBranchId();
  const [list] = await Promise.all([branches.load(), warehouses.load()]);
  const isGone = list.ok && list.data.length > 0 && list.data.every((branch) => branch.branchId !== chosen);
  if (chosen && isGone) applyBranchChange('all');
  else if (shownShop !== getActiveWarehouseId()) applyWarehouseChange(getActiveWarehouseId() || 'all');
}
