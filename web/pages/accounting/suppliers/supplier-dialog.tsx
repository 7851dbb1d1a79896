/*
 * Opens one form for both new and existing suppliers; whether a stored supplier is passed decides
 * the titles, the request and the status field. The values start from the stored record and go
 * through saveSupplier as a POST or a PUT. A save then invalidates the shared suppliers book, so
 * that its readers don't keep the old record.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { withLeftDocuments } from '#features/suppliers/left-documents.ts';
import { givenTexts, tidyTexts } from '#features/suppliers/party-texts.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { SupplierFields, type SupplierValues, supplierValues } from '#features/suppliers/supplier-fields.tsx';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { accountingData } from '../accounting-api.ts';
import { partyStatuses } from '../parties/party-details.ts';

type Values = SupplierValues & { status: NonNullable<Vendor['status']> };

/**
 * A missing or empty country becomes Tanzania, while status falls back to active only when it is
 * null or undefined.
 */
const valuesOf = (from: Partial<Vendor>): Values => ({
  ...supplierValues({ ...from, country: from.country || 'Tanzania' }),
  status: from.status ?? 'active',
});

/** A new supplier is sent without its empty fields; an edit sends them, so that a field can be cleared. */
function saveSupplier({ status, ...texts }: Values, stored: Vendor | undefined) {
  const createdByUserId = actingUserId();
  if (!stored) {
    // The trimmed displayName follows the spread, so it is sent even if givenTexts left it out.
    // The status isn't sent for a new supplier.
    const body = { ...givenTexts(texts), displayName: texts.displayName.trim(), createdByUserId };
    return accountingData.call('POST /accounting/vendors', { body });
  }
  const { vendorId } = stored;
  // Status is sent only when it differs from the stored one, a missing status counting as active.
  // For a supplier without one, leaving the form at active gives {}, and another choice gives {
  // status }.
  const changed = status === (stored.status ?? 'active') ? {} : { status };
  const body = { ...tidyTexts(texts), ...changed, createdByUserId, vendorId };
  return accountingData.call('PUT /accounting/vendors/:vendorId', { params: { vendorId }, body });
}

export function openNewVendorModal(stored?: Vendor) {
  return openFormDialog({
    id: 'newVendorOverlay',
    title: stored ? lang('Edit Supplier', 'Hariri Msambazaji') : lang('New Supplier', 'Msambazaji Mpya'),
    submitLabel: stored ? lang('Save Changes', 'Hifadhi Mabadiliko') : lang('Save Supplier', 'Hifadhi Msambazaji'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    messageId: 'newVendorErr',
    initial: valuesOf(stored ?? {}),
    record: editedRecord(suppliers, 'vendorId', stored, valuesOf),
    submit: (values) => saveSupplier(values, stored),
    onSaved: () => suppliers.invalidate(),
    success: (saved) =>
      stored
        ? withLeftDocuments(lang('Supplier updated.', 'Msambazaji amesasishwa.'), saved, 'supplier')
        : lang('Supplier created.', 'Msambazaji ameongezwa.'),
    failure: lang('Failed to save vendor.', 'Imeshindwa kuhifadhi msambazaji.'),
    // The status field appears only for an edit, in step with saveSupplier, which leaves status
    // out of the POST.
    body: ({ fields }) => (
      <>
        <SupplierFields fields={fields} />
        {stored && <SelectField field={fields.status} label={WORDS.status()} options={partyStatuses()} />}
      </>
    ),
  });
}
