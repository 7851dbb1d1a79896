/*
 * Checks the map rules from typed coordinates through areas, thinning and names to the KML export.
 * The shared `ring` is parsed once, while the module loads, so a fault in `parsePolygonText` or
 * `closeRing` can also fail tests about other things. The zones come from `area`, whose defaults
 * each test overrides where it matters.
 */
import { expect, test } from 'vitest';
import { parsePolygonText, typedBoundary } from './coordinates.ts';
import { closeRing, crossesItself, simplifyToMax, toUtm, zoneAreaSqm } from './geometry.ts';
import { buildKml } from './kml-export.ts';
import { guessUse } from './land-use.ts';
import { landUseTotals, type NewZone, ownerOf } from './land-zone.ts';
import { surveyedBoundary } from './surveyed-land.ts';

/**
 * Sides of 0.002°, about 221 m. The four corners are typed open, and `closeRing` adds the fifth
 * point.
 */
const SQUARE = '-6.8, 37.7; -6.8, 37.702; -6.802, 37.702; -6.802, 37.7';
const ring = closeRing(parsePolygonText(SQUARE));
/**
 * The 100 m² is not the area of `ring`; the totals add up the stated value and never measure the
 * shape.
 */
const area = (fields: Partial<NewZone>): NewZone => ({
  kind: 'zone',
  name: 'A',
  useType: 'pasture',
  geometry: [ring],
  areaSqm: 100,
  ...fields,
});

// A third number without a letter, such as 510, is ignored. Lines that could be misread, with
// decimal commas or minutes, must give no point rather than a wrong one.
test.each([
  ['37.6592, -6.8271', [{ lat: -6.8271, lng: 37.6592 }]],
  ['6.8271° S, 37.6592 E', [{ lat: -6.8271, lng: 37.6592 }]],
  ['S 6.8271 E 37.6592', [{ lat: -6.8271, lng: 37.6592 }]],
  ['-6.8271,37.6592,510', [{ lat: -6.8271, lng: 37.6592 }]],
  ['-6,37', [{ lat: -6, lng: 37 }]],
  ['-6,82 37,65', []],
  [`6°49'37.6"S 37°39'33.1"E`, []],
  ['6 49 37.6 S, 37 39 33.1 E', []],
  ['S6 49.627 E37 39.550', []],
  ['-6.8', []],
  ['-6.8, 200', []],
])('the typed line %s', (line, points) => {
  expect(parsePolygonText(line)).toEqual(points);
});

// Swapping the last two corners turns the square into an eight. The triangle shows that edges
// meeting at the closing corner do not count as crossing.
test.each([
  [SQUARE, false],
  ['-6.8, 37.7; -6.8, 37.702; -6.802, 37.7; -6.802, 37.702', true],
  ['-6.8, 37.7; -6.8, 37.702; -6.802, 37.702', false],
])('whether %s crosses itself', (typed, crosses) => {
  expect(crossesItself(closeRing(parsePolygonText(typed)))).toBe(crosses);
});

test('a typed ring and a surveyed one are measured each in its own way', () => {
  expect(typedBoundary(SQUARE)?.areaSqm).toBe(49_178);
  expect(surveyedBoundary(ring, { notes: '', updateSize: true })).toMatchObject({
    areaSqm: 48_899,
    totalSize: 12.08,
    boundaryPerimeterM: 886,
  });
  // The easting is below 500,000 because 37.701° lies west of 39°, the middle of zone 37.
  const { e, n, ...zone } = toUtm({ lat: -6.801, lng: 37.701 });
  expect([zone, Math.round(e), Math.round(n)]).toEqual([{ zone: 37, hemi: 'S' }, 356_452, 9_248_057]);
  // A hole as large as its outline leaves nothing.
  expect(zoneAreaSqm([ring, ring])).toBe(0);
});

test('a dense ring is thinned and stays closed', () => {
  // 2999 / 478 is about 6.274, just short of a full turn of 6.283, so the circle does not overlap
  // itself before `closeRing` joins it.
  const dense = closeRing(
    Array.from({ length: 3000 }, (_, step) => ({ lat: Math.sin(step / 478) / 50, lng: Math.cos(step / 478) / 50 })),
  );
  const thinned = simplifyToMax(dense);
  expect(thinned.length).toBeLessThanOrEqual(250);
  expect(thinned.at(-1)).toEqual(thinned[0]);
});

test('names tell the use and the owner', () => {
  // "korongo" is also a word for water, but the banana pattern is tried first.
  const names = ['Banana strip (korongo la kati)', 'HQ test pond', 'cleared field', 'Ukanda'];
  expect(names.map((name) => guessUse(name))).toEqual(['banana', 'water', 'cleared', 'other']);
  expect(ownerOf(area({ name: 'Asha Juma – 14MVR/204518 – 4 ac' }))).toEqual({
    name: 'Asha Juma',
    inferred: false,
    cert: '14MVR/204518',
  });
  expect(ownerOf(area({ name: 'No plan – probably Juma (204519)? – 2 ac' }))).toEqual({
    name: 'Juma',
    inferred: true,
    cert: '204519',
  });
});

test('neither a parcel nor what a plan draws inside its zones is counted twice', () => {
  const loose = [area({}), area({ useType: 'parcel' })];
  expect(landUseTotals(loose)).toEqual([{ use: 'pasture', areaSqm: 100 }]);
  // One area in a "Land-use zones" folder makes the whole list a plan, so the pasture outside that
  // folder no longer counts.
  expect(landUseTotals([...loose, area({ useType: 'water', layer: 'Plan › Land-use zones' })])).toEqual([
    { use: 'water', areaSqm: 100 },
  ]);
});

test('an export keeps a zone of an unknown use, and escapes its name', () => {
  const kml = buildKml({ name: 'Kuu' }, [area({ name: 'A & <B>', useType: 'quarry' })]);
  expect(kml).toContain('<Folder><name>Other</name><Placemark><name>A &#38; &#60;B&#62;</name>');
});
