/*
 * Turns a surveyed ring into the fields that a farm record keeps: a thinned, closed polygon, its
 * centre, and its area in square metres and acres. `surveyedBoundary` measures the ring, takes the
 * shape from `surveyedLand` and adds the perimeter, the vertex count and the notes.
 */
import { roundMoney as toHundredths } from '../../money.ts';
import type { Farm } from '../manage/farm-records.ts';
import { centroid, closeRing, pathLengthM, type Point, simplifyToMax, SQM_PER_ACRE, zoneAreaSqm } from './geometry.ts';

/** What a plot keeps of a survey: the area as it was measured, and a thinned copy of the ring. */
export function surveyedLand(ring: Point[], measuredSqm: number) {
  const geoPolygon = closeRing(simplifyToMax(ring));
  const centre = centroid(geoPolygon);
  // Comes from the caller, since thinning the ring can change its area.
  const areaSqm = Math.round(measuredSqm);
  const areaAcres = areaSqm / SQM_PER_ACRE;
  return {
    geoPolygon,
    areaSqm,
    areaAcres,
    sizeAcres: toHundredths(areaAcres),
    gpsLat: centre?.lat,
    gpsLng: centre?.lng,
  };
}

export function surveyedBoundary(
  ring: Point[],
  { notes, updateSize }: { notes: string; updateSize: boolean },
): Partial<Farm> {
  // `sizeAcres` is kept out of the shape: it reaches the farm only as `totalSize`, and a size that
  // rounds to 0 leaves that field out.
  const { sizeAcres, ...shape } = surveyedLand(ring, zoneAreaSqm([ring]));
  return {
    ...shape,
    ...(updateSize && sizeAcres > 0 && { totalSize: sizeAcres }),
    boundaryPerimeterM: Math.round(pathLengthM(ring)),
    boundaryVertices: ring.length - 1,
    mapNotes: notes.slice(0, 4000),
  };
}
