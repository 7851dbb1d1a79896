import { useMemo } from 'preact/hooks';
import type { Resource } from '#core/requests/resource.ts';
import type { Field } from '#ui/form/field.ts';
import type { Option } from '#ui/form/options/options.ts';
import type { FieldProps } from '#ui/form/use-control.ts';
import { shownName } from '../labels/human-label.ts';

/** A picker of the firm's knows its rows, its words and what it can create; a form gives it a field and a label. */
export interface FirmPickerProps<Value = string> extends FieldProps {
  field: Field<Value>;
  placeholder?: string;
  onChange?: (value: Value) => void;
}

/** A list's rows as options, made once for each load and not for each keystroke. `words` come from another list. */
export function useRows<Row, Item extends Option>(
  list: Resource<Row[]>,
  toOption: (row: Row) => Item,
  words?: unknown,
) {
  const rows = list.data;
  return { options: useMemo(() => rows?.map(toOption), [rows, words]), madeFrom: list };
}

/** Names that are their own values, in which a new one needs no request. */
export function typedNames(names: readonly string[]) {
  return {
    options: [...new Set(names)].filter(Boolean).map((name) => ({ value: name, label: shownName(name) })),
    create: (typed: string) => (typed.trim() ? { value: typed.trim(), label: typed.trim() } : undefined),
  };
}
