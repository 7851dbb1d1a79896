/*
 * Supplies the small inputs of the studio's panels: a labelled slider and a group of lettering
 * controls. A slider is either bound to a field, which it writes itself, or given a value and a
 * callback. LetteringControls uses the second way and keeps no state: each control reports just
 * the property it changes, and the caller must pass the updated lettering back in.
 */
import { Bold, CaseUpper, Italic, type LucideIcon } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import type { Binding } from '#ui/form/field.ts';
import type { SealLettering } from '../seal-spec.ts';

type SliderProps = Binding<number> & {
  label: string;
  range: readonly [min: number, max: number, step: number];
  format?: (value: number) => string;
};

export const asPercent = (share: number) => `${Math.round(share * 100)}%`;

export function Slider({ label, range: [min, max, step], format = String, ...binding }: SliderProps) {
  // A bound field takes precedence over a plain value.
  const value = binding.field ? binding.field.value : binding.value;

  function slide(next: number) {
    // The field is written before onChange runs, so a handler that reads it finds the new number.
    if (binding.field) binding.field.value = next;
    binding.onChange?.(next);
  }

  return (
    <label class="vxss-row">
      <span class="vxss-label">{label}</span>
      <input
        type="range"
        min={min}
        max={max}
        step={step}
        value={value}
        onInput={(event) => slide(event.currentTarget.valueAsNumber)}
      />
      <span class="vxss-num" aria-hidden="true">
        {format(value)}
      </span>
    </label>
  );
}

function Toggle({ icon, label, on, onToggle }: { icon: LucideIcon; label: string; on: boolean; onToggle: () => void }) {
  return <IconButton class="vxss-mini" size="small" icon={icon} label={label} aria-pressed={on} onClick={onToggle} />;
}

interface LetteringProps {
  lettering: SealLettering;
  onChange: (changes: Partial<SealLettering>) => void;
  /**
   * An arc gets no italic button, and its size stops at 30 instead of 48.
   */
  isArc?: boolean;
}

/** Weight, capitals, size and letter spacing of a row or an arc. */
export function LetteringControls({ lettering, onChange, isArc }: LetteringProps) {
  // Italic may be absent from a lettering, and the default keeps the button's pressed state a true
  // or false.
  const { bold, italic = false } = lettering;
  // Anything but 'upper' shows as off, and the button writes just 'upper' or 'none'.
  const isUpper = lettering.caps === 'upper';
  return (
    <div class="vxss-lettering">
      <span>
        <Toggle icon={Bold} label={lang('Bold', 'Nzito')} on={bold} onToggle={() => onChange({ bold: !bold })} />
        {!isArc && (
          <Toggle
            icon={Italic}
            label={lang('Italic', 'Mlazo')}
            on={italic}
            onToggle={() => onChange({ italic: !italic })}
          />
        )}
        <Toggle
          icon={CaseUpper}
          label={lang('Capitals', 'Herufi kubwa')}
          on={isUpper}
          onToggle={() => onChange({ caps: isUpper ? 'none' : 'upper' })}
        />
      </span>
      <Slider
        label={lang('Size', 'Ukubwa')}
        value={lettering.size}
        onChange={(size) => onChange({ size })}
        range={[8, isArc ? 30 : 48, 0.5]}
      />
      <Slider
        label={lang('Letter spacing', 'Nafasi ya herufi')}
        value={lettering.spacing}
        onChange={(spacing) => onChange({ spacing })}
        range={[0, 6, 0.1]}
      />
    </div>
  );
}
