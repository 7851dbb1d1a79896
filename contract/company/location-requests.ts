import type { ListedOrBare, OfTenant } from '../requests.ts';
import type { DeletePreview, LocationKind, TrashEntry } from './location-trash.ts';
import type { Branch, Warehouse } from './location.ts';

interface BranchFields {
  name: string;
  location: string;
  managerEmail: string;
}

type WarehouseFields = Pick<Warehouse, 'name' | 'kind'> & { code?: string; branchId?: string | undefined };

/** Older records name some fields otherwise. */
export type ListedBranch = Omit<Branch, 'branchId' | 'name'> &
  Partial<Record<'branchId' | 'branch_id' | 'id' | 'name' | 'displayName' | 'branchName', string>>;
export type ListedWarehouse = Omit<Warehouse, 'warehouseId' | 'name'> &
  Partial<Record<'warehouseId' | 'warehouse_id' | 'id' | 'name', string>>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /tenants/branches': { query: OfTenant; reply: ListedOrBare<'branches', ListedBranch> };
    'POST /tenants/branches': { query: OfTenant; body: BranchFields };
    /**
     * Production: a branch that opens again beside a single open one, also by its restoring from the Trash, stays closed
     * to staff who were hired meanwhile. So does a shop.
     */
    'PUT /tenants/branches/:branchId': { query: OfTenant; body: BranchFields | Pick<Branch, 'status'> };

    'GET /tenants/warehouses': { query: OfTenant; reply: ListedOrBare<'warehouses', ListedWarehouse> };
    'POST /tenants/warehouses': {
      query: OfTenant;
      body: WarehouseFields;
      reply: { warehouse: Warehouse };
      own: true;
    };
    'PUT /tenants/warehouses/:warehouseId': {
      query: OfTenant;
      body: Partial<WarehouseFields> | { isDefault: true } | Pick<Warehouse, 'status'>;
    };

    'GET /tenants/branches/delete-preview': {
      query: OfTenant & { kind: LocationKind; id: string };
      reply: DeletePreview;
    };
    'GET /tenants/branches/trash': { query: OfTenant; reply: { entries: TrashEntry[] } };
    'POST /tenants/branches/trash': {
      query: OfTenant;
      body: { kind: LocationKind; locationId: string; destinationWarehouseId: string; destinationBranchId?: string };
      reply: { entry: Pick<TrashEntry, 'destinationBranchName' | 'destinationWarehouseName'> };
    };
    /** Production: what was posted since for a record that goes back, such as a payment of its invoice, goes back with it. */
    'POST /tenants/branches/trash/:trashId/restore': {
      query: OfTenant;
      body: {};
      reply: { name?: string; dataReturns?: boolean };
    };
  }
}
