/*
 * Draws a checkbox or a switch that shows a click at once, even while its save is under way.
 * `chosen` holds the clicked state over the bound value, and undefined means that the bound value
 * is shown. It is cleared when that value changes or the save answers false.
 */
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { classNames } from '../class-names.ts';
import { FieldFrame } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { useControl, type FieldProps } from './use-control.ts';
import './choice.css';

/**
 * With `required`, the box must be ticked, since `useControl` counts false as empty.
 */
type TickProps = FieldProps &
  Binding<boolean> & {
    /** A label with links or emphasis, in place of `label`. */
    children?: ComponentChildren;
  };

function Tick(props: TickProps & { role?: 'switch' }) {
  const control = useControl(props);
  const chosen = useSignal<boolean | undefined>(undefined);
  useLayoutEffect(() => {
    chosen.value = undefined;
  }, [control.value]);

  /** A tick that is saved at once goes back when its save answers false. */
  async function choose(next: boolean) {
    chosen.value = next;
    // Only an exact false takes the tick back. An `onChange` that returns nothing leaves the
    // clicked state in place.
    if ((await control.set(next)) === false) chosen.value = undefined;
  }

  const text = props.children ?? props.label;
  // The text goes in the `label` beside the box, where a click on it also ticks, so the frame gets
  // none. `useControl` was given the untouched props, so its message for a required field can
  // still name the label.
  const frame = {
    ...props,
    label: undefined,
    class: classNames('tick-field', props.role && 'is-switch', props.class),
  };
  return (
    <FieldFrame of={frame} control={control}>
      <label class="tick">
        <input
          {...control.attributes}
          type="checkbox"
          role={props.role}
          checked={chosen.value ?? control.value}
          onChange={(event) => choose(event.currentTarget.checked)}
        />
        {text && <span>{text}</span>}
      </label>
    </FieldFrame>
  );
}

export function CheckboxField(props: TickProps) {
  return <Tick {...props} />;
}

export function SwitchField(props: TickProps) {
  return <Tick {...props} role="switch" />;
}
