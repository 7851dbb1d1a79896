/*
 * Opens a small dialog that puts a price per kilogram on a coffee sale already on record, and
 * sends it with the sale's action ID. When the company charges VAT, the item catalogue and the
 * recorded sales are loaded first, because the rate offered at the start may be worked out from
 * them. A refusal by the server comes back as a code, which is turned into a sentence in the
 * user's language.
 */
import { dayOfRecord, detailNumber, type ManufacturingAction, subjectOf } from '#contract/manufacturing/action.ts';
import { VAT_KEY } from '#contract/manufacturing/trade-lines.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { chargesVat, vatOptions } from '../../forms/sale-tax.ts';
import { loadSales, usualVatOf } from './selling-forms.tsx';

/**
 * An unknown or absent code falls through to the general message, so a code added on the server
 * still gives the user something to read.
 */
function pricingRefusal(code: string | undefined): string {
  if (code === 'role_required')
    return lang('You do not have permission to price this sale.', 'Huna ruhusa ya kuweka bei ya mauzo haya.');
  if (code === 'already_priced') return lang('This sale already has a price.', 'Mauzo haya tayari yana bei.');
  return lang('Could not save the price.', 'Imeshindwa kuhifadhi bei.');
}

/** Of a sale that was recorded before its price was known. */
export async function openSalePrice(sale: ManufacturingAction): Promise<void> {
  const { actionId, details } = sale;
  const hasVat = chargesVat();
  // Has to finish before the next line: usualVatOf reads the loaded sales directly and takes an
  // unloaded list for an empty one. A falsy result ends the function with no dialog opened.
  if (hasVat && !(await forDialog(Promise.all([inventory.load(), loadSales()])))) return;
  // Tests for the key, not for the value, so a sale recorded at 0% keeps its 0 instead of moving
  // to the usual rate.
  const vatPct = VAT_KEY in details ? detailNumber(details, VAT_KEY) : usualVatOf(details);
  void openFormDialog({
    title: lang('Add Price', 'Weka Bei'),
    description: dotted(
      subjectOf(sale),
      `${formatNumber(detailNumber(details, 'Kg sold'))} kg`,
      formatCalendarDate(dayOfRecord(sale)),
    ),
    size: 'small',
    initial: { pricePerKg: 0, vatPct },
    // The number field lets 0 through and the dialog starts at 0, so zero is turned down here. A
    // valid price yields false, meaning no message.
    validate: ({ pricePerKg }) => ({
      pricePerKg: pricePerKg <= 0 && lang('Enter a valid price greater than zero.', 'Weka bei sahihi zaidi ya sifuri.'),
    }),
    async submit({ pricePerKg, ...tax }) {
      // Spreading false adds nothing: without VAT the body holds just the ID and the price,
      // although vatPct has a value in the form.
      const body = { actionId, pricePerKg, ...(hasVat && tax) };
      const saved = await companyData.call('POST /manufacturing/coffee/sale/price', { body });
      return saved.ok ? saved : pricingRefusal(saved.data.error);
    },
    success: lang('Price saved. Revenue posted to Accounting.', 'Bei imehifadhiwa. Mapato yametumwa kwenye Uhasibu.'),
    body: ({ fields }) => (
      <>
        <NumberField
          autoFocus
          label={lang('Price per kg (TZS) for this sale:', 'Bei kwa kilo (TZS) ya mauzo haya:')}
          field={fields.pricePerKg}
          required
          min={0}
        />
        {hasVat && <SelectField<number> label="VAT" field={fields.vatPct} options={vatOptions(vatPct)} />}
      </>
    ),
  });
}
