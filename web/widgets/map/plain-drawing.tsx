/*
 * Draws features as a plain SVG. `projectionOf` fits all their points into a picture 1000 units
 * wide and returns its height with a function that places a point. `PlainDrawing` then turns each
 * feature into a circle or a path.
 */
import { boundsOf, type Point } from '#contract/farming/map/geometry.ts';
import { clamp } from '#contract/numbers.ts';
import type { MapFeature } from './map-features.ts';

const WIDTH = 1000;
const MARGIN = 20;

function projectionOf(points: Point[]) {
  const { south, north, west, east } = boundsOf(points);
  // A degree of longitude shrinks away from the equator; at 60° it covers half the distance of a
  // degree of latitude.
  const squeeze = Math.cos((((south + north) / 2) * Math.PI) / 180);
  // The tiny floor prevents a division by zero when all points share a latitude or longitude.
  const [across, down] = [Math.max(1e-9, (east - west) * squeeze), Math.max(1e-9, north - south)];
  const height = clamp((WIDTH * down) / across, 200, 1400);
  // The tighter direction decides. An extent of 0.02 by 0.01 gives a height of 500 and scales of
  // 48000 and 46000, so 46000 is used.
  const scale = Math.min((WIDTH - 2 * MARGIN) / across, (height - 2 * MARGIN) / down);
  const place = ({ lat, lng }: Point) =>
    [(lng - west) * squeeze, north - lat].map((distance) => (distance * scale + MARGIN).toFixed(1));
  return { height: Math.round(height), place };
}

/** The features to scale, with nothing under them. It needs no library. */
export function PlainDrawing({ label, features }: { label: string; features: readonly MapFeature[] }) {
  const { height, place } = projectionOf(features.flatMap(({ geometry }) => geometry.flat()));

  function shape({ id, kind, geometry, color, style }: MapFeature) {
    if (kind === 'point') {
      const [cx, cy] = geometry[0]?.map(place)[0] ?? [];
      return <circle key={id} cx={cx} cy={cy} r={4} fill={color} stroke="#fff" />;
    }
    const d = geometry.map(
      (path) => `M${path.map((point) => place(point).join(' ')).join('L')}${kind === 'area' ? 'Z' : ''}`,
    );
    const fill = kind === 'area' && style.fill !== false ? color : 'none';
    return <path key={id} d={d.join('')} stroke={color} stroke-dasharray={style.dashArray} fill={fill} />;
  }

  return (
    <svg class="map-drawing" role="img" aria-label={label} viewBox={`0 0 ${WIDTH} ${height}`}>
      <g fill-opacity={0.35} fill-rule="evenodd" stroke-width={2}>
        {features.map(shape)}
      </g>
    </svg>
  );
}
