/*
 * Draws the table in which an invoice's lines are ticked for shipping. Its state is the dialog's
 * own: ticks and measurements are written straight back to the form's `rows`, from which the
 * dialog validates and saves. The same table serves both kinds of document, with a unit column for
 * delivery notes and two measuring columns for packing slips.
 */
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { splitLineDescription } from '#documents/text/line-description.ts';
import { fetchInventoryItems, resolveDocumentLineUnit } from '#features/item-catalogue/catalogue.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import type { Fields } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type Column, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import type { ShipmentRow, ShipmentValues } from './shipment-values.ts';

/**
 * The item's name stands in for an empty description. The first part becomes the `title`, the rest
 * the `body` shown beneath it.
 */
const descriptionOf = ({ line }: ShipmentRow) => splitLineDescription(line.description || line.itemName);

/** The chosen invoice's lines, to tick. A packing slip also takes each one's weight and dimensions. */
export function ShipmentLines({ fields, measured }: { fields: Fields<ShipmentValues>; measured?: boolean }) {
  const { rows, invoice, invoiceId } = fields;
  // A line's unit may be its catalogue item's.
  useEffect(() => void fetchInventoryItems(), []);

  // Puts a new array with one new row in place of the old ones, so that the field notices the
  // change. The row keeps its `line` object, on which the table's row keys depend.
  function change(index: number, changes: Partial<ShipmentRow>) {
    rows.value = rows.value.map((row, place) => (place === index ? { ...row, ...changes } : row));
  }

  const include = lang('Include', 'Jumuisha');
  const includeColumn: Column<ShipmentRow> = {
    header: include,
    width: '5rem',
    // The line's title is part of the label, so that a screen reader can tell one checkbox from
    // the next.
    cell: (row, index) => (
      <CheckboxField
        aria-label={`${include} ${descriptionOf(row).title}`}
        value={row.isIncluded}
        onChange={(isIncluded) => change(index, { isIncluded })}
      />
    ),
  };

  // Unticking a row disables the input but keeps its text, which is back in use if the row is
  // ticked again. Until then it isn't saved, since `shipmentInput` skips the whole row.
  function measureColumn(header: string, name: 'weight' | 'dimensions', placeholder: string): Column<ShipmentRow> {
    const cell = (row: ShipmentRow, index: number) => (
      <TextField
        aria-label={header}
        placeholder={placeholder}
        disabled={!row.isIncluded}
        value={row[name]}
        onChange={(text) => change(index, { [name]: text })}
      />
    );
    return { header, width: '9rem', cell };
  }

  // The order matters. An invoice that is here but has no lines comes first; an id without its
  // invoice means that it is still being read; with neither, nothing has been chosen.
  function nothingListed() {
    if (invoice.value) return lang('No line items on this invoice', 'Ankara hii haina bidhaa');
    if (invoiceId.value) return WORDS.loading();
    return lang('Select an invoice to load items', 'Chagua ankara ili kupakia bidhaa');
  }

  // A row's key is its line's place in the invoice, '0', '1' and so on. `indexOf` compares the
  // objects themselves, so two lines with the same words still get different keys.
  return (
    <Card flush>
      <Table<ShipmentRow>
        cards={measured}
        label={lang('Items', 'Bidhaa')}
        rows={rows.value}
        rowKey={(row) => String(invoice.value?.lines.indexOf(row.line))}
        columns={[
          includeColumn,
          textColumn(WORDS.description(), (row) => descriptionOf(row).title, {
            detail: (row) => descriptionOf(row).body.join(' · '),
            phone: 'title',
          }),
          numberColumn(lang('Qty', 'Idadi'), ({ line }) => line.quantity || 1),
          !measured && textColumn(lang('Unit', 'Kipimo'), ({ line }) => resolveDocumentLineUnit(line)),
          measured && measureColumn(lang('Weight', 'Uzito'), 'weight', 'kg'),
          measured && measureColumn(lang('Dimensions', 'Vipimo'), 'dimensions', 'LxWxH'),
        ]}
        empty={nothingListed()}
      />
    </Card>
  );
}
