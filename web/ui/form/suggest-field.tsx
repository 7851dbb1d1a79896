import { FieldFrame } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { Combobox, type PickerProps } from './options/combobox.tsx';
import type { Option } from './options/options.ts';
import { useOptionSource } from './options/use-option-source.ts';
import { useControl } from './use-control.ts';

interface SuggestProps<Item> extends PickerProps<Item> {
  /** After a pick from the list, with whatever else its option carries. */
  onSelect?: (item: Item) => void;
}

/** Free text with a list to pick from, as for a unit or a category. What is typed is never replaced unasked. */
export function SuggestField<Item extends Option>(props: SuggestProps<Item> & Binding<string>) {
  const control = useControl(props);
  const source = useOptionSource(props);

  function choose(option: Option, item?: Item) {
    control.set(option.value, () => choose(option, item));
    if (item) props.onSelect?.(item);
  }

  return (
    <FieldFrame of={props} control={control}>
      <Combobox
        of={props}
        attributes={control.attributes}
        source={source}
        text={control.value}
        chosen={control.value}
        freeText
        onType={(text) => control.set(text)}
        onChoose={choose}
      />
    </FieldFrame>
  );
}
