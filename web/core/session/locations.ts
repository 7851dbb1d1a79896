import type { ListedBranch, ListedWarehouse } from '#contract/company/location-requests.ts';
import type { Branch, Warehouse } from '#contract/company/location.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import type { TenantValue } from '#core/storage/tenant-storage.ts';
import { cachedBranches, cachedWarehouses } from './active-location.ts';
import { companyData } from './company-data.ts';

function readBranch({ branchId, branch_id, id, name, displayName, branchName, ...branch }: ListedBranch): Branch {
  const ownId = branchId ?? branch_id ?? id ?? '';
  return { ...branch, branchId: ownId, name: name || displayName || branchName || ownId };
}

function readWarehouse({ warehouseId, warehouse_id, id, name, ...warehouse }: ListedWarehouse): Warehouse {
  const ownId = warehouseId ?? warehouse_id ?? id ?? '';
  return { ...warehouse, warehouseId: ownId, name: name || ownId };
}

function locationList<Location>(read: () => Promise<Result<Location[]>>, cache: TenantValue<Location[]>) {
  return createResource(async () => {
    const result = await read();
    if (result.ok) cache.write(result.data);
    return result;
  });
}

/** Every branch of the company, inactive ones included. Each read also renews the cached list. */
export const branches: Resource<Branch[]> = locationList(
  async () => mapResult(await companyData.rows('GET /tenants/branches', 'branches'), (rows) => rows.map(readBranch)),
  cachedBranches,
);

/** Every shop and warehouse of the company, inactive ones included. */
export const warehouses: Resource<Warehouse[]> = locationList(
  async () =>
    mapResult(await companyData.rows('GET /tenants/warehouses', 'warehouses'), (rows) => rows.map(readWarehouse)),
  cachedWarehouses,
);
