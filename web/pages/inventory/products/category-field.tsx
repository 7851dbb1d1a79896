/*
 * A category input that suggests the known names and also accepts a new one. The name serves as
 * both value and label, so a typed category has the same shape as a listed one, and nothing is
 * saved from here.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';
import { categoryNames, storedCategories } from '../catalog/inventory-data.ts';

export function CategoryField(props: FieldProps & { field: Field<string> }) {
  return (
    <SuggestField
      {...props}
      label={WORDS.category()}
      placeholder={lang('e.g. Beverages', 'mf. Vinywaji')}
      options={categoryNames.value.map((name) => ({ value: name, label: name }))}
      madeFrom={storedCategories}
      noRecords={lang('No categories yet — type to create one', 'Bado hakuna makundi — andika kuunda jipya')}
      create={(name) => ({ value: name, label: name })}
    />
  );
}
