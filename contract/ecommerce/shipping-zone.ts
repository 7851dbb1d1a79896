import type { Loose } from './records.ts';

/** A create spells a rate in camel case, and the store's edit in snake case. */
type ListedRate = Loose<{
  method_name: string;
  methodName: string;
  price: number;
  estimated_days: string;
  estimatedDays: string;
}>;

export type ListedShippingZone = Loose<{
  zone_id: string;
  shipping_zone_id: string;
  id: string;
  name: string;
  /** A list of names, or the JSON text of one. */
  regions: string | string[];
  rates: ListedRate[];
}>;

export interface ShippingRate {
  methodName: string;
  price: number;
  estimatedDays: string;
}

export const STANDARD_METHOD = 'Standard';

export const zoneIdOf = (zone: ListedShippingZone) => zone.zone_id || zone.shipping_zone_id || zone.id || '';

export const splitRegions = (typed: string) => typed.split(',').flatMap((region) => region.trim() || []);

/** Any text but that of a JSON list is shown as the only region. */
export function regionNames({ regions }: ListedShippingZone): string {
  if (typeof regions !== 'string') return regions?.join(', ') ?? '';
  try {
    const names: unknown = JSON.parse(regions);
    return Array.isArray(names) ? names.join(', ') : regions;
  } catch {
    return regions;
  }
}

export function ratesOf({ rates }: ListedShippingZone): ShippingRate[] {
  return (Array.isArray(rates) ? rates : []).map((rate) => ({
    methodName: rate.method_name || rate.methodName || STANDARD_METHOD,
    price: Number(rate.price) || 0,
    estimatedDays: rate.estimated_days || rate.estimatedDays || '',
  }));
}
