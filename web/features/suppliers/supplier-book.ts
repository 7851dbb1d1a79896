import type { Vendor } from '#contract/accounting/party.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';

/** The one supplier book, oldest first. */
export const suppliers = createResource(async () => {
  const result = await tenantApi.get<{ vendors?: Vendor[]; items?: Vendor[] }>('/accounting/vendors');
  return mapResult(result, (reply) => reply.vendors ?? reply.items ?? []);
});

export function supplierPath({ vendorId }: Vendor): string {
  return `/accounting/vendors/${encodeURIComponent(vendorId)}`;
}

export function supplierName({ displayName, companyName }: Vendor): string {
  return displayName || companyName || '??';
}
