/*
 * Opens the two dialogs for a vendor: a form that creates or edits one, and a read-only view of
 * its stored facts. The form starts from the vendor's values, and submitting it either posts a new
 * record or puts the changes over the stored one. Whether a stored vendor was passed decides the
 * title, the starting values and the request. After a successful save the shared supplier book is
 * invalidated, so that lists drawn from it do not keep the old record.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { givenTexts, tidyTexts } from '#features/suppliers/party-texts.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { SupplierFields, supplierValues, type SupplierValues } from '#features/suppliers/supplier-fields.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';

/**
 * Property name, English label and Swahili label of each detail, in display order. The details
 * dialog and the CSV export both map over this list, so an entry added here appears in both. The
 * const assertion keeps the names literal, so that vendor[name] can be type-checked.
 */
export const DETAIL_FIELDS = [
  ['companyName', 'Company', 'Kampuni'],
  ['contactPerson', 'Contact', 'Mhusika'],
  ['email', 'Email', 'Barua pepe'],
  ['phone', 'Phone', 'Simu'],
  ['tin', 'TIN', 'TIN'],
  ['vrn', 'VRN', 'VRN'],
  ['address', 'Address', 'Anwani'],
  ['city', 'City', 'Jiji'],
  ['country', 'Country', 'Nchi'],
] as const;

/** A new vendor is sent without its empty fields; an edit sends them, so that a field can be cleared. */
async function saveVendor(values: SupplierValues, stored: Vendor | undefined) {
  const maker = { displayName: values.displayName.trim(), createdByUserId: actingUserId() };
  const result = stored
    ? await companyData.call('PUT /accounting/vendors/:vendorId', {
        params: { vendorId: stored.vendorId },
        body: { ...tidyTexts(values), ...maker, vendorId: stored.vendorId },
      })
    : await companyData.call('POST /accounting/vendors', { body: { ...givenTexts(values), ...maker } });
  // A failure comes back as a finished sentence, a success as the result itself, so a caller has
  // to tell the two apart.
  return result.ok
    ? result
    : lang('Failed: ', 'Imeshindwa: ') + failureText(result, lang('Unknown error', 'Hitilafu isiyojulikana'));
}

export function openVendorEditor(stored?: Vendor) {
  return openFormDialog<SupplierValues, unknown>({
    title: stored ? lang('Edit Vendor', 'Hariri Msambazaji') : lang('New Vendor', 'Msambazaji Mpya'),
    submitLabel: lang('Save Vendor', 'Hifadhi Msambazaji'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    initial: supplierValues(stored ?? {}),
    record: editedRecord(suppliers, 'vendorId', stored, supplierValues),
    // The vendor id is taken from the record the dialog was opened with, since the form values do
    // not decide which vendor is written.
    submit: (values) => saveVendor(values, stored),
    onSaved: suppliers.invalidate,
    body: ({ fields }) => <SupplierFields fields={fields} />,
  });
}

export function viewInvVendor(vendor: Vendor) {
  return openDialog(() => (
    <Dialog title={vendor.displayName || '—'}>
      <Facts
        facts={[
          { label: lang('Vendor ID', 'Kitambulisho'), value: vendor.vendorId, wide: true },
          ...DETAIL_FIELDS.map(([name, english, swahili]) => ({ label: lang(english, swahili), value: vendor[name] })),
        ]}
      />
    </Dialog>
  ));
}
