import type { Item } from '#contract/inventory/item.ts';
import { inShillings, roundMoney, sumBy } from '#contract/money.ts';
import { vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { SANDBOX_RATES } from '#server/outside/central-bank.ts';
import { headOffice } from '#server/platform/company/locations.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { holdings } from '#server/stock/stock-records.ts';
import { type Product, products } from './store-records.ts';

/** A product with what its item says of it now. */
export interface Offer {
  product: Product;
  item: Item;
  /** In shillings, before tax. */
  price: number;
  priceWithTax: number;
  /** Absent for a service. */
  stock: number | undefined;
}

/** Orders are served from the head office, so only its stock counts. */
export function stockForOrders(context: TenantContext): (itemId: string) => number {
  const held = Map.groupBy(holdings.list(context, { branchId: headOffice(context).branchId }), ({ itemId }) => itemId);
  return (itemId) => sumBy(held.get(itemId) ?? [], ({ quantity }) => quantity);
}

/** A product whose item has been deleted is offered no longer. */
export function allOffers(context: TenantContext): Offer[] {
  const stockOf = stockForOrders(context);
  return products.list(context).flatMap((product) => {
    const item = items.find(context, product.inventoryItemId);
    if (!item) return [];
    const { currencyCode, sellingPrice } = item;
    const price = roundMoney(
      inShillings(sellingPrice, { currencyCode, exchangeRate: SANDBOX_RATES[currencyCode] ?? 1 }),
    );
    const parts = stockedParts(context, item.itemId, 1).map((part) => stockOf(part.item.itemId) / part.quantity);
    const stock = parts.length > 0 ? Math.min(...parts) : undefined;
    return { product, item, price, priceWithTax: roundMoney(price * (1 + vatRateOf(context, item.itemId))), stock };
  });
}

/** What visitors see, the featured first. */
export function visibleOffers(context: TenantContext): Offer[] {
  return allOffers(context)
    .filter(({ product, item }) => product.isVisible && item.status === 'active')
    .toSorted((first, second) => Number(second.product.isFeatured) - Number(first.product.isFeatured));
}
