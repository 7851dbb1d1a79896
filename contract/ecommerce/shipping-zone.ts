import * as v from 'valibot';
import { requiredText } from '../field-shapes.ts';

export const shippingZoneInput = v.object({
  name: requiredText('Zone name is required.'),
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
