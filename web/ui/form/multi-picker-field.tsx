/*
 * Keeps a list of ids in the field and draws each as a chip with a name looked up at every render.
 * Choosing an option, removing a chip and pressing backspace in the empty box all build the next
 * list of options and pass it to one function, which updates the remembered names, the field and
 * the caller in turn.
 */
import { useEffect, useState } from 'preact/hooks';
import { Chip } from './chip.tsx';
import { FieldFrame } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { Combobox, type PickerProps } from './options/combobox.tsx';
import type { Option } from './options/options.ts';
import { usePickerText } from './options/picker-text.ts';
import { useOptionSource } from './options/use-option-source.ts';
import { useControl } from './use-control.ts';

interface MultiPickerProps<Item> extends PickerProps<Item> {
  /** Names for stored values that the list may not hold. */
  known?: readonly Option[];
  /** After every addition and removal, with the chosen options in order. */
  onSelect?: (chosen: Option[]) => void;
}

/** Several records, shown as chips. The field holds their ids. */
export function MultiPickerField<Item extends Option>(props: MultiPickerProps<Item> & Binding<string[]>) {
  const entry = usePickerText(props);
  const control = useControl(props, { problem: entry.problem, showProblem: true, isTyping: entry.isUndecided });
  const source = useOptionSource(props);
  const [picked, setPicked] = useState<Option[]>([]);

  // The first match wins: names picked here, then the source's, then `known`. An id found in none
  // of them is its own label.
  const named = [...picked, ...source.all, ...(props.known ?? [])];
  const chosen = control.value.map((id) => named.find(({ value }) => value === id) ?? { value: id, label: id });
  // The hidden input takes `props.id`, so the visible box needs another id for the label to point
  // to.
  const searchId = props.id ? `${props.id}-search` : control.attributes.id;

  // Ids that are there from the start may lack names, so the source is asked once, on mount.
  useEffect(() => {
    if (props.load && chosen.length > 0) source.want('');
  }, []);

  function commit(next: Option[]) {
    // Leaves out labels that merely repeat the id: a chip still shown as "7" would otherwise be
    // remembered and, as `picked` is searched first, hide the real name once that loads.
    setPicked(next.filter(({ value, label }) => value !== label));
    control.set(next.map(({ value }) => value));
    props.onSelect?.(next);
  }

  return (
    <FieldFrame of={props} control={control} labelFor={searchId}>
      {props.id && <input type="hidden" id={props.id} value={JSON.stringify(control.value)} />}
      {props.id && (
        <input type="hidden" id={`${props.id}-name`} value={JSON.stringify(chosen.map(({ label }) => label))} />
      )}
      <Combobox
        of={props}
        attributes={{ ...control.attributes, id: searchId }}
        source={source}
        entry={entry}
        text=""
        taken={control.value}
        chips={chosen.map((option) => (
          <Chip
            key={option.value}
            label={option.label}
            disabled={props.disabled}
            onRemove={() => commit(chosen.filter((other) => other !== option))}
          />
        ))}
        onChoose={(option) => !control.value.includes(option.value) && commit([...chosen, option])}
        onBackspaceWhenEmpty={() => chosen.length > 0 && commit(chosen.slice(0, -1))}
      />
    </FieldFrame>
  );
}
