/*
 * Two dialogs for taxes: one changes the rate of an existing tax, the other adds a custom one.
 * Both check the rate with `checkRate` and leave the storing to `tax-types.ts`, and their promises
 * give the saved tax or undefined.
 */
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { readLookups } from '#features/accounting-lookups/lookups.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { addCustomTax, getTaxTypes, saveTaxRate, type TaxType } from './tax-types.ts';

interface TaxValues {
  name: string;
  rate: number | null;
}

/**
 * Rates are percentages here: 0 and 100 pass, while 100.5, -1 and an empty field are refused. A
 * valid rate gives `false` in place of a message.
 */
function checkRate({ rate }: TaxValues) {
  return { rate: (rate === null || rate < 0 || rate > 100) && lang('Invalid rate.', 'Kiwango si sahihi.') };
}

/**
 * A default parameter applies to undefined but not to null, so null is converted to let
 * `getTaxTypes` fall back on the local lookups.
 */
const readTaxTypes = async () => mapResult(await readLookups(), ({ data }) => getTaxTypes(data ?? undefined));

export function openTaxRateEdit(tax: TaxType): Promise<TaxType | undefined> {
  return openFormDialog<TaxValues, TaxType>({
    title: tax.name,
    size: 'small',
    initial: tax,
    record: editedRecord(readTaxTypes, 'id', tax, ({ name, rate }): TaxValues => ({ name, rate })),
    validate: checkRate,
    // The name has no input in this dialog, so only the rate is passed on. `checkRate` refuses
    // null, which leaves the 0 to satisfy the type.
    submit: ({ rate }) => saveTaxRate(tax, rate ?? 0),
    success: ({ rate }) => lang(`Tax rate updated to ${rate}%`, `Kiwango cha kodi sasa ni ${rate}%`),
    body: ({ fields }) => (
      <NumberField id="taxRateEditInput" field={fields.rate} label={lang('Rate:', 'Kiwango:')} suffix="%" nullable />
    ),
  });
}

/**
 * The rate starts as null rather than 0, so that a forgotten rate is refused instead of being
 * stored as a tax of 0%.
 */
export function openCustomTax(): Promise<TaxType | undefined> {
  return openFormDialog<TaxValues, TaxType>({
    title: lang('Add custom tax', 'Ongeza kodi maalum'),
    description: lang(
      'Reported apart from VAT. A tax with the same rate as VAT is counted as VAT.',
      'Huripotiwa kando na VAT. Kodi yenye kiwango sawa na VAT huhesabiwa kama VAT.',
    ),
    size: 'small',
    initial: { name: '', rate: null },
    validate: checkRate,
    submit: ({ name, rate }) => addCustomTax(name.trim(), rate ?? 0),
    success: ({ name }) => lang(`Custom tax "${name}" added.`, `Kodi maalum "${name}" imeongezwa.`),
    body: ({ fields }) => (
      <>
        <TextField
          field={fields.name}
          label={lang('Custom tax name (e.g. "Excise Duty"):', 'Jina la kodi (mf. "Ushuru wa Bidhaa"):')}
          required={lang('Name the tax.', 'Andika jina la kodi.')}
        />
        <NumberField
          field={fields.rate}
          label={lang('Tax rate % (e.g. 10):', 'Kiwango cha kodi % (mf. 10):')}
          suffix="%"
          nullable
        />
      </>
    ),
  });
}
