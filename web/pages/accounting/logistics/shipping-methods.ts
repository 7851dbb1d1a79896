import { lang } from '#core/language.ts';

/** Stored and printed in English. */
const SWAHILI: Record<string, string> = {
  'Own Vehicle': 'Gari Letu',
  Courier: 'Kampuni ya Vifurushi',
  'Bus Parcel': 'Kwa Basi',
  Motorcycle: 'Bodaboda',
  'Customer Pickup': 'Mteja Anachukua',
};

export function shippingLabel(method = ''): string {
  return lang(method, SWAHILI[method] ?? method);
}

export function shippingOptions() {
  return Object.keys(SWAHILI).map((value) => ({ value, label: shippingLabel(value) }));
}
