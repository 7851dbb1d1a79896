import { sumBy } from '../../money.ts';
import { centroid, type Geometry, pointInZone } from './geometry.ts';
import { landUse } from './land-use.ts';

export const FOLDER_SEPARATOR = ' › ';
export const MOST_PATH_POINTS = 5000;

/** One shape of a surveyor's plan. */
export interface NewZone {
  kind: 'zone' | 'line' | 'point';
  /** The pieces of one shape are "Name (1)", "Name (2)". */
  name: string;
  useType: string;
  /** The folders that it stood in. */
  layer?: string | undefined;
  geometry: Geometry;
  areaSqm?: number | undefined;
  notes?: string | undefined;
  color?: string | undefined;
}

export interface LandZone extends NewZone {
  zoneId: string;
  /** The plot or sub-plot that it became. */
  plotId?: string | undefined;
}

export const isArea = ({ kind }: NewZone) => kind === 'zone';
export const isParcel = (zone: NewZone) => isArea(zone) && zone.useType === 'parcel';
export const zoneColor = ({ color, useType }: NewZone) => color || landUse(useType).color;
export const layerName = (path = '') => path.split(FOLDER_SEPARATOR).at(-1) ?? '';
export const baseName = ({ name }: NewZone) => name.replace(/ \(\d+\)$/, '');

export const isInUseFolder = ({ layer = '' }: NewZone) => /land[- ]use zones?/i.test(layer);
export const isPlan = (zones: readonly NewZone[]) => zones.some((zone) => isArea(zone) && isInUseFolder(zone));

/** Square metres by use, the largest first. A parcel, and whatever a plan draws inside its zones, would count twice. */
export function landUseTotals(zones: readonly NewZone[]): { use: string; areaSqm: number }[] {
  const inPlan = isPlan(zones);
  const counted = zones.filter((zone) => isArea(zone) && !isParcel(zone) && (!inPlan || isInUseFolder(zone)));
  return [...Map.groupBy(counted, ({ useType }) => landUse(useType).key)]
    .map(([use, areas]) => ({ use, areaSqm: sumBy(areas, ({ areaSqm }) => areaSqm) }))
    .sort((one, other) => other.areaSqm - one.areaSqm);
}

export function featuresInside(area: LandZone, zones: readonly LandZone[]): LandZone[] {
  const pointsOf = (zone: LandZone) => (isArea(zone) ? [centroid(zone.geometry[0] ?? [])] : zone.geometry.flat());
  return zones.filter(
    (zone) => zone.zoneId !== area.zoneId && pointsOf(zone).some((point) => point && pointInZone(point, area.geometry)),
  );
}

export function largestOf<Zone extends NewZone>(pieces: readonly Zone[]): Zone | undefined {
  return pieces.toSorted((one, other) => (other.areaSqm ?? 0) - (one.areaSqm ?? 0))[0];
}

/** Tells of each area how large its whole shape is, and whether it is the largest piece. */
export function indexPieces(zones: readonly LandZone[]) {
  const keyOf = (zone: LandZone) => `${zone.layer ?? ''}|${baseName(zone)}`;
  const shapes = new Map(
    [...Map.groupBy(zones.filter(isArea), keyOf)].map(([key, pieces]) => [
      key,
      { whole: sumBy(pieces, ({ areaSqm }) => areaSqm), main: largestOf(pieces) },
    ]),
  );
  return (zone: LandZone) => {
    const shape = isArea(zone) ? shapes.get(keyOf(zone)) : undefined;
    return { whole: shape?.whole ?? zone.areaSqm ?? 0, isMain: !shape || shape.main?.zoneId === zone.zoneId };
  };
}

/** Reads "Asha Juma – 12KLS/104233 – 4.2 ac", or "No plan – probably Asha Juma (104233)? – 4.2 ac (inferred)". */
export function ownerOf({ name }: NewZone, registryPrefix = '') {
  const reference = String.raw`${registryPrefix ? RegExp.escape(registryPrefix) : String.raw`\d{2}[A-Z]{3}`}/\d+`;
  const guessed = /probably\s+(.+?)\s*\([^)]*\)/i.exec(name)?.[1];
  const cert = new RegExp(guessed ? String.raw`${reference}|\d{6,7}` : reference).exec(name)?.[0] ?? '';
  return { name: (guessed ?? beforeDash(name)).trim(), inferred: Boolean(guessed) || /\(inferred\)/i.test(name), cert };
}

export const beforeDash = (text: string) => (text.split(/\s[–—-]\s/)[0] ?? '').trim();
