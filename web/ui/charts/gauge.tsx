import type { Tone } from '../theme/tone.ts';
import './charts.css';

const HALF_CIRCLE = 'M16,88 A64,64 0 0 1 144,88';

function toneOf(share: number) {
  if (share < 0.5) return 'danger';
  return share < 0.8 ? 'warning' : 'success';
}

interface GaugeProps {
  value: number;
  max?: number;
  label: string;
  decimals?: number;
  /** For a figure with thresholds of its own. */
  tone?: Tone;
}

/** A percentage on a half circle: red under half of `max`, amber under four fifths, else green. */
export function Gauge({ value, max = 100, label, decimals = 0, tone }: GaugeProps) {
  const share = Math.min(value / max, 1);
  const text = `${value.toFixed(decimals)}%`;
  return (
    <svg
      class="gauge"
      viewBox="0 0 160 112"
      data-tone={tone ?? toneOf(share)}
      role="img"
      aria-label={`${label}: ${text}`}
    >
      <path class="gauge-track" d={HALF_CIRCLE} />
      {share > 0 && <path class="gauge-value" d={HALF_CIRCLE} pathLength={1} stroke-dasharray={`${share} 2`} />}
      <text class="chart-figure" x="80" y="78" font-size="24">
        {text}
      </text>
      <text class="chart-caption" x="80" y="92">
        {label}
      </text>
      <text class="chart-caption" x="16" y="108">
        0%
      </text>
      <text class="chart-caption" x="144" y="108">
        {max}%
      </text>
    </svg>
  );
}
