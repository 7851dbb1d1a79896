/*
 * Puts a farm boundary into words and a small picture. The text helpers word its area and the
 * warning for a crossing edge, and the sketch closes the points into a ring, scales them into a
 * fixed box and numbers the corners in the order given.
 */
import { closedPolygon } from '#contract/farming/map/coordinates.ts';
import { boundsOf, type Point, SQM_PER_ACRE } from '#contract/farming/map/geometry.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import '../farm-map.css';

export function typedAreaText(areaSqm: number): string {
  const [metres, acres] = [formatNumber(areaSqm), (areaSqm / SQM_PER_ACRE).toFixed(3)];
  return lang(`${metres} sq m · ${acres} acres`, `m² ${metres} · ekari ${acres}`);
}

export const crossingText = () =>
  lang(
    'The boundary crosses itself, so its area is not right. Put the points in the order in which one walks the edge.',
    'Mpaka unajikata, kwa hiyo eneo lake si sahihi. Panga nukta kwa mfuatano wa kutembea mpakani.',
  );

/** The order and the rough shape of the corners: each axis has its own scale. */
export function BoundarySketch({ points }: { points: Point[] }) {
  const ring = closedPolygon(points);
  // A ring of fewer than three points encloses nothing, so no sketch is drawn.
  if (ring.length < 3) return null;
  const { south, north, west, east } = boundsOf(ring);
  // With no spread on an axis the division would be by zero, so such points sit in the middle, at
  // 0.5.
  const share = (value: number, least: number, most: number) => (most > least ? (value - least) / (most - least) : 0.5);
  // Corners keep a margin of 18 in the 320 by 180 box: west is x 18, east 302. Latitude is
  // subtracted because SVG counts y downwards, so north is y 18 and south 162.
  const corners = ring
    .slice(0, -1)
    .map(({ lat, lng }) => ({ x: 18 + share(lng, west, east) * 284, y: 162 - share(lat, south, north) * 144 }));
  return (
    <svg
      class="cfm-sketch"
      viewBox="0 0 320 180"
      role="img"
      aria-label={lang('Farm boundary shape from coordinates', 'Umbo la mpaka wa shamba kutokana na viwianishi')}
    >
      <polygon points={corners.map(({ x, y }) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ')} />
      {corners.map(({ x, y }, index) => (
        <>
          <circle cx={x} cy={y} r={3} />
          <text x={x + 6} y={y - 6}>
            {index + 1}
          </text>
        </>
      ))}
    </svg>
  );
}
