import { holdsStock, isServiceItem } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity, type StockBalance } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';

/** An item with its stock in the branches in view. Cost and value are in the item's currency. */
export interface StockItem extends Item {
  _qtyOnHand: number;
  _avgCost: number;
  _invValue: number;
  /** Shillings for one unit of its currency, as the books carry its stock. */
  _bookRate: number | undefined;
  _belowReorder: boolean;
  /** The locations that are at or below the reorder level. */
  _lowRows: StockBalance[];
  /** Lower case, made once so that typing in a large catalogue stays quick. */
  _searchText: string;
}

export interface Catalog {
  all: StockItem[];
  /** Goods and services. */
  products: StockItem[];
  /** Goods alone. */
  stocked: StockItem[];
  packages: StockItem[];
  balances: StockBalance[];
}

/** A branch may hold an item in several shops, so its rows are summed and their costs averaged. */
export function sumBalances(rows: readonly StockBalance[]) {
  const quantity = roundQuantity(sumBy(rows, (row) => row.quantityOnHand));
  const value = sumBy(rows, (row) => row.inventoryValue);
  const lastKnownCost = rows.find((row) => row.averageUnitCost > 0)?.averageUnitCost ?? 0;
  // Of one place alone.
  const lastCountId = rows.length === 1 ? rows[0]?.lastCountId : undefined;
  return { quantity, value, cost: quantity > 0 ? value / quantity : lastKnownCost, lastCountId };
}

/** None where a server doesn't tell it. */
function bookRateOf(rows: readonly StockBalance[]): number | undefined {
  const bookValue = sumBy(rows, (row) => row.inventoryValue * (row.exchangeRate ?? NaN));
  return bookValue / sumBy(rows, (row) => row.inventoryValue) || rows[0]?.exchangeRate;
}

function withStock(item: Item, rows: StockBalance[] = []): StockItem {
  const { quantity, cost, value } = sumBalances(rows);
  const lowRows = rows.filter((row) => row.isBelowReorderLevel);
  return {
    ...item,
    quantityOnHand: quantity,
    _qtyOnHand: quantity,
    _avgCost: cost,
    _invValue: value,
    _bookRate: bookRateOf(rows),
    _belowReorder: lowRows.length > 0,
    _lowRows: lowRows,
    _searchText: [item.name, item.sku, item.barcode, item.description, item.category].join(' ').toLowerCase(),
  };
}

export function mergeCatalog(items: readonly Item[], balances: StockBalance[]): Catalog {
  const rowsByItem = Map.groupBy(balances, (row) => row.itemId);
  const all = items.map((item) => withStock(item, rowsByItem.get(item.itemId)));
  return {
    all,
    products: all.filter((item) => item.itemType !== 'package'),
    stocked: all.filter(holdsStock),
    packages: all.filter((item) => item.itemType === 'package'),
    balances,
  };
}

/** What one unit costs the business: as carried, else the cost price. */
export function unitCost(item: StockItem): number {
  return item._avgCost || item.standardCost || 0;
}

export function needsReorder(item: StockItem): boolean {
  return item._belowReorder || (item.reorderLevel > 0 && item._qtyOnHand <= item.reorderLevel);
}

export type StockStatus = 'Service' | 'Out of Stock' | 'Low Stock' | 'In Stock';

export function stockStatus(item: StockItem): StockStatus {
  if (isServiceItem(item)) return 'Service';
  if (item._qtyOnHand <= 0) return 'Out of Stock';
  return needsReorder(item) ? 'Low Stock' : 'In Stock';
}

/** The item's name, with its code in brackets. */
export function itemLabel({ name, sku }: Item): string {
  return sku ? `${name} (${sku})` : name;
}
