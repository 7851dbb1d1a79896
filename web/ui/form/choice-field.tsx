/*
 * Draws a small set of options as native radio buttons or checkboxes, for one value or for
 * several. Both fields get their value from `useControl` and hand a shared list two functions: one
 * tells whether a value is chosen, the other reacts to a tick. The list holds no state of its own,
 * so what is ticked follows from the control's value at each render.
 */
import type { LucideIcon } from 'lucide-preact';
import { classNames } from '../class-names.ts';
import { FieldFrame, groupAttributes } from './field-frame.tsx';
import type { Binding } from './field.ts';
import type { Option, OptionValue } from './options/options.ts';
import { useControl, type FieldProps } from './use-control.ts';
import './choice.css';

type Choice<Value extends OptionValue> = Option<Value> & { icon?: LucideIcon; accent?: string };

interface ChoiceProps<Value extends OptionValue> extends FieldProps {
  /**
   * `NoInfer` keeps the options from widening `Value`, so the bound value decides it, and an
   * option that the binding cannot hold is a type error.
   */
  options: readonly (Choice<NoInfer<Value>> | NoInfer<Value>)[];
  /** `cards` suits a few choices that need an icon or a line of explanation. */
  layout?: 'row' | 'column' | 'grid' | 'cards';
}

interface ChoiceListProps<Value extends OptionValue> {
  of: ChoiceProps<Value>;
  type: 'radio' | 'checkbox';
  /**
   * The browser allows one chosen radio per name, so two lists on a page need different names.
   */
  name: string;
  isChosen: (value: Value) => boolean;
  /**
   * A radio fires its change only on being chosen, so `control.set` serves there as it is. A
   * checkbox fires both ways, and its field must work out which.
   */
  onToggle: (value: Value) => void;
}

function ChoiceList<Value extends OptionValue>(props: ChoiceListProps<Value>) {
  const { options, layout = 'row', disabled } = props.of;
  // A bare value becomes its own label: 3 turns into { value: 3, label: '3' }.
  const choices = options.map((option): Choice<Value> =>
    typeof option === 'object' ? option : { value: option, label: String(option) },
  );
  return (
    <div class={classNames('choices', `choices-${layout}`)}>
      {choices.map(({ icon: Icon, ...choice }) => (
        <label key={choice.value} class="tick">
          <input
            type={props.type}
            name={props.name}
            value={choice.value}
            disabled={disabled || choice.disabled}
            checked={props.isChosen(choice.value)}
            onChange={() => props.onToggle(choice.value)}
          />
          <span>
            {choice.label}
            {choice.sub && <small>{choice.sub}</small>}
          </span>
          {Icon && <Icon size={18} color={choice.accent} />}
        </label>
      ))}
    </div>
  );
}

/** One of a few options, all in sight: radio buttons, or cards. */
export function RadioField<Value extends OptionValue>(props: ChoiceProps<Value> & Binding<Value>) {
  const control = useControl(props);
  return (
    <FieldFrame of={{ wide: props.layout === 'cards', ...props }} control={control} labelFor={false}>
      <div role="radiogroup" {...groupAttributes(props, control)}>
        <ChoiceList<Value>
          of={props}
          type="radio"
          name={control.labelId}
          isChosen={(value) => value === control.value}
          onToggle={control.set}
        />
      </div>
    </FieldFrame>
  );
}

/** Any of a few options, all in sight. For a long list use `MultiPickerField`. */
export function CheckboxGroupField<Value extends OptionValue>(props: ChoiceProps<Value> & Binding<Value[]>) {
  const control = useControl(props);
  // A tick makes a new array and leaves the held one alone: from ['a', 'b'], ticking 'c' gives
  // ['a', 'b', 'c'] and unticking 'a' gives ['b']. The values thus stand in the order of ticking,
  // not in that of the options.
  const isChosen = (value: Value) => control.value.includes(value);
  return (
    <FieldFrame of={{ wide: true, ...props }} control={control} labelFor={false}>
      <div role="group" {...groupAttributes(props, control)}>
        <ChoiceList<Value>
          of={props}
          type="checkbox"
          name={control.labelId}
          isChosen={isChosen}
          onToggle={(value) =>
            control.set(isChosen(value) ? control.value.filter((other) => other !== value) : [...control.value, value])
          }
        />
      </div>
    </FieldFrame>
  );
}
