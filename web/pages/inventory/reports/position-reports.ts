/*
 * Builds the reports on stock as it stands now: status, capital tied up and what to reorder. They
 * work from the items alone, whose quantities are already those of the place shown, and give their
 * money totals in shillings. The figures and headers used more than once come from small helpers,
 * two of which the ledger reports share.
 */
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { moneyCell, type Report, type ReportKpi } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';
import { shownPlace } from '../catalog/inventory-data.ts';
import { averageCost, invTzs, stockValue, totalStockValue } from '../catalog/item-money.ts';
import { statusLook } from '../catalog/status-look.ts';
import { needsReorder, stockStatus, unitCost, type StockItem } from '../catalog/stock-item.ts';
import { locationName, placeOnPaper } from '../locations/stock-locations.ts';

export const productHeader = () => WORDS.product();
/**
 * A function rather than a constant, like the other headers, so that the wording is chosen when a
 * report is built.
 */
export const costHeader = () => lang('Avg unit cost', 'Gharama ya wastani');

const quantityHeaders = () => [lang('Qty on hand', 'Idadi iliyopo'), lang('Reorder level', 'Kiwango cha kuagiza')];

/**
 * Keyed by name so that a report can pick the figures and their order. Each item has a single
 * stock status, so it counts as low or as out, never as both. A count of 0 has no tone.
 */
export function positionKpis(items: readonly StockItem[]): Record<'count' | 'value' | 'low' | 'out', ReportKpi> {
  const statuses = items.map(stockStatus);
  const low = statuses.filter((status) => status === 'Low Stock').length;
  const out = statuses.filter((status) => status === 'Out of Stock').length;
  return {
    count: { label: lang('SKUs', 'Bidhaa'), value: items.length },
    value: { label: lang('Stock value', 'Thamani ya stoki'), value: moneyCell(totalStockValue(items)) },
    low: { label: lang('Low stock', 'Zilizopungua'), value: low, tone: low > 0 ? 'warning' : undefined },
    out: { label: lang('Out of stock', 'Zilizoisha'), value: out, tone: out > 0 ? 'danger' : undefined },
  };
}

/**
 * Only a low item names its places: low rows in two locations read as the label, then "at", then
 * both names with a comma between. Without low rows the label stands alone.
 */
function statusCell(item: StockItem) {
  const status = stockStatus(item);
  const { label, tone } = statusLook(status);
  const places = status === 'Low Stock' ? item._lowRows.map(locationName).join(', ') : '';
  return { tone, text: places ? `${label} ${lang('at', 'katika')} ${places}` : label };
}

export function stockStatusReport(items: readonly StockItem[]): Report {
  const { count, low, out, value } = positionKpis(items);
  return {
    kpis: [count, low, out, value],
    headers: [productHeader(), WORDS.category(), ...quantityHeaders(), WORDS.status(), lang('Value', 'Thamani')],
    rows: items.map((item) => [
      item.name || '—',
      item.category || '—',
      item._qtyOnHand,
      item.reorderLevel ?? 0,
      statusCell(item),
      moneyCell(stockValue(item)),
    ]),
  };
}

/**
 * The value is worked out once for each item, before sorting, and then serves for the order, the
 * cell and the percentage. The largest comes first; an item worth 250,000 out of 1,000,000 holds
 * 25% of the capital.
 */
export function stockCapitalReport(items: readonly StockItem[]): Report {
  const total = totalStockValue(items);
  return {
    kpis: [
      { label: lang('Total stock capital', 'Jumla ya mtaji wa stoki'), value: moneyCell(total) },
      { label: lang('Products', 'Bidhaa'), value: items.length },
    ],
    headers: [
      productHeader(),
      lang('Qty', 'Idadi'),
      costHeader(),
      lang('Value', 'Thamani'),
      lang('% of capital', '% ya mtaji'),
    ],
    rows: items
      .map((item) => ({ item, value: stockValue(item) }))
      .toSorted((first, second) => second.value - first.value)
      .map(({ item, value }) => [
        item.name,
        item._qtyOnHand,
        moneyCell(averageCost(item)),
        moneyCell(value),
        `${formatNumber(percentOf(value, total), 1)}%`,
      ]),
  };
}

/** One row for each low location; an item that is low only as a whole has one row for all that is shown. */
function shortfallsOf(item: StockItem) {
  // A location without a reorder level of its own takes the item's.
  const places = item._lowRows.map((row) => ({
    place: locationName(row),
    held: row.quantityOnHand,
    level: row.reorderLevel ?? item.reorderLevel,
  }));
  const place = placeOnPaper(shownPlace.peek()) || lang('All locations', 'Maeneo yote');
  const whole = { place, held: item._qtyOnHand, level: item.reorderLevel };
  return (places.length > 0 ? places : [whole]).map((row) => {
    // With a level of 20 and 12.5 held, the shortfall is 7.5; a place that holds more than its
    // level needs 0, not a negative amount.
    const shortfall = Math.max(roundQuantity(row.level - row.held), 0);
    // The unit cost is in the item's currency, so the product is converted to shillings before
    // rows of different items are added up.
    return { ...row, name: item.name, shortfall, cost: invTzs(shortfall * unitCost(item), item) };
  });
}

/**
 * The first figure counts products, not rows: an item that is low in two locations is 1 product
 * with 2 rows, and both rows add to the restock cost.
 */
export function reorderReport(items: readonly StockItem[]): Report {
  const due = items.filter(needsReorder);
  const rows = due.flatMap(shortfallsOf);
  const restockCost = lang('Est. restock cost', 'Makadirio ya kujaza');
  return {
    kpis: [
      {
        label: lang('Products to reorder', 'Bidhaa za kuagiza'),
        value: due.length,
        tone: due.length > 0 ? 'warning' : undefined,
      },
      { label: restockCost, value: moneyCell(sumBy(rows, (row) => row.cost)) },
    ],
    headers: [
      productHeader(),
      lang('Location', 'Eneo'),
      ...quantityHeaders(),
      lang('Shortfall', 'Upungufu'),
      restockCost,
    ],
    rows: rows.map((row) => [row.name, row.place, row.held, row.level, row.shortfall, moneyCell(row.cost)]),
  };
}
