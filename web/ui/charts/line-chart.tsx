/*
 * Draws each series as a curve with one dot and, if asked, a fading fill. The frame takes the
 * values of all series as its extent and hands back a plot, whose x and y turn an index and a
 * value into a position.
 */
import { useUniqueId } from '../use-unique-id.ts';
import { ChartFrame, type ChartProps, type Plot } from './chart-frame.tsx';
import { seriesColor } from './chart-scale.ts';
import { areaPath, flowingPath } from './smooth-path.ts';

function Line({
  values,
  color,
  filled,
  plot,
}: {
  values: readonly number[];
  color: string;
  filled: boolean;
  plot: Plot;
}) {
  // A url(#id) fill is looked up across the whole document, so lines sharing an id could take each
  // other's color.
  const gradientId = useUniqueId();
  const points = values.map((value, index) => ({ x: plot.x(index), y: plot.y(value) }));
  // With no active index the dot marks the last point; an empty series has none.
  const marked = points[plot.active ?? points.length - 1];
  return (
    <g>
      <linearGradient id={gradientId} x1="0" y1="0" x2="0" y2="1">
        <stop offset="0" stop-color={color} stop-opacity="0.18" />
        <stop offset="1" stop-color={color} stop-opacity="0" />
      </linearGradient>
      {filled && <path d={areaPath(points, plot.y(0), flowingPath)} fill={`url(#${gradientId})`} />}
      <path class="chart-line" d={flowingPath(points)} stroke={color} />
      {marked && <circle class="chart-point" cx={marked.x} cy={marked.y} r="4" fill={color} />}
    </g>
  );
}

/** `area` shades the space under each line. */
export function LineChart({ area = true, ...chart }: ChartProps & { area?: boolean }) {
  return (
    <ChartFrame {...chart} extent={chart.series.flatMap((one) => one.values)}>
      {(plot) =>
        chart.series.map((one, place) => (
          <Line values={one.values} color={seriesColor(one, place)} filled={area} plot={plot} />
        ))
      }
    </ChartFrame>
  );
}
