/*
 * Builds what can be done with one supplier: message, edit, delete and show its details. The
 * list's row menu and the detail view share supplierActions, and the detail view also passes its
 * own close function so that editing or deleting ends it. A supplier known only by ID is first
 * looked up in the suppliers book and then shown the same way.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { accountingData } from '../accounting-api.ts';
import { showRecord } from '../frame/record-dialog.tsx';
import { messageAction, partyFacts } from '../parties/party-details.ts';

export const SUPPLIER_MESSAGES = 'accounting-vendor-message';

/**
 * Only a true result makes the caller leave the detail view.
 */
function deleteVendorAction(supplier: Vendor): Promise<boolean> {
  return runRequest({
    confirm: {
      message: lang(
        'Delete this vendor? This cannot be undone.',
        'Futa msambazaji huyu? Hatua hii haiwezi kutenduliwa.',
      ),
      danger: true,
    },
    request: () => accountingData.call('DELETE /accounting/vendors/:vendorId', { params: supplier, bare: true }),
    success: lang('Supplier deleted.', 'Msambazaji amefutwa.'),
    failure: lang('Failed to delete vendor.', 'Imeshindwa kufuta msambazaji.'),
    reload: suppliers,
  });
}

/** `leave` closes the detail view, for actions that end it. */
export function supplierActions(supplier: Vendor, leave?: () => void) {
  // Loads the form's code before leaving the detail view, so that a load that yields nothing
  // leaves the view open.
  async function edit() {
    const code = await forDialog(import('./supplier-dialog.tsx'));
    if (!code) return;
    leave?.();
    void code.openNewVendorModal(supplier);
  }
  // The message action must stay first: the supplier list takes it off by position to slip View in
  // after it.
  return [
    messageAction(supplier, SUPPLIER_MESSAGES),
    { label: WORDS.edit(), run: edit },
    { label: WORDS.delete(), danger: true, run: async () => (await deleteVendorAction(supplier)) && leave?.() },
  ];
}

export function viewVendor(supplier: Vendor): void {
  showRecord((close) => ({
    id: 'vendorDetailModal',
    title: lang('Supplier: ', 'Msambazaji: ') + supplier.displayName,
    facts: [{ label: lang('Supplier ID', 'Namba ya Msambazaji'), value: supplier.vendorId }, ...partyFacts(supplier)],
    actions: supplierActions(supplier, close),
  }));
}

/**
 * Ends quietly when forDialog gives nothing, and shows an error toast when the book failed to load
 * or holds no supplier with this ID.
 */
export async function viewVendorById(id: string): Promise<void> {
  const book = await forDialog(suppliers.load());
  if (!book) return;
  if (!book.ok) return toast(failureText(book), 'error');
  const supplier = book.data.find(({ vendorId }) => vendorId === id);
  if (supplier) viewVendor(supplier);
  else toast(lang('Supplier not found.', 'Msambazaji hakupatikana.'), 'error');
}
