import type { ComponentChildren } from 'preact';
import { classNames } from '../class-names.ts';
import { FieldFrame } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { useControl, type FieldProps } from './use-control.ts';
import './choice.css';

type TickProps = FieldProps &
  Binding<boolean> & {
    /** A label with links or emphasis, in place of `label`. */
    children?: ComponentChildren;
  };

function Tick(props: TickProps & { role?: 'switch' }) {
  const control = useControl(props);
  const text = props.children ?? props.label;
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
          checked={control.value}
          onChange={(event) => control.set(event.currentTarget.checked)}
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
