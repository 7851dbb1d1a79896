/*
 * Translates between the places stored with a campaign and the flat list of chips that the form
 * edits. chipsOf reads a stored campaign, addPlace and pinChip supply new chips, and locationsOf
 * turns the list back into a geo spec and plain country codes. Lists are not changed in place, so
 * callers must assign what they get back.
 */
import type { GeoSpec } from '#contract/ads-manager/creation.ts';
import type { Omni } from '#contract/ads-manager/omni.ts';
import type { GeoResult } from '#contract/ads-manager/targeting-requests.ts';

export const CITY_RADIUS_KM = 25;
export const PIN_RADIUS_KM = 20;

/**
 * `name` is what gets stored and `label` what is shown. Pins have no key. Regions and cities carry
 * coordinates only when they come straight from the search, not when read back from a campaign.
 */
export interface GeoChip {
  type: 'country' | 'region' | 'city' | 'pin';
  key?: string | undefined;
  name: string;
  label: string;
  countryCode?: string | undefined;
  radiusKm?: number | undefined;
  lat?: number | undefined;
  lng?: number | undefined;
}

/** A postal code or a district has no kind: taken for a country, it would spread the budget over all of it. */
export function placeKind({ type }: GeoResult): 'country' | 'region' | 'city' | undefined {
  // City and region match anywhere in the word and in any case, while a country must match in
  // full: "country_group" has no kind.
  if (/city/i.test(type)) return 'city';
  if (/region/i.test(type)) return 'region';
  return /^country$/i.test(type) ? 'country' : undefined;
}

export function addPlace(chips: GeoChip[], place: GeoResult): GeoChip[] {
  const type = placeKind(place);
  // Key and type are compared together, so a region and a city with equal keys can both be listed.
  // A place without a kind, or a repeated one, returns the same array.
  if (!type || chips.some((chip) => chip.key === place.key && chip.type === type)) return chips;
  const { key, name, label = name, countryCode, latitude: lat, longitude: lng } = place;
  return [
    ...chips,
    { type, key, name, label, countryCode, lat, lng, radiusKm: type === 'city' ? CITY_RADIUS_KM : undefined },
  ];
}

/**
 * pinChip(-6.7924, 39.2083) is labelled "Pin (-6.79, 39.21)" but stored as "Pin", so its label is
 * worked out from the coordinates again when it is read back.
 */
export function pinChip(lat: number, lng: number, radiusKm = PIN_RADIUS_KM, name?: string): GeoChip {
  // A pin that was stored without a name of its own comes back as "Pin".
  const label = name && name !== 'Pin' ? name : `Pin (${lat.toFixed(2)}, ${lng.toFixed(2)})`;
  return { type: 'pin', name: name ?? 'Pin', label, lat, lng, radiusKm };
}

const countryChip = (code: string): GeoChip => ({
  type: 'country',
  key: code,
  name: code,
  label: code,
  countryCode: code,
});

export function chipsOf({ geoSpec = {}, geoLocations = ['TZ'] }: Partial<Omni> = {}): GeoChip[] {
  const { countries, regions, cities, customLocations } = geoSpec;
  // One list that is present, even an empty one, makes the spec count, because `??` skips only
  // null and undefined. { countries: [] } gives no chips, whereas a campaign with neither spec nor
  // geoLocations gives one for TZ.
  if (!(countries ?? regions ?? cities ?? customLocations)) return geoLocations.map(countryChip);
  const named = ({ key, name = key ?? '' }: { key?: string; name?: string }) => ({ key, name, label: name });
  return [
    ...(countries ?? []).map(countryChip),
    ...(regions ?? []).map((region): GeoChip => ({
      type: 'region',
      countryCode: region.countryCode,
      ...named(region),
    })),
    ...(cities ?? []).map((city): GeoChip => ({
      type: 'city',
      radiusKm: city.radiusKm ?? CITY_RADIUS_KM,
      ...named(city),
    })),
    ...(customLocations ?? []).map((pin) => pinChip(pin.latitude ?? 0, pin.longitude ?? 0, pin.radiusKm, pin.name)),
  ];
}

export function locationsOf(chips: readonly GeoChip[]): { geoSpec: GeoSpec; geoLocations: string[] } {
  const ofType = (wanted: GeoChip['type']) => chips.filter(({ type }) => type === wanted);
  // A country with neither code nor key disappears, since flatMap flattens [] to nothing.
  const countries = ofType('country').flatMap(({ countryCode, key }) => countryCode ?? key ?? []);
  // Without a country chip, geoLocations falls back to TZ while geoSpec.countries stays empty. A
  // single city thus gives ['TZ'] beside countries: []. On reading back, chipsOf follows the spec,
  // so the fallback does not turn into a country chip.
  return {
    geoLocations: countries.length > 0 ? countries : ['TZ'],
    geoSpec: {
      countries,
      regions: ofType('region').map(({ key, name, countryCode }) => ({ key, name, countryCode })),
      cities: ofType('city').map(({ key, name, radiusKm }) => ({ key, name, radiusKm })),
      customLocations: ofType('pin').map(({ lat, lng, radiusKm, name }) => ({
        latitude: lat,
        longitude: lng,
        radiusKm,
        name,
      })),
    },
  };
}

export function placesText(omni: Omni): string {
  const labels = chipsOf(omni).map(({ label }) => label);
  // A spec whose lists are all empty yields no labels; the plain country codes are shown then.
  return (labels.length > 0 ? labels : (omni.geoLocations ?? [])).join(', ');
}
