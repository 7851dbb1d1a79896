import type { Branch, Warehouse } from '#contract/company/location.ts';
import { writeChoice } from '#core/storage/storage.ts';
import { companyCopy, tenantChoice } from '#core/storage/tenant-storage.ts';
import { locationInForce } from './location-scope.ts';
import { ACTIVE_BRANCH_PREFIX, ACTIVE_WAREHOUSE_PREFIX, WAREHOUSES_PREFIX } from './session-keys.ts';
import { actor, tenantId } from './session-store.ts';

/** The lists as last read from the server: enough for a first paint, and for noticing a deleted location. */
export const cachedBranches = companyCopy<Branch[]>('vexla-branches:');
export const cachedWarehouses = companyCopy<Warehouse[]>(WAREHOUSES_PREFIX);

/** A choice is a request to the server, never a grant: it is checked there against the member's scope. */
function locationChoice(prefix: string, knownLocations: () => object[] | null, idFields: string[]) {
  const stored = tenantChoice(prefix);
  const idOf = (location: object) => idFields.map((field) => Reflect.get(location, field)).find(Boolean);

  function get(): string {
    const id = stored.read();
    if (!id || id === 'all') return '';
    const known = knownLocations();
    if (!Array.isArray(known) || known.length === 0 || known.some((location) => idOf(location) === id)) return id;
    writeChoice(prefix + tenantId(), null);
    return '';
  }

  return { get, set: (id: string) => void stored.write(id || 'all') };
}

const branch = locationChoice(ACTIVE_BRANCH_PREFIX, cachedBranches.read, ['branchId', 'branch_id', 'id']);
const warehouse = locationChoice(ACTIVE_WAREHOUSE_PREFIX, cachedWarehouses.read, ['warehouseId', 'warehouse_id', 'id']);

/** The branch chosen by itself, which a chosen shop's branch stands in for. Empty for all branches. */
export const chosenBranchId = branch.get;

function inForce() {
  return locationInForce({
    branchId: chosenBranchId(),
    warehouseId: warehouse.get(),
    shops: cachedWarehouses.read(),
    member: actor.value,
  });
}

/** Empty for all branches. A component that calls it is drawn again after a switch. */
export const getActiveBranchId = (): string => inForce().branchId;

/** Empty leaves the choice to the server, which takes the member's own shop. */
export const getActiveWarehouseId = (): string => inForce().warehouseId;

/** Takes an id or `all`. A chosen shop that lies outside the new branch is let go. */
export function setActiveBranch(id: string): void {
  const shopsBranch = getActiveWarehouseId() && getActiveBranchId();
  branch.set(id);
  if (shopsBranch !== chosenBranchId()) warehouse.set('all');
}

/** Takes an id or `all`, which brings back the branch that was chosen before. */
export function setActiveWarehouse(id: string): void {
  // A new tab begins with both, and another one may have stored a branch that the shop does not lie in.
  branch.set(chosenBranchId());
  warehouse.set(id);
}
