import type { Vendor } from '#contract/accounting/party.ts';
import type { ServedVendor } from '#contract/accounting/supplier-requests.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { toast } from '#ui/feedback/toast.tsx';

function vendorFrom({
  supplierId = '',
  supplierCode,
  name,
  emailAddress,
  phoneNumber,
  ...vendor
}: ServedVendor): Vendor {
  return {
    ...vendor,
    vendorId: vendor.vendorId || supplierId,
    displayName: vendor.displayName || vendor.companyName || name || supplierCode || '',
    email: vendor.email || emailAddress,
    phone: vendor.phone || phoneNumber,
  };
}

/** The one supplier book, oldest first. */
export const suppliers = createResource(async () => {
  const result = await companyData.call('GET /accounting/vendors');
  return mapResult(result, (reply) => (reply.vendors ?? reply.items ?? []).map(vendorFrom));
});

/** Opens an editor on the supplier as the book now has them: saving sends every field, also those a colleague changed. */
export async function editCurrentSupplier(listed: Vendor, edit: (current: Vendor) => unknown): Promise<void> {
  const book = await suppliers.reload({ quietly: true });
  const current = book.ok ? book.data.find(({ vendorId }) => vendorId === listed.vendorId) : listed;
  if (current) edit(current);
  else toast(lang('Supplier not found', 'Msambazaji hakupatikana'), 'error');
}

export function supplierName({ displayName, companyName }: Vendor): string {
  return displayName || companyName || '??';
}
