/*
 * Serves the vendor book and keeps papers in step with it: a save that enters or renames a vendor
 * also settles whose the typed orders and bills are. Saving goes through the shared collection
 * routes, while listing and deleting have routes of their own here.
 */
import { partyInput } from '#contract/accounting/party.ts';
import { defineArea } from '#server/platform/area.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { adoptTypedSuppliers } from '#server/platform/store/typed-suppliers.ts';
import { vendors } from './party-books.ts';
import { leaveToFormerSupplier } from './typed-customers.ts';

const KEEPERS = ['accounting', 'procurement', 'inventory'] as const;
const READERS = ['messaging', 'reporting', 'ai_cpa'] as const;

export const vendorsArea = defineArea({
  modules: KEEPERS,
  readModules: READERS,
  closedToCashiers: true,
  routes: [
    serveCollection(vendors, {
      path: '/accounting/vendors',
      listKey: 'vendors',
      omit: ['list', 'delete'],
      body: partyInput,
      // The order of the spread matters: a status in the input replaces the default, but leftTo is
      // cleared last, so no value sent by a client gets through.
      prepare: (_context, input) => ({ status: 'active' as const, ...input, leftTo: undefined }),
      afterSave(context, vendor, previous) {
        // A new vendor has no previous record and goes on to the adoption below, whereas a save
        // that keeps the exact name stops here.
        if (previous?.displayName === vendor.displayName) return;
        const leftTo = previous && leaveToFormerSupplier(context, vendor, previous.displayName);
        if (leftTo) vendors.update(context, vendor.vendorId, { leftTo });
        adoptTypedSuppliers(context);
      },
    }),
    serve('GET /accounting/vendors', (context) => ({ vendors: vendors.list(context) })),
    serve('DELETE /accounting/vendors/:vendorId', (context) => {
      vendors.remove(context, vendors.get(context, context.params.vendorId).vendorId);
      return { ok: true, deleted: true };
    }),
  ],
});
