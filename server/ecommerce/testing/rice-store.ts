/*
 * Sets up a small shop through the API, for tests that need something to sell. The steps build on
 * each other: the store comes first, then the stock item, then the product that refers to it, and
 * last a delivery zone.
 */
import { randomUUID } from 'node:crypto';
import type { OnlineStore, StoreProduct } from '#contract/ecommerce/records.ts';
import { getStorefrontPath } from '#contract/ecommerce/store-address.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export const addRice = ({ api }: SignedIn) =>
  api.post<Item>('/api/inventory/items', {
    name: "Mama's Rice",
    category: 'Food',
    sellingPrice: 20_000,
    standardCost: 13_579,
    quantity: 10,
  });

/** A published store that sells ten bags of rice at 20,000, and delivers for 5,000. */
export async function openRiceStore(company: SignedIn) {
  const { api } = company;
  // A random slug keeps stores made by different tests from being refused with slug_taken.
  const storeSlug = randomUUID();
  const store = await api.post<OnlineStore>('/api/ecommerce/stores', {
    storeName: 'Duka la Mama',
    storeSlug,
    storeStatus: 'published',
  });
  // The product is made from this item's id, so the item must exist first.
  const { itemId } = await addRice(company);
  const product = await api.post<StoreProduct>('/api/ecommerce/products', { inventoryItemId: itemId });
  await api.post('/api/ecommerce/shipping-zones', {
    name: 'Ilala',
    regions: ['Ilala'],
    rates: [{ methodName: 'Standard', price: 5000 }],
  });
  // The home path is built from the slug that was sent, so it relies on the server storing a UUID
  // unchanged.
  return {
    storeId: store.store_id,
    storeSlug,
    home: getStorefrontPath(storeSlug),
    itemId,
    productId: product.product_id,
  };
}
