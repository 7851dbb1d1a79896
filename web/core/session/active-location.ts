import { activeLocations, type Branch, type Warehouse } from '#contract/company/location.ts';
import { writeStored } from '#core/storage/storage.ts';
import { tenantJson, tenantText } from '#core/storage/tenant-storage.ts';
import { ACTIVE_BRANCH_PREFIX } from './session-keys.ts';
import { tenantId } from './session-store.ts';

/** The lists as last read from the server: enough for a first paint, and for noticing a deleted location. */
export const cachedBranches = tenantJson<Branch[]>('vexla-branches:');
export const cachedWarehouses = tenantJson<Warehouse[]>('vexla-warehouses:');

/** A choice is a request to the server, never a grant: it is checked there against the member's scope. */
function locationChoice(prefix: string, knownLocations: () => object[] | null, idFields: string[]) {
  const stored = tenantText(prefix);
  const idOf = (location: object) => idFields.map((field) => Reflect.get(location, field)).find(Boolean);

  function get(): string {
    const id = stored.read();
    if (!id || id === 'all') return '';
    const known = knownLocations();
    if (!Array.isArray(known) || known.length === 0 || known.some((location) => idOf(location) === id)) return id;
    writeStored(prefix + tenantId(), null);
    return '';
  }

  return { get, set: (id: string) => stored.write(id || 'all') };
}

const branch = locationChoice(ACTIVE_BRANCH_PREFIX, cachedBranches.read, ['branchId', 'branch_id', 'id']);
const warehouse = locationChoice('activeWarehouse:', cachedWarehouses.read, ['warehouseId', 'warehouse_id', 'id']);

/** Empty for all branches. A component that calls it is drawn again after a switch. */
export const getActiveBranchId = branch.get;

/** Empty leaves the choice to the server, which takes the member's own shop. */
export const getActiveWarehouseId = warehouse.get;

/** Takes an id or `all`. A chosen shop that lies outside the new branch is let go. */
export function setActiveBranch(id: string): void {
  branch.set(id);
  const branchId = getActiveBranchId();
  const shop = activeLocations(cachedWarehouses.read() ?? []).find((known) => known.warehouseId === warehouse.get());
  if (branchId && shop?.branchId && shop.branchId !== branchId) warehouse.set('all');
}

export function setActiveWarehouse(id: string): void {
  warehouse.set(id);
}
