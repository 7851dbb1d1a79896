/*
 * Serves the shipping zones with their rates, and the switch that says whether the store offers
 * pickup. Zones come in with either spelling of the rate fields, are stored in one, and go out
 * with underscores. The checkout builds its delivery choices from these same two records.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { ratesOf } from '#contract/ecommerce/shipping-zone.ts';
import { amount, requiredName, shortText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { pickup, shippingZones, STORE_AREA } from './store-records.ts';

const text = v.nullish(shortText);

/**
 * Each rate may name its method and days in either spelling, and both are optional, so nothing
 * here demands a method name.
 */
const zoneInput = v.object({
  name: requiredName(inBoth(['Zone name is required.', 'Jina la eneo linahitajika.'])),
  regions: v.array(shortText),
  rates: v.array(
    v.object({ methodName: text, method_name: text, price: amount, estimatedDays: text, estimated_days: text }),
  ),
});

export const shippingZonesArea = defineArea({
  ...STORE_AREA,
  routes: [
    serveCollection(shippingZones, {
      path: '/ecommerce/shipping-zones',
      listKey: 'shippingZones',
      omit: ['read'],
      body: zoneInput,
      // ratesOf replaces the typed rates, so later code reads methodName and estimatedDays only.
      prepare: (_context, zone) => ({ ...zone, rates: ratesOf(zone) }),
      // Regions arrive as a list but are sent out as JSON text, so a caller has to parse them.
      // Empty estimated days go out as null.
      present: (_context, { zoneId, name, regions, rates }) => ({
        zone_id: zoneId,
        name,
        regions: JSON.stringify(regions),
        rates: rates.map((rate) => ({
          method_name: rate.methodName,
          price: rate.price,
          estimated_days: rate.estimatedDays || null,
        })),
      }),
    }),
    serve('GET /ecommerce/pickup', (context) => pickup.read(context)),
    serve('PUT /ecommerce/pickup', { body: v.object({ isOffered: v.boolean() }) }, (context) =>
      pickup.merge(context, context.body),
    ),
  ],
});
