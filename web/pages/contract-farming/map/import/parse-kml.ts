import { closeRing, type Geometry, isOnEarth, type Point, zoneAreaSqm } from '#contract/farming/map/geometry.ts';
import { guessUse, landUse } from '#contract/farming/map/land-use.ts';
import { FOLDER_SEPARATOR, layerName, type NewZone } from '#contract/farming/map/land-zone.ts';
import { sumBy } from '#contract/money.ts';
import { refuseFile } from './read-map-file.ts';

export const LONGEST_NAME = 200;
const LONGEST_TEXT = 4000;

export interface ImportFeature extends NewZone {
  /** The number and the name of its placemark, which its other pieces share. */
  group: number;
  baseName: string;
}

const STYLE_ORDER = {
  line: ['LineStyle', 'PolyStyle', 'IconStyle'],
  point: ['IconStyle', 'LabelStyle', 'LineStyle'],
  zone: ['PolyStyle', 'LineStyle'],
};

const all = (parent: Element | Document, name: string) => [...parent.getElementsByTagNameNS('*', name)];

function child(parent: Element | undefined, name: string): Element | undefined {
  for (let next = parent?.firstElementChild; next; next = next.nextElementSibling)
    if (next.localName === name) return next;
  return undefined;
}

const textOf = (parent: Element | undefined, name: string) => child(parent, name)?.textContent.trim() ?? '';

/** KML always writes the longitude first. A walked track has an element for each point, with blanks in it. */
function pointsIn(element: Element): Point[] {
  const points: Point[] = [];
  const walked = all(element, 'coord').map(({ textContent }) => textContent.trim().split(/\s+/));
  const drawn = all(element, 'coordinates')[0]?.textContent.trim().split(/\s+/) ?? [];
  for (const numbers of walked.length > 0 ? walked : drawn.map((tuple) => tuple.split(','))) {
    const [lng = Number.NaN, lat = Number.NaN] = numbers.map(Number.parseFloat);
    const last = points.at(-1);
    if (isOnEarth({ lat, lng }) && (last?.lat !== lat || last.lng !== lng)) points.push({ lat, lng });
  }
  return points;
}

function ringsOf(polygon: Element): Geometry {
  const rings = (side: string) =>
    all(polygon, side)
      .flatMap((boundary) => all(boundary, 'LinearRing'))
      .map((ring) => closeRing(pointsIn(ring)))
      .filter((ring) => ring.length >= 4);
  const [outer] = rings('outerBoundaryIs');
  return outer ? [outer, ...rings('innerBoundaryIs')] : [];
}

/** A placemark's own style, else the shared one that it names, directly or through a style map. */
function styleOf(element: Element | undefined, shared: Map<string, Element>, hops = 0): Element | undefined {
  if (!element || element.localName === 'Style') return element;
  if (hops > 4) return undefined;
  const pair = element.localName === 'StyleMap' && all(element, 'Pair').find((one) => textOf(one, 'key') === 'normal');
  const holder = pair || element;
  return (
    child(holder, 'Style') ?? styleOf(shared.get(textOf(holder, 'styleUrl').replace(/^.*#/, '')), shared, hops + 1)
  );
}

/** KML writes alpha, blue, green, red. The map sets its own opacity. */
function colorOf(style: Element | undefined, kind: NewZone['kind']): string | undefined {
  const written = STYLE_ORDER[kind]
    .map((name) => textOf(child(style, name), 'color'))
    .find((text) => /^[\da-f]{8}$/i.test(text));
  return written?.replace(/..(..)(..)(..)/, '#$3$2$1');
}

function layerOf(placemark: Element): string {
  const names = [];
  for (let parent = placemark.parentElement; parent; parent = parent.parentElement) {
    if (parent.localName === 'Folder') names.unshift(textOf(parent, 'name'));
  }
  return names.filter(Boolean).join(FOLDER_SEPARATOR).slice(0, LONGEST_TEXT);
}

/** Globes and GIS programs write a description as a table in HTML. */
function notesOf(placemark: Element): string {
  return textOf(placemark, 'description')
    .replaceAll(/<\/?[a-z!][^<>]*>/gi, ' ')
    .replaceAll(/[ \t]+/g, ' ')
    .trim()
    .slice(0, LONGEST_TEXT);
}

/** All that a placemark may draw. A ring belongs to its polygon, unless it stands alone. */
function shapesIn(placemark: Element) {
  const loneRings = all(placemark, 'LinearRing').filter((ring) => !ring.closest('Polygon'));
  return {
    polygons: all(placemark, 'Polygon'),
    lines: [...all(placemark, 'LineString'), ...all(placemark, 'Track'), ...loneRings],
    others: [...all(placemark, 'Point'), ...all(placemark, 'Model')],
  };
}

interface Read {
  features: ImportFeature[];
  /** How many of the placemark's shapes are in none of them. */
  unread: number;
}

function featuresOf(placemark: Element, group: number, shared: Map<string, Element>): Read {
  const baseName = textOf(placemark, 'name').slice(0, LONGEST_NAME - 10) || `Feature ${group + 1}`;
  const [layer, notes, style] = [layerOf(placemark), notesOf(placemark), styleOf(placemark, shared)];
  // Our own export names each area's use.
  const stated = textOf(
    all(placemark, 'Data').find((data) => data.getAttribute('name') === 'use'),
    'value',
  );
  const useType = landUse(stated).key === stated ? stated : guessUse(baseName, layerName(layer), layer, notes);

  function feature(kind: NewZone['kind'], geometry: Geometry, name = baseName): ImportFeature {
    // An area of a known use takes that use's colour, so that the legend holds.
    const color = kind === 'zone' && useType !== 'other' ? undefined : colorOf(style, kind);
    const areaSqm = kind === 'zone' ? zoneAreaSqm(geometry) : 0;
    return { kind, name, baseName, group, layer, notes, useType, geometry, areaSqm, color };
  }

  const { polygons, lines, others } = shapesIn(placemark);
  const areas = polygons.map(ringsOf).filter((rings) => rings.length > 0);
  const paths = lines
    .map((line) => (line.localName === 'LinearRing' ? closeRing(pointsIn(line)) : pointsIn(line)))
    .filter((path) => path.length >= 2);
  const points = others.flatMap((point) => pointsIn(point).slice(0, 1));
  const read = areas.length + paths.length + points.length;
  const features = [
    ...areas.map((rings, index) => feature('zone', rings, areas.length > 1 ? `${baseName} (${index + 1})` : baseName)),
    ...(paths.length > 0 ? [feature('line', paths)] : []),
    // A point beside a shape only anchors its label.
    ...(areas.length + paths.length > 0 ? [] : points.map((point) => feature('point', [[point]]))),
  ];
  return { features, unread: polygons.length + lines.length + others.length - read };
}

export function parseKml(text: string): Read {
  const kml = new DOMParser().parseFromString(text.trimStart(), 'application/xml');
  if (all(kml, 'parsererror').length > 0) refuseFile('This file is not valid KML.', 'Faili hili si KML halali.');
  const shared = new Map(
    [...all(kml, 'Style'), ...all(kml, 'StyleMap')].filter(({ id }) => id).map((style) => [style.id, style]),
  );
  const placemarks = all(kml, 'Placemark').map((placemark, group) => featuresOf(placemark, group, shared));
  const features = placemarks.flatMap((placemark) => placemark.features);
  return features.length > 0
    ? { features, unread: sumBy(placemarks, ({ unread }) => unread) }
    : refuseFile(
        'No areas, lines or points were found in this file.',
        'Hakuna maeneo, mistari wala nukta kwenye faili hili.',
      );
}
