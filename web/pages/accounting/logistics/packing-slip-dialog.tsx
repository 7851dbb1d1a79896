/*
 * Builds the dialog that records a packing slip for a paid invoice. Choosing one first clears the
 * form down to the new id, then `withInvoice` fills in the customer and the lines, each of which
 * can take a weight and dimensions. Saving goes through the same `shipmentProblem` and
 * `shipmentInput` as a delivery note, with the number of packages added.
 */
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { createDocument } from '../documents/document-changes.ts';
import { DocumentPicker } from '../documents/document-picker.tsx';
import { ShipmentLines } from './shipment-lines.tsx';
import { blankShipment, shipmentInput, shipmentProblem, valuesForInvoice, withInvoice } from './shipment-values.ts';

/**
 * Handed to the picker as its `limit`. The delivery note's picker is given none.
 */
const MOST_MATCHES = 20;

export function openNewPackingSlipModal() {
  return openFormDialog({
    id: 'newPackingSlipModal',
    size: 'large',
    title: lang('New Packing Slip', 'Hati Mpya ya Ufungashaji'),
    submitLabel: lang('Save Packing Slip', 'Hifadhi Hati ya Ufungashaji'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    messageId: 'psErr',
    initial: { ...blankShipment(), packageCount: 1 },
    // This message appears when an invoice is present but no row is ticked. A missing or still
    // loading invoice is reported first, in words of its own.
    validate: (values) => shipmentProblem(values, lang('Select at least one item.', 'Chagua angalau bidhaa moja.')),
    // The count is saved as a whole number: 2.7 becomes 2. The field allows 0, but 0, 0.5 and a
    // value that isn't a number all come out of `Math.trunc` as 0 or NaN, and are saved as 1.
    submit: (values) =>
      createDocument({
        ...shipmentInput(values),
        documentType: 'packing_slip',
        packageCount: Math.trunc(values.packageCount) || 1,
      }),
    success: lang('Packing slip created.', 'Hati ya ufungashaji imetengenezwa.'),
    failure: lang('Failed to save.', 'Imeshindwa kuhifadhi.'),
    body(form) {
      // `values` is left on the form and read in `onPick`, so that a customer name typed while the
      // invoice was loading is seen and kept.
      const { fields, set } = form;
      // Called with an id, it empties customer and rows but keeps the id, so the lines show as
      // loading. Called without one, as the Clear button does, it removes the choice too. Date,
      // packages and instructions don't depend on the invoice and stay as they are.
      const clear = (invoiceId = '') => set(valuesForInvoice(undefined, invoiceId));
      return (
        <>
          <DocumentPicker
            id="ps_invoice"
            label={lang('Paid Invoice', 'Ankara Iliyolipwa')}
            noMatch={lang('No paid invoices found', 'Hakuna ankara iliyolipwa iliyopatikana')}
            limit={MOST_MATCHES}
            documentType="invoice"
            only={{ status: 'paid' }}
            offers={({ status }) => status === 'paid'}
            field={fields.invoiceId}
            onChange={clear}
            onPick={(invoice) => set(withInvoice(form.values, invoice))}
            labelAction={
              fields.invoiceId.value && (
                <Button variant="link" onClick={() => clear()}>
                  {lang('Clear', 'Ondoa')}
                </Button>
              )
            }
          />
          <TextField id="ps_customer" field={fields.customerName} label={WORDS.customer()} />
          <ShipmentLines fields={fields} measured />
          <DateField id="ps_date" field={fields.issueDate} label={lang('Pack Date', 'Tarehe ya Kufungasha')} required />
          <NumberField id="ps_packages" field={fields.packageCount} label={lang('Packages', 'Vifurushi')} min={0} />
          <TextAreaField
            id="ps_instructions"
            field={fields.notes}
            label={lang('Special Instructions', 'Maelekezo Maalum')}
            rows={2}
          />
        </>
      );
    },
  });
}
