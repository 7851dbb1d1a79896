import { chargedTaxRate, startingTaxIn } from '#contract/inventory/charged-tax.ts';
import { countedIn } from '#contract/inventory/counted-units.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { type Item, newItemInput } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { CATALOGUE_TYPES, detailNumber, type Details, type ItemRow, itemRows } from '#contract/manufacturing/action.ts';
import {
  CATALOGUE_PRICE_KEYS,
  catalogueName,
  soldRow,
  VAT_KEY,
  vatRateIn,
} from '#contract/manufacturing/trade-lines.ts';
import { isSameName } from '#contract/name-key.ts';
import { vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { isForSale } from '#server/inventory/for-sale.ts';
import { createItem } from '#server/inventory/new-items.ts';
import { settleCounts } from '#server/inventory/settle-counts.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { validate } from '#server/platform/validate.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { itemNamed } from '../action-books.ts';
import { actions, liveActions } from '../action-records.ts';
import { type OrderRecord, orders } from './order-records.ts';

const LATE_SALES = 200;

/** As the counter chooses it: the item's own rate, else that of a late sale, else what the company charges. */
function vatIn(context: MemberContext, item: Pick<Item, 'name' | 'taxCode' | 'taxRate'>): number {
  const own = chargedTaxRate(item);
  if (own !== undefined) return own;
  const late = actions.latest(context, LATE_SALES, { actionType: 'sale-record', isVoided: false });
  const sold = late.find(({ details }) => VAT_KEY in details && isSameName(soldRow(details).name, item.name));
  return sold ? vatRateIn(sold.details) : vatRateOf(context);
}

/** What the counter has sold at another rate, such as food without VAT, keeps that. */
function taxOfProduct(context: MemberContext, name: string): Pick<Item, 'taxCode' | 'taxRate'> {
  const usual = startingTaxIn(companyOf(context));
  const taxRate = vatIn(context, { name });
  return usual.taxRate === undefined || usual.taxRate === taxRate ? usual : { taxRate };
}

/** What Inventory holds without a price is sold at the plant's, less its VAT, and follows that until it gets another. */
export function followCataloguePrice(context: MemberContext, details: Details, before: Details = {}): void {
  const item = itemNamed(context, catalogueName(details));
  const [price, earlier] = [details, before].map((listed) => detailNumber(listed, ...CATALOGUE_PRICE_KEYS));
  if (!item || !holdsStock(item) || !price || (item.sellingPrice && !earlier)) return;
  const rate = vatIn(context, item);
  const namesNoTax = !item.taxCode && item.taxRate === undefined;
  // A plant that has got its VRN since then still sells it at the whole price, without a tax.
  const followed = [(earlier ?? 0) / (1 + rate), namesNoTax && earlier];
  if (item.sellingPrice && (price === earlier || !followed.includes(item.sellingPrice))) return;
  const tax = namesNoTax && taxOfProduct(context, item.name);
  items.update(context, item.itemId, { sellingPrice: price / (1 + rate), ...tax });
  if (!isForSale(context, item)) settleCounts(context, item.itemId);
}

/** A product's first batch puts it in Inventory. */
export function productItem(context: MemberContext, { productName: name, unitLabel }: OrderRecord): Item {
  const product = () => ({
    name,
    itemType: 'goods',
    unitOfMeasure: unitLabel || undefined,
    ...taxOfProduct(context, name),
  });
  const item = itemNamed(context, name) ?? createItem(context, validate(newItemInput, product()));
  const listed = liveActions(context, ...CATALOGUE_TYPES).find(({ details }) =>
    isSameName(catalogueName(details), name),
  );
  if (listed) followCataloguePrice(context, listed.details);
  return item;
}

/**
 * A product may be sold before its first batch is closed: the stock goes below zero, and the batch fills it. A combo has
 * its contents to sell until then, also when its order is cancelled.
 */
export function itemSold(context: MemberContext, name: string, isCombo = false): Item | undefined {
  const known = itemNamed(context, name);
  const order = known || isCombo ? undefined : orders.list(context).find((one) => isSameName(one.productName, name));
  const item = order ? productItem(context, order) : known;
  return item && holdsStock(item) ? item : undefined;
}

/** Its invoice takes out what it holds. */
export function packageNamed(context: TenantContext, name: string): Item | undefined {
  const item = itemNamed(context, name);
  return item?.itemType === 'package' ? item : undefined;
}

/** Its contents leave the stock when it is sold, and would leave it twice if they were issued to an order too. */
export function refusePackage(context: TenantContext, name: string): void {
  if (packageNamed(context, name))
    refuse(409, 'package_needs_no_order', [
      `${name} is a package. Its contents leave the stock when it is sold, so it needs no order.`,
      `${name} ni kifurushi. Vilivyomo hutoka kwenye stoki kinapouzwa, kwa hiyo hakihitaji oda.`,
    ]);
}

const IS_COMBO = `json_array_length(data, '$.details.comboItems') > 0`;

/** What the catalogue's combo of that name holds now. */
export function comboNamed(context: TenantContext, name: string): ItemRow[] | undefined {
  const where = { actionType: { in: CATALOGUE_TYPES }, isVoided: false };
  const combo = actions
    .list(context, where, { conditions: [[IS_COMBO]] })
    .find(({ details }) => isSameName(catalogueName(details), name));
  return combo && itemRows(combo.details.comboItems);
}

/** What goes into one of something that is made as it is sold. */
export interface Recipe {
  name: string;
  items: ItemRow[];
}

const HAS_RECIPE = `json_array_length(data, '$.details.items') > 0`;

/** The recipes of those among these names that neither Inventory nor an order knows as goods of their own. */
export function recipesOf(context: MemberContext, names: readonly string[]): Recipe[] {
  const where = { actionType: { in: CATALOGUE_TYPES }, isVoided: false };
  const listed = actions.list(context, where, { conditions: [[HAS_RECIPE]] });
  return names.flatMap((name) => {
    const recipe = listed.find(({ details }) => isSameName(catalogueName(details), name));
    const isOrdered = orders.list(context).some(({ productName }) => isSameName(productName, name));
    if (!recipe || isOrdered || itemSold(context, name) || packageNamed(context, name)) return [];
    return { name, items: itemRows(recipe.details.items) };
  });
}

/** How much of an item a row of a recipe takes. Nobody can tell how many pieces 30 ml are, so that is none. */
export const takenBy = ({ qty, unit }: ItemRow, { unitOfMeasure }: Item): number =>
  countedIn(unitOfMeasure, Math.max(qty ?? 0, 0), unit) ?? 0;

/** The goods of Inventory that go into so many of a dish. */
export function ingredientsOf(context: MemberContext, recipe: readonly ItemRow[], made: number) {
  return recipe.flatMap((row) => {
    const item = itemSold(context, row.name);
    const quantity = item ? roundQuantity(takenBy(row, item) * made) : 0;
    return item && quantity > 0 ? { item, quantity } : [];
  });
}

/** The goods of Inventory that leave with so many of each part: the part itself, or what its recipe takes. */
export function goodsOf(
  context: MemberContext,
  parts: readonly Pick<ItemRow, 'name' | 'qty'>[],
  sold: number,
  recipes: readonly Recipe[],
): { item: Item; quantity: number }[] {
  return parts.flatMap(({ name, qty }) => {
    const quantity = (qty ?? 1) * sold;
    const known = itemSold(context, name) ?? packageNamed(context, name);
    if (known) return stockedParts(context, known.itemId, quantity);
    return ingredientsOf(context, recipes.find((one) => isSameName(one.name, name))?.items ?? [], quantity);
  });
}
