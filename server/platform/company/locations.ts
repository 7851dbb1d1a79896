/*
 * Keeps a company's branches and the warehouses inside them, and answers which one to use when
 * nothing more exact is known. `addBranch` writes a branch together with its default shop, which
 * `defaultWarehouse` later finds by its flag.
 */
import type { Branch, Warehouse } from '#contract/company/location.ts';
import type { TenantContext } from '../context.ts';
import { defineCollection, refuseAsMissing, type Stored } from '../store/collection.ts';
import { nextNumber } from '../store/counters.ts';

export const branches = defineCollection<Branch, 'branchId'>({
  name: 'branches',
  module: 'tenant',
  noun: 'branch',
  idField: 'branchId',
});

export const warehouses = defineCollection<Warehouse, 'warehouseId'>({
  name: 'warehouses',
  module: 'tenant',
  noun: 'warehouse',
  idField: 'warehouseId',
  idPrefix: 'wh',
  byBranch: true,
});

type NewBranch = Pick<Branch, 'name'> & Partial<Omit<Branch, 'branchId'>>;

/** A branch always comes with its default shop. */
export function addBranch(context: TenantContext, draft: NewBranch, shopName = `${draft.name} Shop`): Stored<Branch> {
  // The draft comes last and can override both defaults, which is how the head office gets `isHq:
  // true`.
  const branch = branches.insert(context, { isHq: false, status: 'active', ...draft });
  warehouses.insert(context, {
    name: shopName,
    kind: 'shop',
    code: nextNumber(context, 'SHOP-', 2),
    branchId: branch.branchId,
    isDefault: true,
    status: 'active',
  });
  return branch;
}

export function headOffice(context: TenantContext): Stored<Branch> {
  return branches.findBy(context, { isHq: true }) ?? refuseAsMissing('branch');
}

/**
 * Prefers the flagged warehouse, then takes another of the same branch, and refuses when the
 * branch has none. It never reaches into a different branch.
 */
export function defaultWarehouse(context: TenantContext, branchId: string): Stored<Warehouse> {
  return (
    warehouses.findBy(context, { branchId, isDefault: true }) ??
    warehouses.findBy(context, { branchId }) ??
    refuseAsMissing('warehouse')
  );
}
