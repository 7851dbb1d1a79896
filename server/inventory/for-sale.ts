import { hasPrice, type WholesalePrice } from '#contract/inventory/catalog.ts';
import type { Item } from '#contract/inventory/item.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const wholesalePrices = defineCollection<WholesalePrice, 'itemId'>({
  name: 'wholesale-prices',
  module: 'inventory',
  noun: 'price',
  idField: 'itemId',
});

/** What isn't is used up in the business itself. */
export const isForSale = (context: TenantContext, item: Item): boolean =>
  hasPrice(item, wholesalePrices.find(context, item.itemId)?.wholesalePrice);

/** What a piece sells for, in shillings. */
export function salePrice(context: TenantContext, { itemId, sellingPrice, currencyCode }: Item): number {
  const price = sellingPrice || wholesalePrices.find(context, itemId)?.wholesalePrice || 0;
  return price * shillingsPerUnit(context, currencyCode);
}
