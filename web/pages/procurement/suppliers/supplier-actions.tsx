/*
 * Carries out what a user can do to one supplier: write to it, edit it or delete it. Editing goes
 * through a form dialog and deleting through a confirmed request. Both pass the supplier record
 * itself as the path parameters, which fills the :vendorId placeholder, and both name the shared
 * suppliers resource as what has to be loaded again afterwards.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { openPerson } from '#documents/document-mail.ts';
import { failedText, orFailedText } from '#features/purchase-orders/failure-text.ts';
import { withLeftDocuments } from '#features/suppliers/left-documents.ts';
import { tidyTexts } from '#features/suppliers/party-texts.ts';
import { supplierName, suppliers } from '#features/suppliers/supplier-book.ts';
import { SupplierFields, supplierValues } from '#features/suppliers/supplier-fields.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';

export function sendSupplierMessage(supplier: Vendor) {
  const { email, phone } = supplier;
  return openPerson({ name: supplierName(supplier), email, phone, messageGroup: 'procurement-supplier-message' });
}

/**
 * The same supplierValues gives the form its starting values and goes to editedRecord, so both see
 * the record in one shape. A field added to the form has to be added there too, or it starts
 * without a value.
 */
export function editSupplier(supplier: Vendor): void {
  void openFormDialog({
    title: lang('Edit Supplier', 'Hariri Msambazaji'),
    submitLabel: lang('Save Changes', 'Hifadhi Mabadiliko'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    initial: supplierValues(supplier),
    record: editedRecord(suppliers, 'vendorId', supplier, supplierValues),
    async submit(values) {
      // The typed texts are tidied only on the way out, so the fields keep what the user typed if
      // the save fails.
      const body = tidyTexts(values);
      return orFailedText(await companyData.call('PUT /accounting/vendors/:vendorId', { params: supplier, body }));
    },
    // The message is built from the server's reply and not fixed beforehand, because
    // withLeftDocuments needs the saved result to word it.
    success: (saved) => withLeftDocuments(lang('Supplier updated', 'Msambazaji amesasishwa'), saved, 'supplier'),
    onSaved: () => suppliers.invalidate(),
    body: ({ fields }) => <SupplierFields fields={fields} />,
  });
}

export function deleteSupplier(supplier: Vendor) {
  // The name is put into the question in both languages, so the user can see which supplier is
  // about to go before confirming.
  const name = supplierName(supplier);
  return runRequest({
    confirm: lang(
      `Delete supplier "${name}"? This cannot be undone.`,
      `Futa msambazaji "${name}"? Hatua hii haiwezi kutenduliwa.`,
    ),
    request: () => companyData.call('DELETE /accounting/vendors/:vendorId', { params: supplier, bare: true }),
    success: lang('Supplier deleted', 'Msambazaji amefutwa'),
    failure: failedText,
    reload: suppliers,
  });
}
