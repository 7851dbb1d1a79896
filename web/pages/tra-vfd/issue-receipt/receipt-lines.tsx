/*
 * Edits the lines of a receipt as table rows, with the totals below them. Each cell writes
 * straight to a field of its line, and picking a catalogue item sets the description and VAT rate
 * and offers the price. The totals are worked out from the current lines at each render, by the
 * same function that gives the payment amount in the request.
 */
import { useState } from 'preact/hooks';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { ReceiptLine } from '#contract/fiscal/receipt.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { findItems } from '#features/item-catalogue/catalogue.ts';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { ITEM_BOX } from '#ui/form/next-box.ts';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { blankLine, STANDARD_VAT } from './receipt-values.ts';

/**
 * Offers at most eight items. The SKU and barcode are passed along as further texts for the item,
 * and the price is left out when it is zero or missing.
 */
async function searchItems(typed: string) {
  return mapResult(await findItems(typed), (items) =>
    items.slice(0, 8).map(({ itemId, name, sku, barcode, sellingPrice, taxRate }) => ({
      value: itemId,
      label: name || '—',
      sub: sku,
      also: [sku, barcode],
      aside: sellingPrice ? `@ ${formatNumber(sellingPrice, 2)}` : undefined,
      sellingPrice,
      taxRate,
    })),
  );
}

/**
 * The catalogue's rate is narrowed to the two that the VAT column offers. Exactly 0 stays 0, and
 * anything else becomes 0.18, a missing rate included.
 */
function ItemCell({ line }: { line: Fields<ReceiptLine> }) {
  // Each row has its own fill-in, kept across renders, so that prices filled in one line are not
  // mixed up with those of another.
  const [fillPrice] = useState(() => createFillIn<number>({ overTyped: true }));
  return (
    <SuggestField
      class={classNames('rf-desc', ITEM_BOX)}
      aria-label={WORDS.description()}
      placeholder={lang('Item or service', 'Bidhaa au huduma')}
      field={line.description}
      search={searchItems}
      onSelect={({ label, sellingPrice, taxRate }) => {
        line.description.value = label;
        // Flour bears no VAT, whatever stood on the line before.
        line.taxRate.value = taxRate === 0 ? 0 : STANDARD_VAT;
        // An item without a price passes 0, and the dialog refuses a line with that price until
        // one is typed.
        fillPrice(line.unitPrice, sellingPrice ?? 0);
      }}
    />
  );
}

export function ReceiptLines({ field }: { field: Field<ReceiptLine[]> }) {
  // A blank row has a unit price of 0, so the rows that filledLines later drops for the request do
  // not raise the sums shown here.
  const { subtotalAmount, taxAmount, totalAmount } = documentTotals(field.value);
  const quantity = lang('Qty', 'Idadi');
  const price = lang('Price before VAT', 'Bei kabla ya VAT');
  // The values must equal those that blankLine and ItemCell write, or the select would hold a rate
  // that it has no option for.
  const rates = [
    { value: STANDARD_VAT, label: '18%' },
    { value: 0, label: lang('No VAT', 'Bila VAT') },
  ];
  return (
    <RowsField
      field={field}
      aria-label={lang('Lines', 'Mistari')}
      newRow={blankLine}
      minRows={1}
      addLabel={lang('Add line', 'Ongeza mstari')}
      columns={[
        { header: WORDS.description(), width: '3fr', cell: (line) => <ItemCell line={line} /> },
        {
          header: quantity,
          width: '80px',
          // The box accepts 0, but a filled line with that quantity does not pass linesProblem
          // when the form is submitted.
          cell: (line) => <NumberField aria-label={quantity} field={line.quantity} min={0} />,
        },
        {
          header: price,
          width: '140px',
          cell: (line) => <MoneyField class="rf-price" aria-label={price} field={line.unitPrice} />,
        },
        {
          header: 'VAT',
          width: '110px',
          cell: (line) => <SelectField aria-label="VAT" field={line.taxRate} options={rates} />,
        },
      ]}
      footer={
        <Facts
          layout="rows"
          facts={[
            { label: lang('Net', 'Kabla ya VAT'), value: formatMoney(subtotalAmount) },
            { label: 'VAT', value: formatMoney(taxAmount) },
            { label: WORDS.total(), value: formatMoney(totalAmount), strong: true },
          ]}
        />
      }
    />
  );
}
