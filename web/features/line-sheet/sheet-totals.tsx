import type { DocumentTotals } from '#contract/accounting/document-totals.ts';
import { shownTotals } from '#contract/accounting/shown-sums.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type DocumentCurrency, formatWithShillings } from '#features/currency/convert-amount.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';

interface SheetTotalsProps extends DocumentCurrency {
  /** The start of the element ids, as `inv` in `inv_grandTotal`. */
  prefix: string;
  totals: DocumentTotals;
}

export function SheetTotals({ prefix, totals: exact, ...currency }: SheetTotalsProps) {
  const totals = shownTotals(exact, currency.currencyCode);
  const figure = (name: string, text: string) => <span id={`${prefix}_${name}`}>{text}</span>;
  return (
    <Facts
      layout="rows"
      facts={[
        {
          label: lang('Subtotal', 'Jumla ndogo'),
          value: figure('subtotal', formatMoney(totals.subtotalAmount, currency.currencyCode)),
        },
        { label: WORDS.tax(), value: figure('taxTotal', formatMoney(totals.taxAmount, currency.currencyCode)) },
        {
          label: WORDS.total(),
          value: figure('grandTotal', formatWithShillings(exact.totalAmount, currency)),
          strong: true,
        },
      ]}
    />
  );
}
