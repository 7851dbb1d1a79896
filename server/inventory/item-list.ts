/*
 * Builds what a reader sees of an item: stored fields joined with quantities and costs worked out
 * from the holdings on each read. A list request is searched, sorted and cut to a page first, and
 * stock figures are added to that page alone. A single item goes through the same calculation.
 * Hiding costs is a separate last step: the lists come back with costs in, so a caller has to pass
 * each item through the view for its member, while the CSV leaves out its own cost column.
 */
import { chargedTaxRate } from '#contract/inventory/charged-tax.ts';
import type { Item, PackageComponent } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { BASE_CURRENCY, currencyCode, fromMinorUnits, roundMoney, sumBy } from '#contract/money.ts';
import { holdsWords, searchableText, searchWords } from '#contract/search-text.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { csvResponse } from '#server/platform/http/csv-response.ts';
import type { RequestParts } from '#server/platform/route.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { items } from '#server/stock/items.ts';
import { holdingsInView, roundUnitCost } from '#server/stock/stock-balances.ts';
import { carriedValue, type HoldingRecord } from '#server/stock/stock-records.ts';
import { CATALOG_MODULES, COST_READERS, seesCostsElsewhere } from './inventory-modules.ts';

/**
 * Caps a limit that was asked for. A request without one is not capped.
 */
const PAGE_LIMIT = 200;

/**
 * Prices and names come from the component's item as it stands now. If that item is not found, the
 * component goes back as it was stored.
 */
function describeComponent(context: MemberContext, component: PackageComponent): PackageComponent {
  const item = items.find(context, component.itemId);
  if (!item) return component;
  const { name, sellingPrice, standardCost, currencyCode } = item;
  return {
    ...component,
    itemName: name,
    sellingPrice,
    standardCost,
    currencyCode,
    taxRate: chargedTaxRate(item),
  };
}

function withStock(context: MemberContext, item: Item, held: HoldingRecord[] = []): Item {
  const quantityOnHand = roundQuantity(sumBy(held, ({ quantity }) => quantity));
  // Value is in the item's own currency, while the book value comes from carried minor units.
  // Dividing the two gives the rate: 130,000 booked for goods worth 50 is 2,600. With nothing
  // held, 0 / 0 is NaN, which `||` turns into undefined.
  const value = sumBy(held, ({ quantity, cost }) => quantity * cost);
  const bookValue = fromMinorUnits(sumBy(held, carriedValue));
  // The average is weighted by quantity: 10 at 100 and 30 at 120 are worth 4,600, so 115 each. At
  // zero or below there is nothing to divide by, so the first holding's cost stands in, then the
  // standard cost.
  return {
    ...item,
    quantityOnHand,
    bookRate: currencyCode(item.currencyCode) === BASE_CURRENCY ? undefined : bookValue / value || undefined,
    averageUnitCost: roundUnitCost(quantityOnHand > 0 ? value / quantityOnHand : held[0]?.cost || item.standardCost),
    packageComponents: item.packageComponents?.map((component) => describeComponent(context, component)),
  };
}

const COST_MODULES = [...CATALOG_MODULES, ...COST_READERS].filter((key) => key !== 'manufacturing');

/** Teamwork picks items for its lists, as a gate officer does for a pass, and neither may know what they cost. */
const seesCosts = (context: MemberContext) => holdsModule(context, COST_MODULES) || seesCostsElsewhere(context);

/**
 * Spread last over a row, so these undefined values win. A new cost field stays visible until it
 * is listed here.
 */
const NO_COSTS = {
  standardCost: undefined,
  averageUnitCost: undefined,
  openingRate: undefined,
  unitCost: undefined,
  valueAdjustment: undefined,
  bookValue: undefined,
  inventoryValue: undefined,
  expiredValue: undefined,
};

/** Gives the function that takes the costs from a balance, a movement or an alert, where this member may not see them. */
export function stockViewFor(context: MemberContext): <Row extends object>(row: Row) => Row {
  return seesCosts(context) ? (row) => row : (row) => ({ ...row, ...NO_COSTS });
}

/** Gives the function that takes from an item what this member may not see. */
export function itemViewFor(context: MemberContext): (item: Item) => object {
  if (seesCosts(context)) return (item) => item;
  // Components carry a standard cost of their own from describeComponent, so they are cleared as
  // well.
  return (item) => ({
    ...item,
    ...NO_COSTS,
    packageComponents: item.packageComponents?.map((component) => ({ ...component, ...NO_COSTS })),
  });
}

export function presentItem(context: MemberContext, item: Item): Item {
  return withStock(context, item, holdingsInView(context, undefined, item.itemId));
}

/** Those that hold the text as it was typed, else those that hold each of its words. */
function itemsWith(all: Stored<Item>[], search: string): Stored<Item>[] {
  if (!search.trim()) return all;
  // Texts are prepared once and matched by position, since the search below may run twice over the
  // same items.
  const texts = all.map(({ name, sku, barcode, description }) =>
    searchableText([name, sku, barcode, description].join(' ')),
  );
  const holding = (query: string) => {
    const words = searchWords(query);
    return all.filter((_item, place) => holdsWords(texts[place] ?? '', words));
  };
  const asTyped = holding(`"${search.trim()}"`);
  return asTyped.length > 0 ? asTyped : holding(search);
}

/** By name. Without a `limit` the whole catalogue is one page. */
export function listItems(context: MemberContext & RequestParts): { items: Item[]; total: number } {
  const { search = '', limit, offset, branchId } = context.query;
  // Numbers inside names sort by value, so "Pipe 4" comes before "Pipe 10".
  const { compare } = new Intl.Collator('en', { numeric: true });
  const matches = itemsWith(items.list(context), search).toSorted((first, second) => compare(first.name, second.name));

  const start = Math.max(Number(offset) || 0, 0);
  // An offset of 400 with a limit of 500 gives places 400 to 599. Without a positive limit the end
  // is undefined and the slice runs to the last match.
  const page = matches.slice(start, Number(limit) > 0 ? start + Math.min(Number(limit), PAGE_LIMIT) : undefined);
  // Holdings are read once and grouped, not read for each item. An item without any gets
  // undefined, which withStock takes as an empty list.
  const held = Map.groupBy(holdingsInView(context, branchId), ({ itemId }) => itemId);
  return { items: page.map((item) => withStock(context, item, held.get(item.itemId))), total: matches.length };
}

/** Every match, whatever the `limit`: a file has no next page. */
export function itemsAsCsv(context: MemberContext & RequestParts): Response {
  const { items: all } = listItems({ ...context, query: { ...context.query, limit: undefined } });
  return csvResponse([all], {
    SKU: (item) => item.sku,
    Name: (item) => item.name,
    Category: (item) => item.category,
    Unit: (item) => item.unitOfMeasure,
    'On hand': (item) => item.quantityOnHand,
    Currency: (item) => item.currencyCode,
    ...(seesCosts(context) && {
      'Average cost': (item: (typeof all)[number]) => roundMoney(item.averageUnitCost ?? 0),
    }),
    'Selling price': (item) => item.sellingPrice,
  });
}
