/*
 * Offers the shared list of currencies as a select field; the form field holds the currency's
 * code, while the user sees its label.
 */
import { CURRENCIES } from '#contract/currencies.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';

export function CurrencyField({ field }: { field: Field<string> }) {
  const options = CURRENCIES.map(({ code, label }) => ({ value: code, label }));
  return <SelectField label={lang('Currency', 'Sarafu')} field={field} options={options} />;
}
