import type { Vendor } from '#contract/accounting/party.ts';
import { api, mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantId } from '#core/session/session-store.ts';

/** The one supplier book, oldest first. */
export const suppliers = createResource(async () => {
  const result = await api.get<{ vendors?: Vendor[]; items?: Vendor[] }>('/accounting/vendors', {
    query: { tenantId: tenantId() },
  });
  return mapResult(result, (reply) => reply.vendors ?? reply.items ?? []);
});

export function supplierPath({ vendorId }: Vendor): string {
  return `/accounting/vendors/${encodeURIComponent(vendorId)}`;
}

export function supplierName({ displayName, companyName }: Vendor): string {
  return displayName || companyName || '??';
}
