import { render } from 'preact';
import { useUniqueId } from '../use-unique-id.ts';
import { areaPath, smoothPath, sparkPoints } from './smooth-path.ts';

interface SparklineProps {
  /** Real figures, oldest first. A flat or one-value series draws nothing. */
  series: readonly number[];
  /** The surrounding tone unless said. */
  color?: string;
}

export function Sparkline({ series, color = 'var(--tone, var(--accent))' }: SparklineProps) {
  const gradientId = `vxsp-${useUniqueId()}`;
  const points = sparkPoints(series);
  const latest = points.at(-1);
  if (!latest) return null;

  // Strokes do not stretch with the box, so the dot is a stroke of no length and stays round.
  const stroke = {
    stroke: color,
    fill: 'none',
    'stroke-linecap': 'round',
    'vector-effect': 'non-scaling-stroke',
  } as const;
  return (
    <svg
      width="100%"
      height="36"
      viewBox="0 0 200 36"
      preserveAspectRatio="none"
      display="block"
      overflow="visible"
      aria-hidden="true"
    >
      <linearGradient id={gradientId} x1="0" y1="0" x2="0" y2="1">
        <stop offset="0" stop-color={color} stop-opacity="0.28" />
        <stop offset="1" stop-color={color} stop-opacity="0" />
      </linearGradient>
      <path d={areaPath(points, 36)} fill={`url(#${gradientId})`} />
      <path d={smoothPath(points)} stroke-width="2" stroke-linejoin="round" {...stroke} />
      <path d={`${smoothPath([latest])} h0`} stroke-width="5" {...stroke} />
    </svg>
  );
}

function spark(host: Element | null | undefined, series: readonly number[] | null | undefined, color: string) {
  if (host) render(<Sparkline series={series ?? []} color={color} />, host);
}

Object.assign(globalThis, { VexlaKPI: { spark } });
