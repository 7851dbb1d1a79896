/*
 * Builds the dialog that records a delivery note against an invoice. Choosing an invoice takes two
 * steps: `startOver` empties what came from the previous one and keeps just the new id, then
 * `takeInvoice` fills in lines, customer and address once the invoice is there. The quick invoice
 * link runs the same two steps itself with the invoice it has just had created. On saving,
 * `shipmentProblem` has to pass the values, and `shipmentInput` turns the ticked rows into
 * document lines, to which the shipping details are added.
 */
import { LISTED_BUT_VOIDED } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { partyAddressLines } from '#documents/text/party-lines.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { customerOf } from '../customers/customer-book.ts';
import { createDocument } from '../documents/document-changes.ts';
import { DocumentPicker } from '../documents/document-picker.tsx';
import { ShipmentLines } from './shipment-lines.tsx';
import {
  blankShipment,
  shipmentInput,
  shipmentProblem,
  type ShipmentValues,
  valuesForInvoice,
  withInvoice,
} from './shipment-values.ts';
import { shippingMethods } from './shipping-methods.ts';

interface DeliveryValues extends ShipmentValues {
  /**
   * A key of `shippingMethods`, such as 'Courier', and not its translated label. The list screen
   * turns it into words with `label`.
   */
  shippingMethod: string;
  trackingNumber: string;
  /**
   * Empty means that nobody has typed one yet, which is what lets `takeInvoice` fill it in.
   */
  deliveryAddress: string;
}

type DeliveryForm = FormState<DeliveryValues, AccountingDocument>;

/** Until the invoice has come with its lines, nothing of another one stays. An address that was typed before any does. */
const startOver = (form: DeliveryForm, invoiceId: string) =>
  form.set({ ...valuesForInvoice(undefined, invoiceId), ...(form.values.invoice && { deliveryAddress: '' }) });

/** The address is the one that was typed since, the invoice's own, or else the one in the customer book. */
async function takeInvoice(form: DeliveryForm, invoice: AccountingDocument) {
  // The first one that isn't empty wins. With nothing typed and an empty `customerAddress`, a
  // `deliveryAddress` of 'Plot 4' on the invoice is used.
  const deliveryAddress = form.values.deliveryAddress || invoice.customerAddress || invoice.deliveryAddress || '';
  // The invoice goes into the form before the customer is looked up, so the lines show without
  // that wait, and the check after it has an invoice to compare with.
  form.set({ ...withInvoice(form.values, invoice), deliveryAddress });
  if (deliveryAddress) return;
  const customer = await customerOf(invoice);
  // During the wait another invoice may have been chosen, or an address typed. Either way the one
  // looked up no longer belongs here and is dropped.
  if (form.values.invoice === invoice && form.values.deliveryAddress === '')
    form.set({ deliveryAddress: partyAddressLines(customer, '').join('\n') });
}

async function openQuickInvoiceForDN(form: DeliveryForm) {
  const created = await (await forDialog(import('../invoices/invoice-editor.tsx')))?.openNewInvoiceModal();
  // No editor and no created invoice both end here, with the form left as it was.
  if (!created) return;
  // This has to come before `takeInvoice`, which prefers the address already in the form. Without
  // it, the previous invoice's address would pass for a typed one and be kept for the new invoice.
  startOver(form, created.invoiceId);
  await takeInvoice(form, created);
}

/**
 * The picker reports a choice twice: `onChange` has just the id, `onPick` the whole invoice. In
 * between, the form holds an id without an invoice, which the lines and the validation both treat
 * as loading.
 */
function DeliveryFields({ form }: { form: DeliveryForm }) {
  const { fields } = form;
  return (
    <>
      <DocumentPicker
        id="dn_invoice"
        label={WORDS.invoice()}
        noMatch={lang('No invoices found', 'Hakuna ankara iliyopatikana')}
        documentType="invoice"
        only={{ status: LISTED_BUT_VOIDED }}
        offers={({ status }) => status !== 'voided'}
        field={fields.invoiceId}
        onChange={(id) => startOver(form, id)}
        onPick={(invoice) => takeInvoice(form, invoice)}
        labelAction={
          <Button variant="link" onClick={() => void openQuickInvoiceForDN(form)}>
            + {lang('Quick Invoice', 'Ankara ya Haraka')}
          </Button>
        }
      />
      <TextField id="dn_customer" field={fields.customerName} label={WORDS.customer()} />
      <ShipmentLines fields={fields} />
      <FormGrid columns={3}>
        <DateField
          id="dn_date"
          field={fields.issueDate}
          label={lang('Delivery Date', 'Tarehe ya Kuwasilisha')}
          required
        />
        <SelectField
          id="dn_shipping"
          field={fields.shippingMethod}
          label={lang('Shipping Method', 'Njia ya Usafirishaji')}
          options={shippingMethods.options()}
        />
        <TextField id="dn_tracking" field={fields.trackingNumber} label={lang('Tracking #', 'Namba ya Ufuatiliaji')} />
      </FormGrid>
      <TextAreaField
        id="dn_address"
        field={fields.deliveryAddress}
        label={lang('Delivery Address', 'Anwani ya Kuwasilisha')}
        rows={2}
        wide={false}
      />
      <TextAreaField id="dn_notes" field={fields.notes} label={WORDS.notes()} rows={2} wide={false} />
    </>
  );
}

/**
 * The starting 'Own Vehicle' has to remain a key of `shippingMethods`, as the select takes its
 * options from there.
 */
export function openNewDeliveryNoteModal() {
  return openFormDialog<DeliveryValues, AccountingDocument>({
    id: 'newDeliveryNoteModal',
    size: 'large',
    title: lang('New Delivery Note', 'Hati Mpya ya Uwasilishaji'),
    submitLabel: lang('Save Delivery Note', 'Hifadhi Hati ya Uwasilishaji'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    messageId: 'dnErr',
    initial: { ...blankShipment(), shippingMethod: 'Own Vehicle', trackingNumber: '', deliveryAddress: '' },
    validate: (values) =>
      shipmentProblem(
        values,
        lang('Select at least one item to deliver.', 'Chagua angalau bidhaa moja ya kuwasilisha.'),
      ),
    // Rows that aren't ticked are left out, and the others go at unit price 0 and tax rate 0: an
    // invoice of three lines with one unticked gives a note of two lines, with quantities but no
    // amounts.
    submit: (values) =>
      createDocument({
        ...shipmentInput(values),
        documentType: 'delivery_note',
        shippingMethod: values.shippingMethod,
        trackingNumber: values.trackingNumber.trim(),
        deliveryAddress: values.deliveryAddress.trim(),
      }),
    success: lang('Delivery note created.', 'Hati ya uwasilishaji imetengenezwa.'),
    failure: lang('Failed to save.', 'Imeshindwa kuhifadhi.'),
    body: (form) => <DeliveryFields form={form} />,
  });
}
