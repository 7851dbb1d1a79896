import { useLayoutEffect, useRef } from 'preact/hooks';
import type { Option, OptionValue } from './options.ts';

interface NativeSelectProps<Row> {
  id: string;
  options: readonly Row[];
  value: OptionValue;
  disabled: boolean | undefined;
  onChoose: (option: Row) => void;
  onFocus: () => void;
}

/**
 * The unseen select behind a control that has an id. Autofill and shells can set it, and it fires
 * `input` and `change` whenever the value moves.
 */
export function NativeSelect<Row extends Option<OptionValue>>(props: NativeSelectProps<Row>) {
  const select = useRef<HTMLSelectElement>(null);
  const value = String(props.value);
  const announced = useRef(value);

  useLayoutEffect(() => {
    if (announced.current === value) return;
    announced.current = value;
    for (const type of ['input', 'change']) select.current?.dispatchEvent(new Event(type, { bubbles: true }));
  }, [value]);

  function follow(next: string) {
    const option = props.options.find((candidate) => String(candidate.value) === next);
    if (!option || next === value) return;
    announced.current = next;
    props.onChoose(option);
  }

  return (
    <select
      ref={select}
      id={props.id}
      class="native-control vx-select-native"
      tabIndex={-1}
      aria-hidden="true"
      disabled={props.disabled}
      value={value}
      onChange={(event) => follow(event.currentTarget.value)}
      onFocus={props.onFocus}
    >
      {props.options.map((option) => (
        <option key={option.value} value={option.value} label={option.label} />
      ))}
    </select>
  );
}
