/*
 * Opens a dialog with the form for a new inventory item and tells the caller about the first one
 * saved. The form starts from blank values with the prefill laid over them, and is sent through
 * `saveItem`. After a save the item goes into the catalogue and its category is remembered, then
 * the caller's listener runs, and last the dialog closes or begins again with a blank form. A ref
 * raised by the second save button decides between those two endings.
 */
import { useRef } from 'preact/hooks';
import type { Item } from '#contract/inventory/item.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { CurrencyField } from '#features/currency/currency-field.tsx';
import { mergeInventoryItems } from '#features/item-catalogue/catalogue.ts';
import { ItemPicturesField } from '#features/item-pictures/item-pictures-field.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { CategoryField, rememberCategory, UnitField, VendorField, WarehouseField } from './choice-fields.tsx';
import { BarcodeField, SkuField } from './code-fields.tsx';
import { quickTaxes, taxHint } from './item-taxes.ts';
import { blankItem, type ItemValues, saveItem } from './item-values.ts';

interface AddItemOptions {
  prefillName?: string;
  /** What else is known of the first item. */
  prefill?: Partial<ItemValues>;
  defaultCurrency?: string;
  /** Hears the first item saved; "Save & New" may add more. */
  onSaved?: (item: Item) => void;
}

function ItemFields({ fields }: { fields: Fields<ItemValues> }) {
  // The chosen currency goes into the labels of both prices and into the money fields themselves,
  // so the two prices share one currency.
  const currency = fields.currencyCode.value;
  const kinds = [
    { value: 'goods', label: lang('Goods', 'Bidhaa') },
    { value: 'service', label: lang('Service', 'Huduma') },
  ] as const;

  // Opening stock and warehouse are drawn for goods only. The selling price is nullable yet
  // required: it can stand empty while the form is filled in, but has to be given.
  return (
    <>
      <TextField field={fields.name} label={lang('Item name', 'Jina la bidhaa')} required />
      <RadioField field={fields.itemType} label={WORDS.type()} options={kinds} layout="row" />
      <SkuField fields={fields} />
      <BarcodeField fields={fields} />
      <CategoryField fields={fields} />
      <UnitField fields={fields} />
      <CurrencyField field={fields.currencyCode} label={WORDS.currency()} />
      <SelectField
        id="vxai-tax-display"
        field={fields.taxCode}
        label={WORDS.tax()}
        placeholder={lang('Select tax', 'Chagua kodi')}
        options={quickTaxes()}
        hint={taxHint(fields.taxCode.value)}
      />
      <MoneyField
        field={fields.sellingPrice}
        label={lang(`Selling Price (${currency})`, `Bei ya Kuuza (${currency})`)}
        currency={currency}
        nullable
        required
      />
      <MoneyField
        field={fields.standardCost}
        label={lang(`Cost Price (${currency}) (optional)`, `Bei ya Kununua (${currency}) (si lazima)`)}
        currency={currency}
      />
      {fields.itemType.value === 'goods' && (
        <>
          <NumberField field={fields.quantity} label={lang('Opening stock', 'Stoki ya kuanzia')} min={0} />
          <WarehouseField fields={fields} />
        </>
      )}
      <VendorField fields={fields} />
      <TextAreaField field={fields.description} label={WORDS.description()} rows={2} />
      <ItemPicturesField field={fields.images} />
    </>
  );
}

/** Adds an inventory item without leaving the page. */
export function openUnifiedAddItemModal({
  prefillName = '',
  prefill,
  defaultCurrency = BASE_CURRENCY,
  onSaved,
}: AddItemOptions = {}): Promise<void> {
  // The promise carries no item, so a caller that needs the saved one has to pass `onSaved`.
  return openDialog((close) => {
    // Held in a ref so that clearing it after the first save lasts through later redraws.
    const listener = useRef(onSaved);
    const staysOpen = useRef(false);
    // The prefill is spread last, so a name or currency in it wins over `prefillName` and
    // `defaultCurrency`.
    const form = useForm({
      initial: { ...blankItem(prefillName, defaultCurrency), ...prefill },
      submit: saveItem,
      failure: lang('Failed to save the item.', 'Imeshindwa kuhifadhi bidhaa.'),
      onSaved(item, values) {
        // The catalogue is updated before the listener runs, so a listener that looks there can
        // already find the item.
        mergeInventoryItems([item]);
        rememberCategory(values.category.trim());
        listener.current?.(item);
        // With three items saved in a row, the caller hears of the first and not of the other two.
        listener.current = undefined;
        toast(lang(`${item.name} added to inventory.`, `${item.name} imeongezwa kwenye stoki.`));
        // The next item keeps the currency just used, but not the prefill, which described the
        // first item alone.
        if (staysOpen.current) form.reset(blankItem('', values.currencyCode));
        else close();
      },
    });

    async function saveAndStartAnother() {
      // The flag has to be up for the whole submit, because `onSaved` reads it while that runs.
      // Lowering it afterwards matters when the save fails: the plain save button must then close
      // the dialog again.
      staysOpen.current = true;
      await form.submit();
      staysOpen.current = false;
    }

    return (
      <FormDialog
        id="vxItemModal"
        messageId="vxai-error"
        form={form}
        size="large"
        title={lang('New Item', 'Bidhaa Mpya')}
        submitLabel={lang('Save Item', 'Hifadhi Bidhaa')}
        footer={<Button onClick={saveAndStartAnother}>{lang('Save & New', 'Hifadhi na Ongeza')}</Button>}
      >
        <ItemFields fields={form.fields} />
      </FormDialog>
    );
  });
}
