import { closeRing, isOnEarth, meanPoint, planarAreaSqm, type Point, SQM_PER_ACRE } from './geometry.ts';

type Typed = number | string | null | undefined;

const numberOf = (value: Typed) => (String(value ?? '').trim() === '' ? Number.NaN : Number(value));

/** A pair that was pasted longitude first is turned round: Tanzania lies at 29° to 41° east and 1° to 12° south. */
export function normalizeLatLng(latitude: Typed, longitude: Typed): Point | undefined {
  let [lat, lng] = [numberOf(latitude), numberOf(longitude)];
  if (Math.abs(lat) > 90 && Math.abs(lng) <= 90) [lat, lng] = [lng, lat];
  if (lat >= 25 && lat <= 45 && lng >= -15 && lng <= 5) [lat, lng] = [lng, lat];
  return isOnEarth({ lat, lng }) ? { lat, lng } : undefined;
}

/** A record's pin. Where no position was taken, an old record may hold 0, 0. */
export const pinOf = ({ gpsLat, gpsLng }: { gpsLat?: Typed; gpsLng?: Typed }) =>
  Number(gpsLat) || Number(gpsLng) ? normalizeLatLng(gpsLat, gpsLng) : undefined;

const MARK_AFTER = /(?<digits>-?\d+(?:\.\d+)?)(?:[\s°]*(?<mark>[NSEW])\b)?/gi;
const MARK_BEFORE = /(?:\b(?<mark>[NSEW])\s*)?(?<digits>-?\d+(?:\.\d+)?)/gi;

/** "-6,8271 37,6592" would otherwise be the point -6, 8271. */
const DECIMAL_COMMAS = /^[^.]*\d,\d[^.]*\d,\d[^.]*$|^[^.]*\d,\d+\D+\d/;

/** 6°49'37.6"S 37°39'33.1"E would otherwise be the point 6, 49. */
const MINUTES = /\d\s*['’′´]/;

function pointIn(line: string): Point | undefined {
  if (DECIMAL_COMMAS.test(line) || MINUTES.test(line)) return undefined;
  const found = [...line.matchAll(/^\s*[NSEW]\s*\d/i.test(line) ? MARK_BEFORE : MARK_AFTER)];
  // In S6 49.627 E37 39.550, each degree has its minutes beside it.
  if (found.slice(2).some(({ groups }) => groups?.mark)) return undefined;
  const numbers = found.map(({ groups }) =>
    /[SW]/i.test(groups?.mark ?? '') ? -Math.abs(Number(groups?.digits)) : Number(groups?.digits),
  );
  return normalizeLatLng(numbers[0], numbers[1]);
}

export const parsePolygonText = (text: string) => text.split(/[\n\r;]/).flatMap((line) => pointIn(line) ?? []);

export function pointText({ lat, lng }: Point, { decimals = 6, between = ', ' } = {}): string {
  return lat.toFixed(decimals) + between + lng.toFixed(decimals);
}

/** A place without a boundary may be stored with an empty field. */
export const polygonText = (points: readonly Point[] | null | undefined) =>
  (points ?? []).map((point) => pointText(point)).join('\n');

export function closedPolygon(stored: readonly (Point | null)[] = []): Point[] {
  const points = stored.flatMap((point) => normalizeLatLng(point?.lat, point?.lng) ?? []);
  return points.length > 2 ? closeRing(points, 0.000001) : points;
}

/** What boundary text sets on a farm, a plot or a sub-plot; nothing when it holds no point. */
export function typedBoundary(text: string) {
  const points = parsePolygonText(text);
  const pin = meanPoint(points);
  if (!pin) return undefined;
  const geoPolygon = closedPolygon(points);
  const areaSqm = Math.round(planarAreaSqm(geoPolygon));
  const areaAcres = areaSqm / SQM_PER_ACRE;
  const sizes = areaAcres > 0 && { totalSize: areaAcres, sizeAcres: areaAcres };
  return { geoPolygon, areaSqm, areaAcres, ...sizes, gpsLat: pin.lat, gpsLng: pin.lng };
}
