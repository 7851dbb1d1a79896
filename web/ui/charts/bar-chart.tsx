/*
 * Turns each value into a bar with a start and an end, and draws the bars inside `ChartFrame`,
 * whose axis is told to reach each end.
 */
import { sumBy } from '#contract/money.ts';
import { ChartFrame, type ChartProps, type Plot } from './chart-frame.tsx';
import { seriesColor } from './chart-scale.ts';

const WIDEST_BAR = 28;

/** The series stand side by side, or with `stacked` on top of one another. */
export function BarChart({ stacked, ...chart }: ChartProps & { stacked?: boolean }) {
  const { series } = chart;
  const bars = series.flatMap((one, place) =>
    one.values.map((value, index) => {
      const beneath = stacked ? series.slice(0, place).map((other) => other.values[index] ?? 0) : [];
      // Only values of the same sign lie beneath a bar: with 5, -2 and 3 at one label, the third
      // runs from 5 to 8.
      const from = sumBy(beneath, (other) => (other * value > 0 ? other : 0));
      return { index, lane: stacked ? 0 : place, from, to: from + value, color: seriesColor(one, place) };
    }),
  );

  function drawBars({ x, y, step }: Plot) {
    const lanes = stacked ? 1 : series.length;
    // The lanes share 70% of a step: two series at a step of 60 get 21 each, and at 100 the limit
    // of 28 applies.
    const laneWidth = Math.min(WIDEST_BAR, (step * 0.7) / lanes);
    return bars.map(({ index, lane, from, to, color }) => (
      <rect
        x={x(index) + (lane - lanes / 2 + 0.08) * laneWidth}
        y={Math.min(y(from), y(to))}
        width={laneWidth * 0.84}
        height={Math.abs(y(from) - y(to))}
        rx={stacked ? 1 : 3}
        fill={color}
      />
    ));
  }

  return (
    <ChartFrame {...chart} banded extent={bars.map((bar) => bar.to)}>
      {drawBars}
    </ChartFrame>
  );
}
