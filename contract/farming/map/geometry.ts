/** In decimal degrees on WGS 84. */
export interface Point {
  lat: number;
  lng: number;
}

/** An area's outer ring and then its holes; a line's paths; or one list with one point. */
export type Geometry = Point[][];

export const SQM_PER_ACRE = 4046.8564224;

const SEMI_MAJOR_AXIS = 6_378_137;
const FLATTENING = 1 / 298.257223563;
/**
 * The square of the ellipsoid's eccentricity, about 0.00669. The surveyed area and the UTM series
 * both build on it.
 */
const E2 = FLATTENING * (2 - FLATTENING);
const RADIANS = Math.PI / 180;

/** The farm's records travel whole with every save, so they keep only a thinned copy of a surveyed ring. */
const MOST_STORED_POINTS = 250;

export const isOnEarth = ({ lat, lng }: Point) => Math.abs(lat) <= 90 && Math.abs(lng) <= 180;

/**
 * Measures each pair of neighbours, so n points give n − 1 edges. The last point is not joined to
 * the first: a ring must come in closed. No point, or a single one, gives 0.
 */
function sumOverEdges(points: readonly Point[], measure: (from: Point, to: Point) => number): number {
  return points.reduce((sum, to, index) => (index === 0 ? 0 : sum + measure(points[index - 1] ?? to, to)), 0);
}

export function meanPoint(points: readonly Point[]): Point | undefined {
  if (points.length === 0) return undefined;
  const mean = (axis: keyof Point) => points.reduce((sum, point) => sum + point[axis], 0) / points.length;
  return { lat: mean('lat'), lng: mean('lng') };
}

/**
 * Ends within `tolerance` degrees on both axes count as closed and are left as they are, not
 * snapped together. Otherwise a copy of the first point is added. The result is a new array either
 * way.
 */
export function closeRing(points: readonly Point[], tolerance = 0): Point[] {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return [];
  const isClosed = Math.abs(first.lat - last.lat) <= tolerance && Math.abs(first.lng - last.lng) <= tolerance;
  return isClosed ? [...points] : [...points, { ...first }];
}

/** The mean of the corners, each counted once. */
export const centroid = (ring: readonly Point[]) => meanPoint(closeRing(ring).slice(0, -1));

/**
 * With no points the box stays inside out: south is Infinity and north is -Infinity.
 */
export function boundsOf(points: readonly Point[]) {
  const box = { south: Infinity, north: -Infinity, west: Infinity, east: -Infinity };
  for (const { lat, lng } of points) {
    box.south = Math.min(box.south, lat);
    box.north = Math.max(box.north, lat);
    box.west = Math.min(box.west, lng);
    box.east = Math.max(box.east, lng);
  }
  return box;
}

/**
 * The shoelace formula, in square degrees. A closed triangle already has four points, so fewer
 * enclose nothing. `Math.abs` makes the direction of the ring irrelevant.
 */
function squareDegrees(ring: readonly Point[]): number {
  const [origin] = ring;
  if (!origin || ring.length < 4) return 0;
  // Taking the first corner as origin multiplies small differences instead of whole coordinates,
  // whose nearly equal products would lose digits when subtracted.
  const cross = (from: Point, to: Point) =>
    (from.lng - origin.lng) * (to.lat - origin.lat) - (to.lng - origin.lng) * (from.lat - origin.lat);
  return Math.abs(sumOverEdges(ring, cross)) / 2;
}

/** The quick measure of a typed or walked ring. Near the equator it gives about 0.6% more than `zoneAreaSqm`. */
export function planarAreaSqm(ring: readonly Point[]): number {
  // Degrees become metres at the ring's mean latitude. A ring 0.002° each way near 6.8° south
  // gives 0.000004 × 111,412.84 × cos 6.8008° × 111,132.92, about 49,178 m².
  return squareDegrees(ring) * 111_412.84 * Math.cos((meanPoint(ring)?.lat ?? 0) * RADIANS) * 111_132.92;
}

