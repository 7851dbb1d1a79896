import { chargedTaxRate } from '#contract/inventory/charged-tax.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { type Item, newItemInput } from '#contract/inventory/item.ts';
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
import { createItem } from '#server/inventory/new-items.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { validate } from '#server/platform/validate.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { itemNamed } from '../action-books.ts';
import { actions, liveActions } from '../action-records.ts';
import { type OrderRecord, orders } from './order-records.ts';

const LATE_SALES = 200;

/** As the counter chooses it: the item's own rate, else that of a late sale, else what the company charges. */
function vatIn(context: MemberContext, item: Item): number {
  const own = chargedTaxRate(item);
  if (own !== undefined) return own;
  const late = actions.latest(context, LATE_SALES, { actionType: 'sale-record', isVoided: false });
  const sold = late.find(({ details }) => VAT_KEY in details && isSameName(soldRow(details).name, item.name));
  return sold ? vatRateIn(sold.details) : vatRateOf(context);
}

/** What Inventory holds without a price is sold at the plant's, less its VAT, and follows that until it gets another. */
export function followCataloguePrice(context: MemberContext, details: Details, before: Details = {}): void {
  const item = itemNamed(context, catalogueName(details));
  const [price, earlier] = [details, before].map((listed) => detailNumber(listed, ...CATALOGUE_PRICE_KEYS));
  if (!item || !holdsStock(item) || !price || (item.sellingPrice && !earlier)) return;
  const rate = vatIn(context, item);
  const isFollowing = !item.sellingPrice || item.sellingPrice === (earlier ?? 0) / (1 + rate);
  if (isFollowing) items.update(context, item.itemId, { sellingPrice: price / (1 + rate) });
}

/** A product's first batch puts it in Inventory. */
export function productItem(context: MemberContext, { productName: name, unitLabel }: OrderRecord): Item {
  const product = { name, itemType: 'goods', unitOfMeasure: unitLabel || undefined };
  const item = itemNamed(context, name) ?? createItem(context, validate(newItemInput, product));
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

/** The goods of Inventory among what a combo holds. */
export function goodsOf(context: MemberContext, parts: ItemRow[], sold: number): { item: Item; quantity: number }[] {
  return parts.flatMap((part) => {
    const item = itemSold(context, part.name) ?? itemNamed(context, part.name);
    return stockedParts(context, item?.itemId, (part.qty ?? 1) * sold);
  });
}
