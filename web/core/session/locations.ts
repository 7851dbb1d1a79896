import type { Branch, Warehouse } from '#contract/company/location.ts';
import { mapResult } from '#core/request.ts';
import { createResource, type Resource } from '#core/resource.ts';
import type { TenantValue } from '#core/tenant-storage.ts';
import { rowsOf } from '../list-reply.ts';
import { cachedBranches, cachedWarehouses } from './active-location.ts';
import { tenantApi } from './tenant-api.ts';

function locationList<Location>(name: 'branches' | 'warehouses', cache: TenantValue<Location[]>): Resource<Location[]> {
  return createResource(async () => {
    const reply = await tenantApi.get<Location[] | Record<string, Location[]>>(`/tenants/${name}`);
    const result = mapResult(reply, (data) => rowsOf(data, name));
    if (result.ok) cache.write(result.data);
    return result;
  });
}

/** Every branch of the company, inactive ones included. Each read also renews the cached list. */
export const branches = locationList<Branch>('branches', cachedBranches);

/** Every shop and warehouse of the company, inactive ones included. */
export const warehouses = locationList<Warehouse>('warehouses', cachedWarehouses);
