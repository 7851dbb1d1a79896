import type { ComponentChildren } from 'preact';
import { type ItemRow } from '#contract/manufacturing/action.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { present } from '#ui/present.ts';
import { Stack } from '#ui/screen/layout.tsx';

export interface ItemSuggestion extends Option {
  unit?: string | undefined;
}

export const emptyRow = (): ItemRow => ({ name: '', qty: null, unit: '' });

/** A group always shows one row at least. */
export const rowsOrOneEmpty = (rows: readonly ItemRow[]) => (rows.length > 0 ? [...rows] : [emptyRow()]);

/** What is saved: a row without a name is none. */
export function filledRows(rows: readonly ItemRow[]): ItemRow[] {
  return rows.map((row) => ({ ...row, name: row.name.trim(), unit: row.unit.trim() })).filter(({ name }) => name);
}

interface ItemRowsProps {
  label: string;
  field: Field<ItemRow[]>;
  suggestions?: readonly ItemSuggestion[];
  placeholder?: string;
  /** Without it rows can be neither added nor removed. */
  addLabel?: string;
  withoutUnit?: boolean;
  withCost?: boolean;
  /** Under a row's name. */
  mark?: (row: ItemRow) => ComponentChildren;
  hint?: string;
  footer?: ComponentChildren;
}

/** Rows of a name, a quantity and a unit: a receipt, a recipe, the parts of a combo. */
export function ItemRowsField({ suggestions = [], placeholder, withoutUnit, withCost, mark, ...rows }: ItemRowsProps) {
  const unitOf = (name: string) => suggestions.find(({ value }) => isSameName(value, name))?.unit ?? '';
  const column = (
    header: string,
    width: string,
    cell: (fields: Fields<ItemRow>, label: string, row: ItemRow) => ComponentChildren,
  ) => ({
    header,
    width,
    cell: (fields: Fields<ItemRow>, row: ItemRow, index: number) => cell(fields, `${header} #${index + 1}`, row),
  });

  return (
    <RowsField<ItemRow>
      {...rows}
      newRow={rows.addLabel ? emptyRow : undefined}
      minRows={rows.addLabel ? 1 : Infinity}
      columns={present([
        column(lang('Item', 'Kitu'), '3fr', ({ name, unit }, label, row) => (
          <Stack gap="none">
            <SuggestField
              aria-label={label}
              field={name}
              options={suggestions}
              placeholder={placeholder}
              onChange={(typed) => (unit.value = unitOf(typed) || (unit.value === unitOf(row.name) ? '' : unit.value))}
            />
            {row.name.trim() && mark?.(row)}
          </Stack>
        )),
        column(lang('Qty', 'Kiasi'), '1fr', ({ qty }, label) => (
          <NumberField aria-label={label} field={qty} nullable min={0} />
        )),
        !withoutUnit &&
          column(lang('Unit', 'Kipimo'), '1fr', ({ unit }, label) => <TextField aria-label={label} field={unit} />),
        withCost &&
          column(lang('Cost', 'Gharama'), '1.5fr', ({ cost }, label) => (
            <MoneyField
              aria-label={label}
              value={cost.value ?? null}
              nullable
              onChange={(typed) => (cost.value = typed)}
            />
          )),
      ])}
    />
  );
}