/** The measure of a surveyed area, on the plane that touches the ellipsoid there, less its holes. */
export function zoneAreaSqm([outer = [], ...holes]: Geometry): number {
  const latitude = (meanPoint(outer)?.lat ?? 0) * RADIANS;
  const squash = 1 - E2 * Math.sin(latitude) ** 2;
  // The lengths of one degree east and one degree north differ because the ellipsoid curves
  // differently across the meridian and along it.
  const metresEast = (RADIANS * SEMI_MAJOR_AXIS * Math.cos(latitude)) / Math.sqrt(squash);
  const metresNorth = (RADIANS * SEMI_MAJOR_AXIS * (1 - E2)) / squash ** 1.5;
  const degrees = holes.reduce((left, hole) => left - squareDegrees(hole), squareDegrees(outer));
  // Holes that together exceed the outer ring give 0, not a negative area.
  return Math.max(0, degrees) * metresEast * metresNorth;
}

export function distanceM(from: Point, to: Point, earthRadius = 6_371_000): number {
  const haversine = (degrees: number) => Math.sin((degrees * RADIANS) / 2) ** 2;
  const share =
    haversine(to.lat - from.lat) +
    Math.cos(from.lat * RADIANS) * Math.cos(to.lat * RADIANS) * haversine(to.lng - from.lng);
  // For points nearly opposite each other, rounding can lift the root just above 1, where
  // `Math.asin` would return NaN.
  return 2 * earthRadius * Math.asin(Math.min(1, Math.sqrt(share)));
}

export const pathLengthM = (path: readonly Point[]) =>
  sumOverEdges(path, (from, to) => distanceM(from, to, 6_371_008.8));

function pointInRing({ lat, lng }: Point, ring: readonly Point[]): boolean {
  return ring.reduce((isInside, from, index) => {
    // At index 0 this is the last point, so an open ring is closed here. In a closed ring that
    // edge has no length and changes nothing.
    const to = ring.at(index - 1) ?? from;
    // True when just one end lies above the point's latitude. A corner at exactly that latitude is
    // thus not counted twice, and a level edge never reaches the division by zero below.
    const spans = from.lat > lat !== to.lat > lat;
    const crosses = spans && lng < ((to.lng - from.lng) * (lat - from.lat)) / (to.lat - from.lat) + from.lng;
    return isInside !== crosses;
  }, false);
}

export function pointInZone(point: Point, [outer = [], ...holes]: Geometry): boolean {
  return pointInRing(point, outer) && !holes.some((hole) => pointInRing(point, hole));
}

type Metres = readonly [x: number, y: number];

function distanceToSegment([x, y]: Metres, [startX, startY]: Metres, [endX, endY]: Metres): number {
  const [dx, dy] = [endX - startX, endY - startY];
  // The nearest place on the segment, from 0 at its start to 1 at its end. A segment without
  // length gives 0 / 0, and `|| 0` turns that NaN into its start. `simplifyPath` needs this for a
  // closed ring, whose first segment starts and ends at one place.
  const along = Math.min(1, Math.max(0, ((x - startX) * dx + (y - startY) * dy) / (dx * dx + dy * dy) || 0));
  return Math.hypot(x - startX - along * dx, y - startY - along * dy);
}

/** A ring that crosses itself encloses no certain area: the loops of an eight take each other away. */
export function crossesItself(ring: readonly Point[]): boolean {
  const side = (from: Point, to: Point, point: Point) =>
    Math.sign((to.lng - from.lng) * (point.lat - from.lat) - (to.lat - from.lat) * (point.lng - from.lng));
  const edges = ring.slice(1).map((to, index) => [ring[index] ?? to, to] as const);
  // Neighbouring edges share a corner, so each edge is compared from two further on. The first and
  // last edges of a closed ring also meet, but a shared corner has side 0 and the product is then
  // not below 0: touching is no crossing. The work grows with the square of the number of points.
  return edges.some(([from, to], index) =>
    edges
      .slice(index + 2)
      .some(
        ([start, end]) =>
          side(from, to, start) * side(from, to, end) < 0 && side(start, end, from) * side(start, end, to) < 0,
      ),
  );
}

