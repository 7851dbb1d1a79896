/**
 * Describes a company's branches and the shops or warehouses that point to them by `branchId`, and
 * filters a list of either down to the active ones.
 */
export interface Branch {
  branchId: string;
  name: string;
  location?: string;
  managerEmail?: string;
  managerName?: string;
  isHq: boolean;
  status: 'active' | 'inactive';
}

/** A shop or a warehouse of a branch. */
export interface Warehouse {
  warehouseId: string;
  name: string;
  kind: 'shop' | 'warehouse';
  code: string;
  branchId: string;
  isDefault: boolean;
  status: 'active' | 'inactive';
}

/**
 * A record without a status counts as active, so `[{}, { status: 'inactive' }]` keeps only the
 * first.
 */
export function activeLocations<Location extends { status?: string }>(locations: readonly Location[]): Location[] {
  return locations.filter((location) => (location.status ?? 'active') === 'active');
}
