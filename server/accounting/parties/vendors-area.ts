import { partyInput } from '#contract/accounting/party.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { alsoForQuarry } from '#server/manufacturing/crushing/open-books.ts';
import { defineArea } from '#server/platform/area.ts';
import { collectionRoutes } from '#server/platform/collection-routes.ts';
import { route } from '#server/platform/route.ts';
import { vendors } from './party-books.ts';

const KEEPERS = ['accounting', 'procurement', 'inventory'] as const;
const READERS = ['messaging', 'reporting', 'ai_cpa'] as const;

export const vendorsArea = defineArea({
  prefix: '/api/accounting',
  modules: KEEPERS,
  readModules: READERS,
  routes: [
    alsoForQuarry(TYPE.fuel, { 'GET /vendors': [...KEEPERS, ...READERS], 'POST /vendors': KEEPERS }, [
      ...collectionRoutes(vendors, {
        path: '/vendors',
        listKey: 'vendors',
        omit: ['list', 'delete'],
        body: partyInput,
        prepare: (_context, input) => ({ status: 'active' as const, ...input }),
      }),
      route('GET /vendors', (context) => ({ vendors: vendors.list(context) })),
    ]),
    route('DELETE /vendors/:id', (context) => {
      vendors.remove(context, vendors.get(context, context.params.id).vendorId);
      return { ok: true, deleted: true };
    }),
  ],
});
