import { CURRENCIES } from '#contract/currencies.ts';
import { lang } from '#core/language.ts';
import type { Binding } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';

const OPTIONS = CURRENCIES.map(({ code, label, symbol }) => ({ value: code, label, aside: symbol, keywords: symbol }));

/** The shilling and the central bank's currencies, searched by code, name or symbol. */
export function CurrencyField(props: FieldProps & Binding<string>) {
  return (
    <SelectField
      {...props}
      options={OPTIONS}
      search
      searchPlaceholder={lang('Search name or symbol', 'Tafuta jina au alama')}
    />
  );
}
