/*
 * Keeps a company's list of hosting products and client services, and turns chosen entries into
 * stock items. Sync rebuilds the list from PRODUCTS and hostedServices under ids that stay the
 * same from one run to the next. Publish reads a stored entry, finds or creates its stock item and
 * writes that item's id back on the entry. Publishing therefore works on what the last sync
 * stored, not on the live products.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import type { CatalogItem } from '#contract/hosting/records.ts';
import { newItemInput } from '#contract/inventory/item.ts';
import { createItem } from '#server/inventory/new-items.ts';
import { findProduct, PRODUCTS, shillingsPer } from '#server/outside/hosting/products.ts';
import { hostedServices, hostingClients } from '#server/outside/hosting/provider.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { validate } from '#server/platform/validate.ts';
import { items } from '#server/stock/items.ts';
import { connections, findConnection, requireConnection, serveConnected } from './connection.ts';

const catalog = defineCollection<CatalogItem, 'itemId'>({
  module: 'whmcs_connector',
  name: 'hosting-catalog',
  noun: 'catalog item',
  idField: 'itemId',
});

/**
 * The prefix keeps product 1 and service 1 apart, since both kinds share one collection. The
 * yearly price is taken as the recurring amount, and it is in shillings.
 */
const productItems = () =>
  PRODUCTS.map(({ whmcsProductId, name, features, groupName, pricingByCycle }): CatalogItem => ({
    itemId: `product-${whmcsProductId}`,
    whmcsItemId: whmcsProductId,
    sourceType: 'product',
    whmcsProductId,
    name,
    groupName,
    description: features.join('\n'),
    moduleName: 'cpanel',
    status: 'Active',
    billingCycle: 'annually',
    recurringAmount: pricingByCycle.annually,
    currencyCode: 'TZS',
  }));

/**
 * A service with domains is named after the first one, as in "Starter Hosting - duka.test"; with
 * none, slice gives an empty list and the name stands alone. The currency is the client's, or TZS
 * where no client or currency is found.
 */
const serviceItems = (context: TenantContext) =>
  hostedServices
    .list(context)
    .map(({ serviceId, productId, clientId, name, domains, status, billingCycle, recurringAmount }): CatalogItem => ({
      itemId: `service-${serviceId}`,
      whmcsItemId: serviceId,
      sourceType: 'client_service',
      whmcsProductId: productId,
      whmcsServiceId: serviceId,
      name: [name, ...domains.slice(0, 1)].join(' - '),
      groupName: findProduct(productId)?.groupName,
      moduleName: 'cpanel',
      status,
      billingCycle,
      recurringAmount,
      currencyCode: hostingClients.find(context, clientId)?.currency ?? 'TZS',
    }));

function publish(context: MemberContext, itemId: string): string {
  const { name, description, recurringAmount = 0, currencyCode, inventoryItemId } = catalog.get(context, itemId);
  const category = findConnection(context)?.inventoryPublishDefaultCategory;
  // The price is converted to shillings: 10 in a currency worth 2,500 shillings becomes 25,000. An
  // entry without an amount gets a price of 0.
  const draft = {
    name,
    description,
    category,
    itemType: 'service',
    sellingPrice: recurringAmount * shillingsPer(currencyCode),
  };
  // An entry that is already linked to a stock item reuses it, so publishing twice makes one item.
  // The draft is validated only when an item has to be created, and an existing item keeps its own
  // name and price.
  const item = items.find(context, inventoryItemId) ?? createItem(context, validate(newItemInput, draft));
  catalog.update(context, itemId, { inventoryItemId: item.itemId });
  return item.itemId;
}

export const catalogRoutes = [
  serve('GET /whmcs-connector/catalog', (context) => ({ items: catalog.list(context) })),

  serveConnected('POST /whmcs-connector/sync', (context) => {
    const services = serviceItems(context);
    // Keyed by itemId, so that the loops below can tell which stored entries are gone and which
    // are new.
    const fetched = new Map([...productItems(), ...services].map((item) => [item.itemId, item]));
    for (const { itemId } of catalog.list(context)) if (!fetched.has(itemId)) catalog.remove(context, itemId);
    for (const [itemId, item] of fetched) {
      // The fetched item carries no inventoryItemId, so the update leaves the link to the stock
      // item in place.
      if (catalog.find(context, itemId)) catalog.update(context, itemId, item);
      else catalog.insert(context, item);
    }
    connections.update(context, requireConnection(context).connectionId, {
      lastSyncAt: now().toISOString(),
      lastSyncStatus: 'completed',
    });
    return { productsFetched: PRODUCTS.length, servicesFetched: services.length };
  }),

  serve('POST /whmcs-connector/publish', { body: v.object({ itemIds: v.array(v.string()) }) }, (context) => {
    const published: { inventoryItemId: string }[] = [];
    const failed: { error: string }[] = [];
    for (const itemId of context.body.itemIds) {
      // Each id is tried on its own, so one refusal does not stop the rest. The push runs after
      // publish has returned, so a refused id adds nothing to the published list.
      const refusal = attempt(context, () => published.push({ inventoryItemId: publish(context, itemId) }));
      if (refusal) failed.push({ error: refusal.message });
    }
    return { published, failed };
  }),
];
