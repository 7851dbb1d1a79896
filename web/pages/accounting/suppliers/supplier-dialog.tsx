import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { supplierPath, suppliers } from '#features/suppliers/supplier-book.ts';
import {
  supplierBody,
  SupplierFields,
  type SupplierValues,
  supplierValues,
} from '#features/suppliers/supplier-fields.tsx';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { accountingApi } from '../accounting-api.ts';
import { partyStatuses } from '../parties/party-details.ts';

/** A new supplier is sent without its empty fields; an edit sends them, so that a field can be cleared. */
function saveSupplier(values: SupplierValues, stored: Vendor | undefined) {
  const writer = { tenantId: tenantId(), createdByUserId: actor.value?.userId };
  const fields = supplierBody(values);
  if (stored) return accountingApi.put(supplierPath(stored), { ...fields, ...writer, vendorId: stored.vendorId });
  const given = Object.entries(fields).filter(([, text]) => text);
  return accountingApi.post('/accounting/vendors', { ...Object.fromEntries(given), ...writer });
}

export function openNewVendorModal(stored?: Vendor) {
  return openFormDialog({
    id: 'newVendorOverlay',
    title: stored ? lang('Edit Supplier', 'Hariri Msambazaji') : lang('New Supplier', 'Msambazaji Mpya'),
    submitLabel: stored ? lang('Save Changes', 'Hifadhi Mabadiliko') : lang('Save Supplier', 'Hifadhi Msambazaji'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    messageId: 'newVendorErr',
    initial: {
      ...supplierValues({ ...stored, country: stored?.country || 'Tanzania' }),
      status: stored?.status ?? 'active',
    },
    submit: (values) => saveSupplier(values, stored),
    onSaved: () => suppliers.invalidate(),
    success: stored
      ? lang('Supplier updated.', 'Msambazaji amesasishwa.')
      : lang('Supplier created.', 'Msambazaji ameongezwa.'),
    failure: lang('Failed to save vendor.', 'Imeshindwa kuhifadhi msambazaji.'),
    body: ({ fields }) => (
      <>
        <SupplierFields fields={fields} />
        {stored && <SelectField field={fields.status} label={WORDS.status()} options={partyStatuses()} />}
      </>
    ),
  });
}
