import { useEffect, useState } from 'preact/hooks';
import { FieldFrame } from './field-frame.tsx';
import type { Binding, Field } from './field.ts';
import { Combobox, type PickerProps } from './options/combobox.tsx';
import type { Option } from './options/options.ts';
import { usePickerText } from './options/picker-text.ts';
import { useOptionSource } from './options/use-option-source.ts';
import { useControl } from './use-control.ts';

interface RecordPickerProps<Item> extends PickerProps<Item> {
  /** Gets the chosen option's label, and supplies it for a stored record. */
  nameField?: Field<string>;
  /** What the box shows for a stored value that the list may not hold. */
  valueLabel?: string | undefined;
  /** Text typed without a pick stays, in `nameField`. */
  allowFreeText?: boolean;
  /** After a pick from the list, with whatever else its option carries. */
  onSelect?: (item: Item) => void;
}

/**
 * Chooses a record by part of its name, or creates it. The field holds the record's id, and
 * typing empties it, so that a stale id is never saved with new text.
 */
export function PickerField<Item extends Option>(props: RecordPickerProps<Item> & Binding<string>) {
  const { nameField, allowFreeText } = props;
  const source = useOptionSource(props);
  const entry = usePickerText(props);
  const control = useControl(props, {
    isEmpty: (id) => !id && !(allowFreeText && nameField?.value.trim()),
    problem: allowFreeText ? undefined : entry.problem,
    showProblem: true,
    isTyping: entry.isUndecided,
    textOf: (id) => id && source.all.find(({ value }) => value === id)?.label,
  });
  const [picked, setPicked] = useState<Option>();

  const id = control.value;
  const known = picked?.value === id ? picked : source.all.find(({ value }) => value === id);
  const name = (id || allowFreeText) && (known?.label ?? props.valueLabel ?? nameField?.value);
  const searchId = props.id ? `${props.id}-search` : control.attributes.id;

  useEffect(() => {
    if (id && !name && props.load) source.want('');
  }, [id]);

  function choose(option: Option, item?: Item) {
    setPicked(option);
    if (nameField) nameField.value = option.label;
    control.set(option.value, () => choose(option, item));
    if (item) props.onSelect?.(item);
  }

  return (
    <FieldFrame of={props} control={control} labelFor={searchId}>
      {props.id && <input type="hidden" id={props.id} value={id} />}
      {props.id && <input type="hidden" id={`${props.id}-name`} value={name || ''} />}
      <Combobox
        of={props}
        attributes={{ ...control.attributes, id: searchId }}
        source={source}
        entry={allowFreeText ? undefined : entry}
        text={name || ''}
        chosen={id}
        freeText={allowFreeText}
        exactly={Boolean(allowFreeText) && !props.ofPeople}
        onChoose={choose}
        onType={(text) => {
          if (id) control.set('');
          if (nameField) nameField.value = allowFreeText ? text : '';
        }}
      />
    </FieldFrame>
  );
}
