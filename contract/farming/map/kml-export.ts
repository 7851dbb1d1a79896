/*
 * Writes a farm's boundary and its zones as the text of one KML document. `buildKml` puts the
 * boundary first, then areas in a folder for each use, then lines and points in a folder for each
 * layer. Each zone passes through `placemark`, which picks the body by the zone's kind. The small
 * tag helpers only join strings, so names and notes must go through `escaped` before they reach
 * `tag`.
 */
import { closeRing, type Geometry, type Point, SQM_PER_ACRE } from './geometry.ts';
import { landUse, USE_TYPES } from './land-use.ts';
import { isArea, isParcel, type NewZone, zoneColor } from './land-zone.ts';

export const KML_TYPE = 'application/vnd.google-earth.kml+xml';

/**
 * One pass over the text, so the ampersand of a new "&#60;" is not escaped again. Quotes stay as
 * they are: the result suits text between tags, not an attribute.
 */
const escaped = (text: string) => text.replaceAll(/[&<>\n\r]/g, (sign) => `&#${sign.charCodeAt(0)};`);
const tag = (name: string, ...content: (string | number)[]) => `<${name}>${content.join('')}</${name}>`;
const named = (name: string) => tag('name', escaped(name));
const folder = (name: string, placemarks: string[]) => tag('Folder', named(name), placemarks.join(''));
/**
 * KML wants longitude before latitude, the reverse of `pointText`.
 */
const coordinates = (points: Point[]) => tag('coordinates', points.map(({ lat, lng }) => `${lng},${lat}`).join(' '));

/** KML writes alpha, blue, green, red. */
function color(zone: NewZone, alpha = 'ff'): string {
  // Only six hex digits can be reordered below, so a colour such as "#fff" or "red" gives way to
  // that of the use.
  const shown = /^#[\da-f]{6}$/i.test(zoneColor(zone)) ? zoneColor(zone) : landUse(zone.useType).color;
  // "#e0b84a" with alpha "ff" becomes "ff4ab8e0".
  return tag('color', alpha, shown.replace(/#(..)(..)(..)/, '$3$2$1'));
}

function polygon(rings: Geometry): string {
  // The first ring is the outline and the others are holes. `closeRing` is there because a
  // LinearRing must end on its first point.
  const boundary = (ring: Point[], index: number) =>
    tag(index === 0 ? 'outerBoundaryIs' : 'innerBoundaryIs', tag('LinearRing', coordinates(closeRing(ring))));
  return tag('Polygon', ...rings.map(boundary));
}

function areaBody(zone: NewZone): string {
  const { useType, areaSqm = 0, geometry } = zone;
  const data = { use: escaped(useType), area_m2: Math.round(areaSqm), area_acres: (areaSqm / SQM_PER_ACRE).toFixed(2) };
  // A parcel is filled at about 13% and other areas at 40%, so that land use drawn under a parcel
  // still shows.
  const fill = tag('PolyStyle', color(zone, isParcel(zone) ? '22' : '66'));
  return [
    tag('Style', tag('LineStyle', color(zone), tag('width', 1.5)), fill),
    tag(
      'ExtendedData',
      ...Object.entries(data).map(([key, value]) => `<Data name="${key}">${tag('value', value)}</Data>`),
    ),
    polygon(geometry),
  ].join('');
}

function lineBody(zone: NewZone): string {
  const paths = zone.geometry.map((path) => tag('LineString', tag('tessellate', 1), coordinates(path)));
  const style = tag('Style', tag('LineStyle', color(zone), tag('width', 2)));
  // A Placemark holds one geometry, so several paths need a MultiGeometry around them.
  return style + (paths.length > 1 ? tag('MultiGeometry', ...paths) : paths.join(''));
}

function pointBody(zone: NewZone): string {
  return tag('Style', tag('IconStyle', color(zone))) + tag('Point', coordinates(zone.geometry[0] ?? []));
}

function placemark(zone: NewZone): string {
  const body = { zone: areaBody, line: lineBody, point: pointBody }[zone.kind](zone);
  return tag('Placemark', named(zone.name), zone.notes ? tag('description', escaped(zone.notes)) : '', body);
}

function boundaryFolder(farmName: string, ring: Point[]): string {
  const outline = tag('LineStyle', tag('color', 'ff00b3ff'), tag('width', 2.5));
  const style = tag('Style', outline, tag('PolyStyle', tag('fill', 0)));
  return folder('Farm boundary', [tag('Placemark', named(`${farmName} — boundary`), style, polygon([ring]))]);
}

export function buildKml({ name, geoPolygon = [] }: { name: string; geoPolygon?: Point[] }, zones: readonly NewZone[]) {
  // Grouping by the key from `landUse` puts an unknown use under "other". By its raw `useType` it
  // would match no entry of `USE_TYPES` below and drop out of the export.
  const byUse = Map.groupBy(zones.filter(isArea), ({ useType }) => landUse(useType).key);
  const references = zones.filter((zone) => !isArea(zone));
  const byLayer = Map.groupBy(references, ({ layer }) => layer || 'Reference');
  const folderOf = (title: string, members: NewZone[] | undefined) =>
    members ? folder(title, members.map(placemark)) : [];
  return [
    '<?xml version="1.0" encoding="UTF-8"?>',
    '<kml xmlns="http://www.opengis.net/kml/2.2"><Document>',
    named(name),
    ...(geoPolygon.length >= 3 ? [boundaryFolder(name, geoPolygon)] : []),
    ...USE_TYPES.flatMap(({ key, english }) => folderOf(english, byUse.get(key))),
    ...[...byLayer.keys()].toSorted().flatMap((layer) => folderOf(layer, byLayer.get(layer))),
    '</Document></kml>',
  ].join('\n');
}

export function kmlFileName(farmName: string): string {
  // "Shamba la Juma (2)" loses its brackets here and ends as "Shamba-la-Juma-2-map.kml".
  const plain = (farmName || 'farm').replaceAll(/[^\w -]/g, '').trim();
  return `${plain.replaceAll(/\s+/g, '-')}-map.kml`;
}
