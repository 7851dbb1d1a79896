/*
 * Draws the two editable parts of a supplier's invoice: the order lines being billed and the extra
 * charges. `InvoiceLines` holds all its lines in one field and replaces the list at each edit,
 * whereas `InvoiceCharges` leaves the adding and editing of rows to `RowsField`, which gives every
 * cell a field of its own. Both offer VAT rates from `vatOptions`. Limits on quantities are not
 * enforced here but when the form is validated.
 */
import { toFraction } from '#contract/accounting/document-totals.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lineNet } from '#contract/procurement/invoice-totals.ts';
import { invoicedQty } from '#contract/procurement/order-progress.ts';
import type { Charge } from '#contract/procurement/purchase-invoice.ts';
import { lang } from '#core/language.ts';
import { formatNumber, formatQuantity, formatRate } from '#core/money.ts';
import { getTaxTypes } from '#features/taxes/tax-types.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import type { ChargeRow, MatchedLine } from './invoice-values.ts';

/** The company's rates, and the order's own even when no tax type has it any more. */
function vatOptions(orderedRate = 0): Option<number>[] {
  // The set drops repeats, and 0 is there even if no tax type has it. An ordered rate of 0.16
  // beside tax types of 0 and 0.18 gives 0, 0.16 and 0.18. Without the ordered rate, the select
  // would hold a value that matches none of its options.
  const rates = new Set([0, orderedRate, ...getTaxTypes().map(({ rate }) => toFraction(rate))]);
  // The comparison function is needed because a plain sort compares numbers as text.
  return [...rates].toSorted((first, second) => first - second).map((value) => ({ value, label: formatRate(value) }));
}

function chargeKinds(): Option<Charge['kind']>[] {
  return [
    { value: 'freight', label: lang('Freight', 'Usafirishaji') },
    { value: 'insurance', label: lang('Insurance', 'Bima') },
    { value: 'customs_duty', label: lang('Customs duty', 'Ushuru wa forodha') },
    { value: 'excise_duty', label: lang('Excise duty', 'Ushuru wa bidhaa') },
    { value: 'clearing', label: lang('Clearing', 'Ugomboaji wa mizigo') },
    { value: 'other', label: lang('Other charge', 'Gharama nyingine') },
  ];
}

function matchText({ ordered: line }: MatchedLine): string {
  const [ordered, received, invoiced] = [line.quantityOrdered, line.quantityReceived, invoicedQty(line)].map(
    formatQuantity,
  );
  // A line without an item id is worded as a one-off, and its received quantity is not shown.
  return line.itemId
    ? lang(
        `Ordered ${ordered} · received ${received} · invoiced ${invoiced}`,
        `Imeagizwa ${ordered} · imepokelewa ${received} · kwenye ankara ${invoiced}`,
      )
    : lang(
        `One-off · ordered ${ordered} · invoiced ${invoiced}`,
        `Ya mara moja · imeagizwa ${ordered} · kwenye ankara ${invoiced}`,
      );
}

function priceHint({ unitPrice, ordered }: MatchedLine): string | false {
  // The tolerance hides differences that come from floating-point arithmetic: 0.1 + 0.2 against
  // 0.3 gives no hint. A price of 1,200 against an ordered 1,150 does, and the hint shows the
  // 1,150.
  const differs = Math.abs(unitPrice - ordered.unitCost) > 1e-9;
  return differs && `${lang('PO price', 'Bei ya oda')} ${formatNumber(ordered.unitCost, 2)}`;
}

/**
 * The currency is the order's and is the same for every line. It formats the net column and tells
 * the price field whether it holds shillings.
 */
export function InvoiceLines({ field, currencyCode }: { field: Field<MatchedLine[]>; currencyCode: string }) {
  const [quantityLabel, priceLabel] = [lang('Qty', 'Idadi'), lang('Unit price', 'Bei')];

  // Makes the label, value and change handler for one cell. The three names it accepts all hold
  // numbers, so a single handler type serves the three columns. The label includes the item's name
  // because the column header alone would not tell the rows apart.
  function bind(name: 'quantity' | 'unitPrice' | 'taxRate', label: string, line: MatchedLine, index: number) {
    return {
      'aria-label': `${label}: ${line.ordered.itemName}`,
      value: line[name],
      onChange(value: number) {
        // Starts from the field's present list, not from the `line` that was drawn, so earlier
        // edits to other cells are kept. The list and the edited line are copied because the
        // change is made by assigning a new value. The other lines stay the same objects.
        field.value = field.value.map((other, place) => (place === index ? { ...other, [name]: value } : other));
      },
    };
  }

  return (
    <Table<MatchedLine>
      cards
      label={lang('Lines to invoice', 'Mistari ya ankara')}
      rows={field.value}
      rowKey={(line) => line.purchaseOrderLineId}
      columns={[
        textColumn(WORDS.item(), (line) => line.ordered.itemName, { detail: matchText }),
        {
          header: quantityLabel,
          align: 'end',
          width: '8rem',
          // A line set to 0 stays in the table but is left out of what is sent, which is how a
          // partial invoice is entered. The upper limit is checked by `quantityProblem`.
          cell: (line, index) => <NumberField min={0} {...bind('quantity', quantityLabel, line, index)} />,
        },
        {
          header: priceLabel,
          align: 'end',
          width: '10rem',
          cell: (line, index) => (
            <MoneyField
              hint={priceHint(line)}
              isShillings={() => currencyCode === BASE_CURRENCY}
              {...bind('unitPrice', priceLabel, line, index)}
            />
          ),
        },
        {
          header: 'VAT',
          width: '8rem',
          // The options are built for each line, since each may have been ordered at a different
          // rate.
          cell: (line, index) => (
            <SelectField options={vatOptions(line.ordered.taxRate)} {...bind('taxRate', 'VAT', line, index)} />
          ),
        },
        amountColumn<MatchedLine>(lang('Net', 'Bila VAT'), lineNet, { currency: () => currencyCode, width: '9rem' }),
      ]}
    />
  );
}

/**
 * A new row starts as freight with an amount of 0. If the amount stays at 0 the row is dropped
 * from the request, so an unused row does no harm.
 */
export function InvoiceCharges({ field }: { field: Field<ChargeRow[]> }) {
  const [kind, description, amount] = [
    lang('Charge', 'Gharama'),
    lang('Description (optional)', 'Maelezo (si lazima)'),
    WORDS.amount(),
  ];
  return (
    <RowsField<ChargeRow>
      field={field}
      label={lang('Charges, duties & other taxes', 'Gharama, ushuru na kodi nyingine')}
      addLabel={lang('Add charge', 'Ongeza gharama')}
      newRow={() => ({ kind: 'freight', description: '', amount: 0, taxRate: 0 })}
      columns={[
        { header: kind, cell: (row) => <SelectField aria-label={kind} field={row.kind} options={chargeKinds()} /> },
        {
          header: WORDS.description(),
          width: '2fr',
          cell: (row) => (
            <TextField aria-label={description} placeholder={description} maxLength={120} field={row.description} />
          ),
        },
        {
          header: amount,
          align: 'end',
          cell: (row) => <MoneyField aria-label={amount} placeholder={amount} field={row.amount} />,
        },
        {
          header: 'VAT',
          width: '7rem',
          // A charge has no ordered rate to keep, so only 0 and the company's own rates are
          // offered.
          cell: (row) => <SelectField aria-label="VAT" field={row.taxRate} options={vatOptions()} />,
        },
      ]}
    />
  );
}
