import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { openPerson } from '#documents/document-mail.ts';
import { supplierName, supplierPath, suppliers } from '#features/suppliers/supplier-book.ts';
import { supplierBody, SupplierFields, supplierValues } from '#features/suppliers/supplier-fields.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { runRequest } from '#ui/run-request.ts';
import { failedText, orFailedText } from '../frame/failure-text.ts';

export function sendSupplierMessage(supplier: Vendor) {
  const { email, phone } = supplier;
  return openPerson({ name: supplierName(supplier), email, phone, messageGroup: 'procurement-supplier-message' });
}

export function editSupplier(supplier: Vendor): void {
  void openFormDialog({
    title: lang('Edit Supplier', 'Hariri Msambazaji'),
    submitLabel: lang('Save Changes', 'Hifadhi Mabadiliko'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    initial: supplierValues(supplier),
    submit: async (values) =>
      orFailedText(await tenantApi.put(supplierPath(supplier), { tenantId: tenantId(), ...supplierBody(values) })),
    success: lang('Supplier updated', 'Msambazaji amesasishwa'),
    onSaved: () => suppliers.invalidate(),
    body: ({ fields }) => <SupplierFields fields={fields} />,
  });
}

export function deleteSupplier(supplier: Vendor) {
  const name = supplierName(supplier);
  return runRequest({
    confirm: lang(
      `Delete supplier "${name}"? This cannot be undone.`,
      `Futa msambazaji "${name}"? Hatua hii haiwezi kutenduliwa.`,
    ),
    request: () => tenantApi.delete(supplierPath(supplier)),
    success: lang('Supplier deleted', 'Msambazaji amefutwa'),
    failure: failedText,
    reload: suppliers,
  });
}
