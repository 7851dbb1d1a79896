/*
 * Serves the orders in the reverse of the store's listing, and runs the rule modules by importing
 * them without a name.
 */
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { orders } from './order-records.ts';
import './counter-sales.ts';
import './order-rules.ts';
import './production-rules.ts';
import './trade-rules.ts';

export const factoryArea = defineArea({
  modules: ['manufacturing'],
  routes: [serve('GET /manufacturing/orders', (context) => ({ orders: orders.list(context).toReversed() }))],
});
