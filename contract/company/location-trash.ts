import type { Warehouse } from './location.ts';

/** `warehouse` covers shops too. */
export type LocationKind = 'branch' | 'warehouse';

export interface HeldSummary {
  totalRecords: number;
  stock: { items: number };
}

export interface DeletePreview {
  summary?: HeldSummary;
  destinations: { branchId: string; shops: Pick<Warehouse, 'warehouseId' | 'name' | 'kind' | 'isDefault'>[] }[];
  defaultDestinationWarehouseId?: string | undefined;
}

export interface TrashEntry {
  trashId: string;
  kind: LocationKind;
  name: string;
  shopKind?: Warehouse['kind'] | undefined;
  branchName?: string | undefined;
  deletedAt: string;
  deletedByName?: string;
  destinationBranchName?: string;
  destinationWarehouseName?: string;
  summary?: HeldSummary;
  /** False once the moved stock or postings have been used, so that they can no longer come back. */
  dataReturns?: boolean;
}
