import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { NoChartData, Swatch } from './chart-frame.tsx';
import { seriesColor } from './chart-scale.ts';

export interface DonutSegment {
  label: string;
  value: number;
  color?: string;
}

interface DonutChartProps {
  /** What the chart shows, for screen readers. */
  label: string;
  /** Drawn clockwise from twelve o'clock. Those not above zero are left out. */
  segments: readonly DonutSegment[];
  /** What takes off the total, and so has no place in the ring. The legend names it. */
  deductions?: readonly DonutSegment[];
  /** Writes the total and the legend's values; shillings unless said. */
  format?: (value: number) => string;
  /** Only so many are drawn. The rest still count in the total, and leave a gap in the ring. */
  limit?: number;
  /** Decimals of the shares in the legend. */
  shareDecimals?: number;
  centerText?: string;
  centerLabel?: string;
  empty?: string;
}

const RING = { cx: 80, cy: 80, r: 70, pathLength: 100 };

export function DonutChart({
  label,
  segments,
  deductions = [],
  format = formatMoney,
  limit,
  shareDecimals = 0,
  centerText,
  centerLabel,
  empty,
}: DonutChartProps) {
  const parts = segments
    .map((segment, place) => ({ ...segment, color: seriesColor(segment, place) }))
    .filter((part) => part.value > 0);
  const total = sumBy(parts, (part) => part.value);
  if (total === 0) return <NoChartData text={empty} />;
  const share = (part: DonutSegment) => (part.value / total) * 100;
  const drawn = parts.slice(0, limit);
  const centre = centerText ?? format(total);

  return (
    <div class="donut" role="group" aria-label={label}>
      <svg width="160" height="160" viewBox="0 0 160 160">
        {drawn.map((part, place) => (
          <circle
            {...RING}
            class="donut-segment"
            stroke={part.color}
            stroke-dasharray={`${share(part)} ${100 - share(part)}`}
            stroke-dashoffset={-sumBy(parts.slice(0, place), share)}
          />
        ))}
        <text class="chart-figure" x="80" y="81" font-size={Math.min(18, 190 / centre.length)}>
          {centre}
        </text>
        <text class="chart-caption" x="80" y="97">
          {centerLabel ?? lang('TOTAL', 'JUMLA')}
        </text>
      </svg>
      <ul class="donut-legend plain-list">
        {drawn.map((part) => (
          <li class="chart-key">
            <Swatch color={part.color} />
            <span class="chart-key-name">{part.label}</span>
            <strong class="figure">{format(part.value)}</strong>
            <span class="donut-share figure">{share(part).toFixed(shareDecimals)}%</span>
          </li>
        ))}
        {deductions.map((part) => (
          <li class="chart-key">
            <span class="chart-key-name">{part.label}</span>
            <strong class="figure">{format(part.value)}</strong>
          </li>
        ))}
      </ul>
    </div>
  );
}
