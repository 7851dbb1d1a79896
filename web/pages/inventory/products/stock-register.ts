/*
 * Writes the stock register as a CSV file: a heading block with totals, then a table with one row
 * for each item. `COLUMNS` holds both the headers and the functions that fill the cells, and the
 * small helpers above it compose conversion and rounding for the money columns.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { CSV_MEDIA_TYPE, writeCsv, type CsvCell } from '#contract/files/csv.ts';
import { currencyCode, roundMoney } from '#contract/money.ts';
import { saveFile } from '#core/files/save-file.ts';
import { companyName } from '#core/session/session-store.ts';
import { shownPlace } from '../catalog/inventory-data.ts';
import { averageCost, invTzs, stockValue, totalStockValue } from '../catalog/item-money.ts';
import { stockStatus, type StockItem } from '../catalog/stock-item.ts';
import { placeOnPaper } from '../locations/stock-locations.ts';

/**
 * A standard cost of 0 counts as not set and gives way to the average cost.
 */
const costPrice = (item: StockItem) => item.standardCost || item._avgCost;
const rounded = (amountOf: (item: StockItem) => number) => (item: StockItem) => roundMoney(amountOf(item));
/**
 * Converts first and rounds last, so that an amount is rounded only once.
 */
const atTodaysRate = (amountOf: (item: StockItem) => number) => rounded((item) => invTzs(amountOf(item), item));

/**
 * The margin is a share of the price, not of the cost: (1,500 - 1,200) / 1,500 gives 20. Without a
 * positive price and cost the cell is blank, which also avoids dividing by zero.
 */
function marginPercent(item: StockItem): number | '' {
  const [price, cost] = [item.sellingPrice, costPrice(item)];
  return price > 0 && cost > 0 ? Math.round(((price - cost) / price) * 100) : '';
}

/**
 * The order of the keys is the order of the columns in the file.
 */
const COLUMNS: Record<string, (item: StockItem & { warehouseId?: string }) => CsvCell> = {
  'Item ID': (item) => item.itemId,
  Name: (item) => item.name,
  SKU: (item) => item.sku,
  Barcode: (item) => item.barcode,
  Unit: (item) => item.unitOfMeasure,
  Category: (item) => item.category,
  Brand: (item) => item.brand,
  Type: (item) => item.itemType ?? 'product',
  'Qty on Hand': (item) => item._qtyOnHand,
  'Reorder Level': (item) => item.reorderLevel ?? 0,
  Currency: (item) => currencyCode(item.currencyCode),
  'Avg Cost (TZS)': rounded(averageCost),
  'Stock Value (TZS)': rounded(stockValue),
  'Selling Price (TZS)': atTodaysRate((item) => item.sellingPrice),
  'Cost Price (TZS)': atTodaysRate(costPrice),
  'Profit Margin %': marginPercent,
  'Tracking Mode': (item) => item.trackingMode ?? 'stocked',
  Warehouse: (item) => item.warehouseId,
  Status: stockStatus,
  Created: (item) => calendarDay(item.createdAt),
};

/**
 * The total is rounded once over all items, so it can differ slightly from the sum of the rounded
 * rows.
 */
export function exportItemsCSV(items: readonly StockItem[]) {
  const place = placeOnPaper(shownPlace.peek());
  const head = [
    ['INVENTORY STOCK REGISTER'],
    ['Entity', companyName().replaceAll('"', '')],
    ...(place ? [['Location', place]] : []),
    ['Generated', new Date().toISOString()],
    ['Total Items', items.length],
    ['Total Stock Value', roundMoney(totalStockValue(items))],
  ];
  const table = [Object.keys(COLUMNS), ...items.map((item) => Object.values(COLUMNS).map((cell) => cell(item)))];
  const text = `${writeCsv(head, 'quoted')}\n\n${writeCsv(table, 'plain')}`;
  return saveFile(new Blob([text], { type: CSV_MEDIA_TYPE }), `inventory-stock-register-${today()}.csv`);
}
