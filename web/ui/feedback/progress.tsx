import type { ComponentChildren } from 'preact';
import { clamp } from '#contract/numbers.ts';
import type { Tone } from '../theme/tone.ts';
import './progress.css';

interface ProgressProps {
  label: string;
  /** Left out while the length of the work is unknown. */
  value?: number;
  max?: number;
  tone?: Tone;
  /** In place of the tone, for a bar that stands for something with a colour of its own. */
  color?: string;
  /** Shown at the right above the bar, with the label at the left. Without it the label is only spoken. */
  detail?: ComponentChildren;
}

export function Progress({ label, value, max = 100, tone = 'accent', color, detail }: ProgressProps) {
  const share = value && max > 0 ? clamp(value / max, 0, 1) : 0;
  const percent = value === undefined ? undefined : Math.round(share * 100);
  return (
    <div class="progress" data-tone={tone}>
      {detail !== undefined && (
        <div class="progress-caption">
          <span class="truncate">{label}</span>
          <span class="figure muted">{detail}</span>
        </div>
      )}
      <div
        class="progress-track"
        role="progressbar"
        aria-label={label}
        aria-valuenow={percent}
        aria-valuetext={percent === undefined ? label : undefined}
      >
        <div
          class="progress-fill"
          style={percent === undefined ? undefined : { width: `${share * 100}%`, background: color }}
        />
      </div>
    </div>
  );
}
