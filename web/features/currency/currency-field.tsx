import { CURRENCIES } from '#contract/currencies.ts';
import { lang } from '#core/language.ts';
import type { Binding } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';

export const currencyName = ({ english, swahili }: (typeof CURRENCIES)[number]) => lang(english, swahili);

const options = () =>
  CURRENCIES.map((currency) => ({
    value: currency.code,
    label: `${currency.code} — ${currencyName(currency)}`,
    aside: currency.symbol,
    keywords: currency.symbol,
  }));

/** Said where the company's currency is chosen: it changes nothing in its books. */
export const booksInShillings = () =>
  lang(
    'The books are kept in shillings. Choose another currency on the invoice.',
    'Vitabu huwekwa kwa shilingi. Chagua sarafu nyingine kwenye ankara.',
  );

/** The shilling and the central bank's currencies, searched by code, name or symbol. */
export function CurrencyField(props: FieldProps & Binding<string>) {
  return (
    <SelectField
      {...props}
      options={options()}
      search
      searchPlaceholder={lang('Search name or symbol', 'Tafuta jina au alama')}
    />
  );
}
