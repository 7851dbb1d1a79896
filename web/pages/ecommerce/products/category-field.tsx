/*
 * Lets the product editor pick one of the store's categories, with the reason for a failed load
 * shown as the hint.
 */
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { categories } from '../store-data.ts';

export function CategoryField({ field }: { field: Field<string> }) {
  const state = categories.state.value;
  // Until categories have loaded this is empty, and "No category" is the only choice. Its value is
  // an empty string, which `editProduct` sends as null.
  const options = (categories.data ?? []).map(({ category_id: value, name }) => ({ value, label: name ?? '—' }));
  return (
    <SelectField
      id="editProdCategory"
      field={field}
      label={WORDS.category()}
      hint={state.status === 'failed' ? failureText(state.failure) : undefined}
      options={[{ value: '', label: lang('No category', 'Bila kundi') }, ...options]}
    />
  );
}
