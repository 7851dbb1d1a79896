import type { Actor } from '#contract/auth/session.ts';
import { activeLocations, type Branch, type Warehouse } from '#contract/company/location.ts';

/** A shop or warehouse that the member may stock. */
export interface StockLocation {
  id: string;
  name: string;
  /** With its branch, so that equal names differ: "Main Shop — Arusha". */
  label: string;
  kind: Warehouse['kind'];
  branchId: string;
  branchName: string;
  branchIsHq: boolean;
  isDefault: boolean;
}

type Scope = Pick<
  Actor,
  'accessAllBranches' | 'branchIds' | 'accessAllWarehouses' | 'warehouseIds' | 'primaryBranchId' | 'primaryWarehouseId'
>;

const rank = (place: Warehouse) => Number(Boolean(place.isDefault)) * 2 + Number(place.kind !== 'warehouse');

/** By branch; within one, the default location first and shops before warehouses. */
export function listStockLocations(branches: Branch[], warehouses: Warehouse[], member: Scope): StockLocation[] {
  const open = activeLocations(warehouses)
    .filter(({ warehouseId }) => member.accessAllWarehouses !== false || member.warehouseIds?.includes(warehouseId))
    .toSorted((first, second) => rank(second) - rank(first));

  return activeLocations(branches)
    .filter(({ branchId }) => member.accessAllBranches !== false || member.branchIds?.includes(branchId))
    .flatMap((branch) =>
      open
        .filter(({ branchId }) => branchId === branch.branchId)
        .map(({ warehouseId, name, kind, branchId, isDefault }) => ({
          id: warehouseId,
          name,
          label: `${name} — ${branch.name}`,
          kind,
          branchId,
          branchName: branch.name,
          branchIsHq: branch.isHq,
          isDefault,
        })),
    );
}

export function defaultIn(
  list: readonly StockLocation[],
  branchId: string | null | undefined,
): StockLocation | undefined {
  const inBranch = list.filter((place) => place.branchId === branchId);
  return inBranch.find((place) => place.isDefault) ?? inBranch[0];
}

/** The member's own shop, else the default of their working branch, else that of the head office. */
export function preferredLocation(
  list: readonly StockLocation[],
  member: Scope,
  activeBranchId: string,
): StockLocation | undefined {
  return (
    list.find(({ id }) => id === member.primaryWarehouseId) ??
    defaultIn(list, activeBranchId || member.primaryBranchId) ??
    list.find((place) => place.branchIsHq && place.isDefault) ??
    list[0]
  );
}

/** Case, spacing and the kind of dash make no difference. */
const locationKey = (text: string) =>
  text
    .toLowerCase()
    .replaceAll(/[\s—–-]+/g, ' ')
    .trim();

/** A label or an id names one place; a bare name may name one in each branch. */
export function locationsNamed(list: readonly StockLocation[], text: string): StockLocation[] {
  const key = locationKey(text);
  return list.filter(({ id, name, label }) => [id, name, label].some((known) => locationKey(known) === key));
}
