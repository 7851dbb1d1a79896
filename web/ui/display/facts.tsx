import type { ComponentChildren } from 'preact';
import { classNames } from '../class-names.ts';
import { orDash, present, type OptionalItems } from '../present.ts';
import type { Tone } from '../theme/tone.ts';
import './facts.css';

export interface Fact {
  label: string;
  /** A missing value is shown as a dash. */
  value: ComponentChildren;
  tone?: Tone;
  /** A total. */
  strong?: boolean;
  /** Takes the grid's whole width, as notes do. */
  wide?: boolean;
}

interface FactsProps {
  facts: OptionalItems<Fact>;
  /** `grid` puts each label above its value; `rows` puts it at the left, as in a block of totals. */
  layout?: 'grid' | 'rows';
}

export function Facts({ facts, layout = 'grid' }: FactsProps) {
  return (
    <dl class={`facts facts-${layout}`}>
      {present(facts).map(({ label, value, tone, strong, wide }) => (
        <div class={classNames('fact', strong && 'fact-strong', wide && 'fact-wide')}>
          <dt>{label}</dt>
          <dd data-tone={tone}>{orDash(value)}</dd>
        </div>
      ))}
    </dl>
  );
}
