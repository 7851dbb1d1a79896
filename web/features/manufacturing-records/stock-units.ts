import { inItemUnit } from '#contract/inventory/counted-units.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';

export type CountedItem = Pick<Item, 'name' | 'unitOfMeasure'> & { itemType?: string };

/** What a record says of its goods. */
interface Counted {
  name: string;
  qty: number | null;
  unit: string;
}

const goodsCalled = (items: readonly CountedItem[], name: string) =>
  items.find((item) => isSameName(item.name, name) && holdsStock(item));

/** The stock moves in the unit of the item: 500 g of what is kept in kg are 0.5 kg. */
export function inStockUnit<Row extends Counted>(row: Row, items: readonly CountedItem[]): Row {
  const { unitOfMeasure } = goodsCalled(items, row.name) ?? {};
  const counted = inItemUnit(unitOfMeasure, row.qty ?? 0, row.unit);
  if (!unitOfMeasure || !row.qty || !row.unit || counted === undefined || counted === row.qty) return row;
  return { ...row, qty: roundQuantity(counted), unit: unitOfMeasure };
}

/** Why a row cannot move the stock: nobody but the member knows how many kg are in a sack. */
export function unitProblem(rows: readonly Omit<Counted, 'qty'>[], items: readonly CountedItem[]): string | undefined {
  for (const { name, unit } of rows) {
    const item = goodsCalled(items, name);
    if (!item || inItemUnit(item.unitOfMeasure, 1, unit) !== undefined) continue;
    return lang(
      `The stock of ${item.name} is counted in ${item.unitOfMeasure}. Enter the quantity in ${item.unitOfMeasure}.`,
      `Stoki ya ${item.name} huhesabiwa kwa ${item.unitOfMeasure}. Weka kiasi kwa ${item.unitOfMeasure}.`,
    );
  }
  return undefined;
}
