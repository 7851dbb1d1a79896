import {
  type ListedShippingZone,
  type ShippingZoneInput,
  shippingZoneInput,
} from '#contract/ecommerce/shipping-zone.ts';
import { defineArea } from '#server/platform/area.ts';
import { collectionRoutes } from '#server/platform/collection-routes.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const shippingZones = defineCollection<ShippingZoneInput & { zoneId: string }, 'zoneId'>({
  name: 'ecommerce-shipping-zones',
  module: 'ecommerce',
  noun: 'shipping zone',
  idField: 'zoneId',
  idPrefix: 'zone',
});

export const shippingZonesArea = defineArea({
  prefix: '/api/ecommerce',
  modules: ['ecommerce'],
  routes: collectionRoutes(shippingZones, {
    path: '/shipping-zones',
    listKey: 'shippingZones',
    omit: ['read', 'update'],
    body: shippingZoneInput,
    present: (_context, { zoneId, name, regions, rates }): ListedShippingZone => ({
      zone_id: zoneId,
      name,
      regions: JSON.stringify(regions),
      rates: rates.map((rate) => ({
        method_name: rate.methodName,
        price: rate.price,
        estimated_days: rate.estimatedDays,
      })),
    }),
  }),
});
