/*
 * Opens the form that creates or edits a package, which is stored as an item of type 'package'
 * with a list of component items. One function turns a stored item, or none, into form values, and
 * those feed both the starting values and the handling of the edited record. On submit the values
 * are trimmed, incomplete component rows are dropped, and the body goes to createItem or
 * updateItem depending on whether a stored item was found at the start.
 */
import type { Item } from '#contract/inventory/item.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatRate } from '#core/money.ts';
import { createItem } from '#features/add-item/create-item.ts';
import { itemTaxes, startingTax, taxHint, taxRateOf } from '#features/add-item/item-taxes.ts';
import { CurrencyField } from '#features/currency/currency-field.tsx';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { catalog, codeLabel, updateItem } from '../catalog/inventory-data.ts';
import { itemForEditing, readItem } from '../catalog/item-for-editing.ts';
import { itemLabel } from '../catalog/stock-item.ts';

/**
 * A component as the form holds it: an empty itemId means that nothing has been picked yet.
 */
interface ComponentRow {
  itemId: string;
  quantity: number;
}

/**
 * A function and not a shared constant, so that each added row is an object of its own.
 */
const newRow = (): ComponentRow => ({ itemId: '', quantity: 1 });
/**
 * Tells whether a row is complete. Validation and submit both use it, so a form that passes has at
 * least one row left to send. The untouched row, with no item and quantity 1, does not count, nor
 * does a picked item with quantity 0.
 */
const counts = ({ itemId, quantity }: ComponentRow) => itemId !== '' && quantity > 0;

function Components({ field }: { field: Field<ComponentRow[]> }) {
  // The list is empty until the catalog has data. madeFrom below hands the picker the catalog
  // itself, which is the source of these options.
  const options = (catalog.data?.products ?? []).map((item) => ({
    value: item.itemId,
    label: itemLabel(item),
    aside: formatMoney(item.sellingPrice, item.currencyCode),
  }));
  // Each header is used twice: as the column's heading and as the accessible name of the inputs
  // beneath it, which have no label of their own.
  const [itemHeader, quantityHeader] = [WORDS.item(), WORDS.quantity()];
  return (
    <RowsField
      id="pkgCompList"
      label={lang('Components', 'Vilivyomo')}
      required
      addLabel={lang('Add component', 'Ongeza bidhaa')}
      newRow={newRow}
      field={field}
      columns={[
        {
          header: itemHeader,
          cell: (row) => (
            <PickerField aria-label={itemHeader} options={options} madeFrom={catalog} field={row.itemId} />
          ),
        },
        {
          header: quantityHeader,
          width: '110px',
          cell: (row) => <NumberField aria-label={quantityHeader} field={row.quantity} />,
        },
      ]}
    />
  );
}

/**
 * Only a new package starts with the usual tax. A stored one without a tax gets '', so that
 * opening and saving it does not add one unnoticed. A package without a component list gets one
 * blank row, while an empty list stays empty.
 */
const valuesOf = (stored?: Item) => ({
  name: stored?.name ?? '',
  sku: stored?.sku ?? '',
  sellingPrice: stored?.sellingPrice ?? 0,
  currencyCode: stored?.currencyCode ?? BASE_CURRENCY,
  taxCode: stored ? (stored.taxCode ?? '') : startingTax(),
  description: stored?.description ?? '',
  packageComponents: stored?.packageComponents?.map(({ itemId, quantity }) => ({ itemId, quantity })) ?? [newRow()],
});

export async function openPackageModal(listed?: Item) {
  // When editing, the item from the list is passed through itemForEditing first, and the form is
  // filled from its answer and not from the list's row.
  const stored =
    listed && (await forDialog(itemForEditing(listed, lang('Package not found', 'Kifurushi hakikupatikana'))));
  // Without this, an item that could not be fetched would open as a new package, and saving would
  // create a second one.
  if (listed && !stored) return undefined;

  return openFormDialog({
    title: stored ? lang('Edit Package', 'Hariri Kifurushi') : lang('New Package', 'Kifurushi Kipya'),
    submitLabel: stored ? lang('Save Changes', 'Hifadhi Mabadiliko') : lang('Save Package', 'Hifadhi Kifurushi'),
    busyLabel: stored ? lang('Saving...', 'Inahifadhi...') : lang('Creating...', 'Inaunda...'),
    messageId: 'packageErr',
    initial: valuesOf(stored),
    record: editedRecord(readItem, 'itemId', stored, valuesOf, {
      together: ['sellingPrice', 'currencyCode'],
      entries: { packageComponents: 'itemId' },
    }),
    // A price of 0 passes, -1 does not. A name of spaces alone fails because it is trimmed first.
    // Incomplete component rows raise no error as long as one row is complete.
    validate: ({ name, sellingPrice, packageComponents }) => ({
      name: !name.trim() && lang('Package name is required.', 'Jina la kifurushi linahitajika.'),
      sellingPrice: sellingPrice < 0 && lang('Enter a valid package selling price.', 'Weka bei sahihi ya kifurushi.'),
      packageComponents:
        !packageComponents.some(counts) && lang('Add at least one component item.', 'Ongeza angalau bidhaa moja.'),
    }),
    submit(values) {
      // The spread comes first so that the cleaned values replace the raw ones. The unit, tracking
      // mode and item type are fixed here, since the form does not offer them. With rows of item A
      // x2 and an untouched row, only A x2 is sent.
      const body = {
        ...values,
        // A package that was saved without a tax keeps none until one is chosen.
        taxCode: values.taxCode || undefined,
        taxRate: taxRateOf(values.taxCode),
        name: values.name.trim(),
        sku: values.sku.trim(),
        description: values.description.trim(),
        packageComponents: values.packageComponents.filter(counts),
        unitOfMeasure: 'package',
        trackingMode: 'service',
        itemType: 'package' as const,
      };
      return stored ? updateItem(stored, body) : createItem(body);
    },
    failure: lang('Failed to save package.', 'Imeshindwa kuhifadhi kifurushi.'),
    success: stored
      ? lang('Package updated', 'Kifurushi kimesasishwa')
      : lang('Package created', 'Kifurushi kimeundwa'),
    // The price field takes its currency from the form's present value and not from the stored
    // item, so it follows the choice made in the currency field.
    body: ({ fields }) => (
      <>
        <TextField id="pkg_name" label={WORDS.name()} required field={fields.name} />
        <TextField
          id="pkg_sku"
          label={codeLabel()}
          placeholder={lang('Generated if blank', 'Hutengenezwa ikiachwa wazi')}
          field={fields.sku}
        />
        <MoneyField
          id="pkg_price"
          label={lang('Selling Price', 'Bei ya Kuuza')}
          currency={fields.currencyCode.value}
          field={fields.sellingPrice}
        />
        <CurrencyField label={WORDS.currency()} field={fields.currencyCode} />
        <SelectField
          label={WORDS.tax()}
          placeholder={formatRate(stored?.taxRate)}
          hint={taxHint(fields.taxCode.value)}
          options={itemTaxes()}
          field={fields.taxCode}
        />
        <TextAreaField id="pkg_desc" label={WORDS.description()} rows={2} field={fields.description} />
        <Components field={fields.packageComponents} />
      </>
    ),
  });
}
