/*
 * Answers place searches from a fixed list that is built once, when the module loads. Countries,
 * towns and two single places are brought into one shape in `PLACES`; `searchPlaces` picks the
 * matches and gives them keys in the platform's own form.
 */
import type { GeoResult } from '#contract/ads-manager/targeting-requests.ts';

/**
 * Latitude comes before longitude. Both are plain numbers, so the type check does not notice a
 * swap.
 */
type Town = [name: string, region: string, latitude: number, longitude: number];

const COUNTRIES: Record<string, [name: string, latitude: number, longitude: number]> = {
  TZ: ['Tanzania', -6.37, 34.89],
  KE: ['Kenya', 0.02, 37.91],
  UG: ['Uganda', 1.37, 32.29],
  RW: ['Rwanda', -1.94, 29.87],
  BI: ['Burundi', -3.37, 29.92],
  CD: ['DR Congo', -4.04, 21.76],
  ZM: ['Zambia', -13.13, 27.85],
  MW: ['Malawi', -13.25, 34.3],
  MZ: ['Mozambique', -18.67, 35.53],
  ZA: ['South Africa', -30.56, 22.94],
  AE: ['United Arab Emirates', 23.42, 53.85],
  GB: ['United Kingdom', 55.38, -3.44],
  US: ['United States', 37.09, -95.71],
};

/**
 * The position in this list makes the key, so new towns belong at the end; one put in between
 * would shift the keys of all that follow.
 */
const REGIONAL_CAPITALS: Town[] = [
  ['Dar es Salaam', 'Dar es Salaam', -6.79, 39.21],
  ['Arusha', 'Arusha', -3.39, 36.68],
  ['Mwanza', 'Mwanza', -2.52, 32.92],
  ['Dodoma', 'Dodoma', -6.16, 35.75],
  ['Mbeya', 'Mbeya', -8.91, 33.46],
  ['Morogoro', 'Morogoro', -6.83, 37.66],
  ['Tanga', 'Tanga', -5.07, 39.1],
  ['Moshi', 'Kilimanjaro', -3.34, 37.34],
  ['Zanzibar', 'Mjini Magharibi', -6.17, 39.2],
  ['Iringa', 'Iringa', -7.77, 35.69],
  ['Tabora', 'Tabora', -5.02, 32.83],
  ['Kigoma', 'Kigoma', -4.88, 29.63],
  ['Mtwara', 'Mtwara', -10.27, 40.18],
  ['Songea', 'Ruvuma', -10.68, 35.65],
  ['Bukoba', 'Kagera', -1.33, 31.81],
  ['Musoma', 'Mara', -1.5, 33.8],
  ['Shinyanga', 'Shinyanga', -3.66, 33.42],
  ['Singida', 'Singida', -4.82, 34.74],
  ['Kibaha', 'Pwani', -6.77, 38.92],
];

const inTanzania = { countryCode: 'TZ', countryName: 'Tanzania' };

/**
 * Each town yields a city and a region. Moshi, at index 7, becomes city '2007' and region '3007',
 * named 'Kilimanjaro Region'. The ranges stay apart as long as there are no more than 1,000 towns.
 */
const PLACES: GeoResult[] = [
  ...Object.entries(COUNTRIES).map(([code, [name, latitude, longitude]]) => ({
    key: code,
    type: 'country',
    name,
    countryCode: code,
    latitude,
    longitude,
  })),
  ...REGIONAL_CAPITALS.flatMap(([name, region, latitude, longitude], index) => [
    { key: String(2000 + index), type: 'city', name, region, latitude, longitude, ...inTanzania },
    { key: String(3000 + index), type: 'region', name: `${region} Region`, latitude, longitude, ...inTanzania },
  ]),
  { key: 'TZ:14111', type: 'zip', name: 'Masaki 14111', region: 'Dar es Salaam', ...inTanzania },
  { key: '4000', type: 'district', name: 'Kinondoni', region: 'Dar es Salaam', ...inTanzania },
];

const KEY_STARTS: Partial<Record<string, string>> = { google: 'geoTargetConstants/', x: 'x-', linkedin: 'urn:li:geo:' };

/** Each platform has keys of its own; only LinkedIn has them for countries too. */
export function searchPlaces(platform: string, text: string): GeoResult[] {
  // Blank text finds nothing: without the `wanted &&` test below, it would match every place.
  const wanted = text.trim().toLowerCase();
  // Arusha's '2001' becomes 'geoTargetConstants/2001' on google and stays '2001' on meta. Kenya is
  // 'KE' on both, but 'urn:li:geo:KE' on linkedin.
  const keyOf = ({ key, type }: GeoResult) =>
    type === 'country' && platform !== 'linkedin' ? key : `${KEY_STARTS[platform] ?? ''}${key}`;
  // The key is written to a copy. Changing the shared entry would leave one platform's prefix in
  // the answers to later searches.
  return PLACES.filter(({ name }) => wanted && name.toLowerCase().includes(wanted)).map((place) =>
    Object.assign({}, place, { key: keyOf(place) }),
  );
}
