/*
 * Joins a search box to a single chosen value. The option source supplies the list, the control
 * holds the value, and the text shown is looked up from both on each render. Picks from the list,
 * from the native select and on leaving the box all go through `choose`; emptying the box sets the
 * value directly.
 */
import { useEffect, useState } from 'preact/hooks';
import { FieldFrame } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { Combobox, type PickerProps } from './options/combobox.tsx';
import { NativeSelect } from './options/native-select.tsx';
import { onlyMatch, type Option } from './options/options.ts';
import { usePickerText } from './options/picker-text.ts';
import { useOptionSource } from './options/use-option-source.ts';
import { useControl } from './use-control.ts';

interface SearchSelectProps<Item> extends PickerProps<Item> {
  /** Emptying the box clears the choice. So does listing an option with the value ''. */
  clearable?: boolean;
  /**
   * Also runs when the item chosen already is picked again, but not for an option outside the
   * source, nor when the box is emptied.
   */
  onSelect?: (item: Item) => void;
}

/**
 * A select that is searched, as for ledger accounts. Unlike in `PickerField`, typing only filters:
 * the choice stands until another is made, and leaving the box takes the highlighted match.
 */
export function SearchSelectField<Item extends Option>(props: SearchSelectProps<Item> & Binding<string>) {
  const entry = usePickerText(props);
  const control = useControl(props, { problem: entry.problem, showProblem: true, isTyping: entry.isUndecided });
  const source = useOptionSource(props);
  // The last option chosen that was no item of the source. It joins the options until the source
  // lists its value, or its label could not be shown.
  const [created, setCreated] = useState<Option>();

  const emptyOption = source.all.find(({ value }) => !value);
  const isListed = source.all.some(({ value }) => value === created?.value);
  const options = created && !isListed ? [...source.all, created] : source.all;
  const text = (control.value && options.find(({ value }) => value === control.value)?.label) || '';
  // With the id 'account', the native select takes 'account' and the search box 'account-search',
  // so the two never share one.
  const searchId = props.id ? `${props.id}-search` : control.attributes.id;

  // A value whose label is not among the options yet makes the source load with an empty search.
  useEffect(() => {
    if (control.value && !text && props.load) source.want('');
  }, [control.value]);

  function choose(option: Option, item?: Item) {
    if (!item) setCreated(option);
    if (option.value !== control.value) control.set(option.value, () => choose(option, item));
    if (item) props.onSelect?.(item);
  }

  // An exact match goes before the highlighted one. Emptied text takes neither, and answers false
  // even where it clears the choice.
  function leave(typed: string, highlighted: Item | undefined): boolean {
    if (typed === text) return true;
    const match = typed ? (onlyMatch(source.all, typed, { exactly: true }) ?? highlighted) : undefined;
    if (match) choose(match, match);
    else if (!typed && (props.clearable || emptyOption)) control.set('');
    return match !== undefined;
  }

  return (
    <FieldFrame of={props} control={control} labelFor={searchId}>
      {props.id && (
        <NativeSelect
          id={props.id}
          options={options}
          value={control.value}
          disabled={props.disabled}
          onChoose={(option) =>
            choose(
              option,
              source.all.find((item) => item === option),
            )
          }
          onFocus={() => document.getElementById(searchId)?.focus()}
        />
      )}
      <Combobox
        of={{ placeholder: emptyOption?.label, ...props }}
        attributes={{ ...control.attributes, id: searchId }}
        source={source}
        entry={entry}
        text={text}
        chosen={control.value}
        taken={['']}
        onChoose={choose}
        onLeave={leave}
      />
    </FieldFrame>
  );
}