/** Douglas–Peucker, with a stack: a survey line may carry a vertex every few centimetres. */
function simplifyPath(path: Point[], toleranceM: number): Point[] {
  if (path.length <= 5) return path;
  const metresEast = 111_320 * Math.cos((path[0]?.lat ?? 0) * RADIANS);
  const projected = path.map(({ lat, lng }): Metres => [lng * metresEast, lat * 110_540]);
  const at = (index: number): Metres => projected[index] ?? [0, 0];
  // Both ends are kept from the start, so a closed ring stays closed.
  const kept = new Set([0, path.length - 1]);
  const segments: [start: number, end: number][] = [[0, path.length - 1]];

  for (let segment = segments.pop(); segment; segment = segments.pop()) {
    const [start, end] = segment;
    // Index 0 means that no point lies beyond the tolerance. It cannot be mistaken for a find,
    // since the scan begins at `start + 1`.
    let farthest = { index: 0, distance: toleranceM };
    for (let index = start + 1; index < end; index += 1) {
      const distance = distanceToSegment(at(index), at(start), at(end));
      if (distance > farthest.distance) farthest = { index, distance };
    }
    if (farthest.index === 0) continue;
    kept.add(farthest.index);
    segments.push([start, farthest.index], [farthest.index, end]);
  }
  // A closed ring needs four points, so a result with fewer is given up for the whole path.
  return kept.size < 4 ? path : path.filter((_point, index) => kept.has(index));
}

export function simplifyToMax(path: Point[], most = MOST_STORED_POINTS): Point[] {
  let thinned = path;
  // The tolerance doubles from 5 cm, and each round thins the result of the one before, for at
  // most 17 rounds.
  for (let tolerance = 0.05; thinned.length > most && tolerance < 5000; tolerance *= 2) {
    thinned = simplifyPath(thinned, tolerance);
  }
  if (thinned.length <= most) return thinned;
  // A nearly straight path comes back from `simplifyPath` whole.
  const step = Math.ceil(thinned.length / (most - 1));
  // Dividing by `most - 1` leaves room for the last point, which is kept to hold a ring closed.
  // With 600 points and a limit of 250 the step is 3: 200 points and the last make 201.
  return thinned.filter((_point, index) => index % step === 0 || index === thinned.length - 1);
}

/**
 * Metres along the meridian from the equator to a latitude in radians, negative in the south.
 */
function meridianArcM(latitude: number): number {
  const [e4, e6] = [E2 ** 2, E2 ** 3];
  return (
    SEMI_MAJOR_AXIS *
    ((1 - E2 / 4 - (3 * e4) / 64 - (5 * e6) / 256) * latitude -
      ((3 * E2) / 8 + (3 * e4) / 32 + (45 * e6) / 1024) * Math.sin(2 * latitude) +
      ((15 * e4) / 256 + (45 * e6) / 1024) * Math.sin(4 * latitude) -
      ((35 * e6) / 3072) * Math.sin(6 * latitude))
  );
}

/** Easting and northing, as surveyors quote them. The letters are those of the transverse Mercator series. */
export function toUtm({ lat, lng }: Point) {
  const zone = Math.floor((lng + 180) / 6) + 1;
  const latitude = lat * RADIANS;
  const secondE2 = E2 / (1 - E2);
  const N = SEMI_MAJOR_AXIS / Math.sqrt(1 - E2 * Math.sin(latitude) ** 2);
  const T = Math.tan(latitude) ** 2;
  const C = secondE2 * Math.cos(latitude) ** 2;
  // The middle of a zone is `zone * 6 - 183`, which is 39° for zone 37. A longitude of 37.701°
  // lies 1.299° west of it, so `A` is negative.
  const A = Math.cos(latitude) * (lng - (zone * 6 - 183)) * RADIANS;
  const east = A + ((1 - T + C) * A ** 3) / 6 + ((5 - 18 * T + T ** 2 + 72 * C - 58 * secondE2) * A ** 5) / 120;
  const north =
    A ** 2 / 2 +
    ((5 - T + 9 * C + 4 * C ** 2) * A ** 4) / 24 +
    ((61 - 58 * T + T ** 2 + 600 * C - 330 * secondE2) * A ** 6) / 720;
  // The 500,000 keeps eastings positive west of the zone's middle, and the 10,000,000 does the
  // same for northings south of the equator.
  return {
    zone,
    hemi: lat < 0 ? 'S' : 'N',
    e: 0.9996 * N * east + 500_000,
    n: 0.9996 * (meridianArcM(latitude) + N * Math.tan(latitude) * north) + (lat < 0 ? 10_000_000 : 0),
  };
}
