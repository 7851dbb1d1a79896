import { inItemUnit } from '#contract/inventory/counted-units.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { dayOfRecord, type ItemRow, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { type ReceivedRow, receivedRows } from '#contract/manufacturing/trade-lines.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { asCarried, restate } from '../financial-data/restate.ts';
import { currencyOf, restated } from './record-money.ts';

/** One received item. */
export interface MaterialLine extends ReceivedRow {
  key: string;
  action: ManufacturingAction;
  day: string;
  currency: string;
  shillings: number;
}

export interface MaterialCost {
  name: string;
  unit: string;
  totalQty: number;
  totalCost: number;
  unitCost: number;
}

/** By `nameKey`. */
export type UnitCosts = ReadonlyMap<string, MaterialCost>;

export function parseMaterials(receipts: readonly ManufacturingAction[]): MaterialLine[] {
  return receipts.flatMap((action) =>
    receivedRows(action.details).map((row, place) => ({
      ...row,
      key: `${action.actionId}:${place}`,
      action,
      day: dayOfRecord(action),
      currency: currencyOf(action.details),
      shillings: restated(row.cost, action.details),
    })),
  );
}

/** What the member's own branches received, beside their sales and expenses. */
export const ownLines = (materials: readonly MaterialLine[]) => materials.filter(({ action }) => !action.isElsewhere);

/** The average of all that was ever received. A line without a cost lowers it. */
export function unitCostsOf(materials: readonly MaterialLine[]): UnitCosts {
  const costs = new Map<string, MaterialCost>();
  for (const [key, lines] of Map.groupBy(materials, ({ name }) => nameKey(name))) {
    const totalQty = sumBy(lines, ({ qty }) => qty);
    const totalCost = sumBy(lines, ({ shillings }) => shillings);
    const unit = lines.find((line) => line.unit)?.unit ?? '';
    const unitCost = totalQty > 0 ? totalCost / totalQty : 0;
    costs.set(key, { name: lines[0]?.name ?? key, unit, totalQty, totalCost, unitCost });
  }
  return costs;
}

/** What Inventory carries its goods at: the cost of an ingredient that was never received, but made here. */
export function carriedCosts(inventory: readonly Item[]): UnitCosts {
  const held = inventory.filter((item) => holdsStock(item) && item.averageUnitCost);
  return new Map(
    held.map((item) => {
      const { name, unitOfMeasure: unit = '', quantityOnHand: totalQty = 0 } = item;
      const unitCost = restate(asCarried(item), item.averageUnitCost);
      return [nameKey(name), { name, unit, totalQty, totalCost: totalQty * unitCost, unitCost }];
    }),
  );
}

/** Nobody can tell what a spoon of that costs which is bought by the kg. Then it is left out. */
export const isCostKnown = ({ name, unit }: ItemRow, costs: UnitCosts) =>
  inItemUnit(costs.get(nameKey(name))?.unit, 1, unit) !== undefined;

/** In shillings, for one unit of what the recipe makes. */
export function recipeCost(recipe: readonly ItemRow[], costs: UnitCosts): number {
  return sumBy(recipe, ({ name, qty, unit }) => {
    const cost = costs.get(nameKey(name));
    return (inItemUnit(cost?.unit, Math.max(qty ?? 0, 0), unit) ?? 0) * Math.max(cost?.unitCost ?? 0, 0);
  });
}
