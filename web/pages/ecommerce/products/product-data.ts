/*
 * Loads the store's products into one shared resource, used by the editor, the import and the AI
 * writing. Rows are first brought into one shape, then completed from the inventory items if a
 * price is missing.
 */
import type { StoreProduct } from '#contract/ecommerce/records.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { storeData } from '../store-data.ts';
import { toProduct } from './listed-product.ts';

export const productName = (product: StoreProduct) => product.ecom_title || product.slug || '';

/** Fills in what the products take from their items, for a server that does not. */
async function withItems(listed: StoreProduct[]): Promise<Result<StoreProduct[]>> {
  // Imported here so that the catalogue's code is asked for only when a list needs it.
  const { fetchInventoryItems } = await import('#features/item-catalogue/catalogue.ts');
  return mapResult(await fetchInventoryItems(), (items) => {
    const byId = new Map(items.map((item) => [item.itemId, item]));
    return listed.map((product) => {
      // What the product has itself comes first; the item only fills gaps. A price of 0 is kept,
      // while an empty category name is replaced.
      const item = byId.get(product.inventory_item_id ?? '');
      return {
        ...product,
        sku: product.sku ?? item?.sku,
        categoryName: product.categoryName || item?.category,
        sellingPrice: product.sellingPrice ?? item?.sellingPrice,
        quantity: product.quantity ?? item?.quantityOnHand,
      };
    });
  });
}

async function readProducts() {
  const result = mapResult(await storeData.rows('GET /ecommerce/products', 'products?'), (rows) => rows.map(toProduct));
  // One product without a price is enough to read the items. `== null` covers both null and
  // undefined, but not 0.
  return result.ok && result.data.some(({ sellingPrice }) => sellingPrice == null) ? withItems(result.data) : result;
}

/**
 * Uses the same path that `finish` in ai-writing.tsx announces.
 */
export const products = follow(createResource(readProducts), '/ecommerce/products');
