import { inItemUnit } from '#contract/inventory/counted-units.ts';
import { dayOfRecord, type ItemRow, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { type ReceivedRow, receivedRows } from '#contract/manufacturing/trade-lines.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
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

/** In shillings, for one unit of what the recipe makes. */
export function recipeCost(recipe: readonly ItemRow[], costs: UnitCosts): number {
  return sumBy(recipe, ({ name, qty, unit }) => {
    const cost = costs.get(nameKey(name));
    const used = Math.max(qty ?? 0, 0);
    return (inItemUnit(cost?.unit, used, unit) ?? used) * Math.max(cost?.unitCost ?? 0, 0);
  });
}
