/*
 * Opens a form dialog that stores a new supplier and hands it back to the caller. The values go
 * through `createSupplier`, which posts them to procurement or else to accounting, and `normalize`
 * evens out the two kinds of reply. A save also invalidates the shared supplier book.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import type { ServedVendor } from '#contract/accounting/supplier-requests.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { givenTexts } from './party-texts.ts';
import { suppliers } from './supplier-book.ts';
import { SupplierFields, type SupplierValues, supplierValues } from './supplier-fields.tsx';

export type NewSupplier = Vendor & { supplierId: string; name: string };

/** Procurement and accounting name a supplier's fields differently. */
function normalize(saved: ServedVendor, typedName: string): NewSupplier {
  // Each pair of names fills in for the other: a reply with only `supplierId: 'S1'` gives
  // `vendorId` 'S1' too. `||` lets an empty string fall through as well. The spread must come
  // first, or its blank defaults would overwrite the values found below.
  return {
    ...supplierValues(saved),
    vendorId: saved.vendorId || saved.supplierId || '',
    supplierId: saved.supplierId || saved.vendorId || '',
    displayName: saved.displayName || saved.name || typedName,
    name: saved.name || saved.displayName || typedName,
    email: saved.email || saved.emailAddress || '',
    phone: saved.phone || saved.phoneNumber || '',
    status: saved.status ?? 'active',
  };
}

async function createSupplier(values: SupplierValues) {
  const displayName = values.displayName.trim();
  // `givenTexts` leaves out empty texts, so the name is set after the spread to be in the body in
  // any case.
  const body = { ...givenTexts(values), displayName, createdByUserId: actingUserId() };
  const first = await companyData.call('POST /procurement/suppliers', { body });
  // Only a clear refusal is tried again: after a lost reply the supplier may well exist.
  const isClosed = first.status === 403 || first.status === 404;
  const result = isClosed ? await companyData.call('POST /accounting/vendors', { body }) : first;
  // The record may come wrapped in `vendor` or be the reply itself.
  return mapResult(result, (saved) => normalize(saved.vendor ?? saved, displayName));
}

interface QuickSupplierOptions {
  displayName?: string;
  onCreated?: (supplier: NewSupplier) => unknown;
  onCancel?: () => unknown;
}

/** Adds a supplier from any page. Resolves with them, or with nothing when closed. */
export async function openCreate(options: QuickSupplierOptions = {}): Promise<NewSupplier | undefined> {
  const supplier = await openFormDialog({
    title: lang('Add Supplier', 'Ongeza Msambazaji'),
    submitLabel: lang('Save Supplier', 'Hifadhi Msambazaji'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    initial: supplierValues({ displayName: options.displayName, country: 'Tanzania' }),
    submit: createSupplier,
    onSaved: () => suppliers.invalidate(),
    success: lang('Supplier created.', 'Msambazaji ameongezwa.'),
    body: ({ fields }) => <SupplierFields fields={fields} />,
  });
  // Either callback runs before the promise resolves, and neither is awaited.
  if (supplier) options.onCreated?.(supplier);
  else options.onCancel?.();
  return supplier;
}

// Lets code that does not import this module open the dialog, once the module has been loaded.
Object.assign(globalThis, { VexlaSupplier: { openCreate } });
