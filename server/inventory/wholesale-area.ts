import * as v from 'valibot';
import type { WholesaleBook, WholesaleCustomer } from '#contract/inventory/catalog.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { items } from '#server/stock/items.ts';
import { catalogSettings } from './catalog.ts';
import { isForSale, wholesalePrices } from './for-sale.ts';
import { CATALOG_MODULES } from './inventory-modules.ts';
import { settleCounts } from './settle-counts.ts';

const customers = defineCollection<WholesaleCustomer, 'customerId'>({
  name: 'wholesale-customers',
  module: 'inventory',
  noun: 'wholesale customer',
  idField: 'customerId',
});

const pricesInput = v.object({
  prices: v.array(v.object({ itemId: v.string(), wholesalePrice: v.nullable(v.pipe(v.number(), v.minValue(0))) })),
});

const customerInput = v.object({
  customerId: v.pipe(v.string(), v.nonEmpty()),
  displayName: v.string(),
  email: v.optional(v.string(), ''),
  phone: v.optional(v.string(), ''),
});

function wholesaleBook(context: TenantContext): WholesaleBook {
  return {
    prices: wholesalePrices
      .list(context)
      .filter(({ itemId }) => items.find(context, itemId))
      .map(({ itemId, wholesalePrice }) => ({ itemId, wholesalePrice })),
    customers: customers.list(context).toSorted((first, second) => first.displayName.localeCompare(second.displayName)),
  };
}

export const wholesaleArea = defineArea({
  modules: ['inventory'],
  readModules: CATALOG_MODULES,
  routes: [
    serve('GET /inventory/wholesale', wholesaleBook),

    serve('GET /inventory/wholesale/document-pricing', (context) => ({
      enabled: catalogSettings.read(context).wholesalePricing,
      ...wholesaleBook(context),
    })),

    serve('PUT /inventory/wholesale/prices', { body: pricesInput }, (context) => {
      for (const price of context.body.prices) {
        const item = items.find(context, price.itemId);
        if (!item) continue;
        const wasForSale = isForSale(context, item);
        if (wholesalePrices.find(context, price.itemId)) wholesalePrices.remove(context, price.itemId);
        if (price.wholesalePrice !== null) wholesalePrices.insert(context, price);
        if (!wasForSale) settleCounts(context, price.itemId);
      }
      return { prices: wholesaleBook(context).prices };
    }),

    serve('POST /inventory/wholesale/customers', { admin: true, body: customerInput }, (context) => {
      const { body } = context;
      return customers.find(context, body.customerId)
        ? customers.update(context, body.customerId, body)
        : customers.insert(context, body);
    }),

    serve('DELETE /inventory/wholesale/customers', { admin: true }, (context) => {
      customers.remove(context, context.query.customerId ?? '');
      return { deleted: true };
    }),
  ],
});
