import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { createResource } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';

export const storeData = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  changes: {
    '/ecommerce/stores': ['/ecommerce/stores'],
    '/ecommerce/suggest-theme': [],
    '/ecommerce/products': ['/ecommerce/products', '/ecommerce/categories'],
    // A run of rewrites reloads the products once, at its end.
    '/ecommerce/products/:productId/enrich': [],
    '/ecommerce/categories/sync-from-inventory': [],
    '/ecommerce/generate-page': ['/ecommerce/pages'],
  },
});

/** The store and its saved theme; neither before the first save. */
export const storeSetup = storeData.resource('GET /ecommerce/stores');

async function readCategories() {
  // The list is worth showing even when Inventory's could not be copied.
  await storeData.call('POST /ecommerce/categories/sync-from-inventory', { unasked: true });
  return storeData.rows('GET /ecommerce/categories', 'categories?');
}

export const categories = follow(createResource(readCategories), '/ecommerce/categories');
