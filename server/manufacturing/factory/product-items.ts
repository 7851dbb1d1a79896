import { holdsStock } from '#contract/inventory/item-kind.ts';
import { type Item, newItemInput } from '#contract/inventory/item.ts';
import { CATALOGUE_TYPES, type ItemRow, itemRows } from '#contract/manufacturing/action.ts';
import { catalogueName } from '#contract/manufacturing/trade-lines.ts';
import { isSameName } from '#contract/name-key.ts';
import { createItem } from '#server/inventory/new-items.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { validate } from '#server/platform/validate.ts';
import { stockedParts } from '#server/stock/items.ts';
import { itemNamed } from '../action-books.ts';
import { actions } from '../action-records.ts';
import { type OrderRecord, orders } from './order-records.ts';

/** A product's first batch puts it in Inventory. */
export function productItem(context: MemberContext, { productName: name, unitLabel }: OrderRecord): Item {
  const product = { name, itemType: 'goods', unitOfMeasure: unitLabel || undefined };
  return itemNamed(context, name) ?? createItem(context, validate(newItemInput, product));
}

/** A product may be sold before its first batch is closed: the stock goes below zero, and the batch fills it. */
export function itemSold(context: MemberContext, name: string): Item | undefined {
  const known = itemNamed(context, name);
  const order = known ? undefined : orders.list(context).find((one) => isSameName(one.productName, name));
  const item = order ? productItem(context, order) : known;
  return item && holdsStock(item) ? item : undefined;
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
