import * as v from 'valibot';

export const shippingZoneInput = v.object({
  name: v.pipe(v.string(), v.trim(), v.nonEmpty('Zone name is required.')),
  regions: v.array(v.string()),
  rates: v.array(
    v.object({
      methodName: v.string(),
      price: v.pipe(v.number(), v.minValue(0)),
      estimatedDays: v.nullable(v.string()),
    }),
  ),
});

export type ShippingZoneInput = v.InferOutput<typeof shippingZoneInput>;

/** A zone as the store lists it. */
export interface ListedShippingZone {
  zone_id: string;
  name: string;
  /** The JSON text of a list of names. */
  regions: string;
  rates?: { method_name?: string; price?: number; estimated_days?: string | null }[];
}
