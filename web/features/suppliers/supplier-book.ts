/*
 * Loads the company's suppliers into one shared resource and gives the name to show for each.
 * Served records pass through `vendorFrom`, so that readers of the book meet only the field names
 * of `Vendor`.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import type { ServedVendor } from '#contract/accounting/supplier-requests.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { toast } from '#ui/feedback/toast.tsx';

/**
 * The fields named here are taken out of `vendor`, so the spread below does not carry them on. A
 * record without a display or company name goes by `name`, then by its code.
 */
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
export const suppliers = createResource(
  async () => {
    const result = await companyData.call('GET /accounting/vendors');
    // A reply with neither list counts as an empty book, not as a failure.
    return mapResult(result, (reply) => (reply.vendors ?? reply.items ?? []).map(vendorFrom));
  },
  {
    tellStale: (failure) =>
      toast(lang('Failed to load suppliers: ', 'Imeshindwa kupakia wasambazaji: ') + failureText(failure), 'error'),
  },
);

export function supplierName({ displayName, companyName }: Vendor): string {
  return displayName || companyName || '??';
}
