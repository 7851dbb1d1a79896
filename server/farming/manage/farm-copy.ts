import { now } from '#contract/clock.ts';
import { farmBlobFrom } from '#contract/farming/manage/farm-blob.ts';
import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

export const farmCopy = defineCompanyValue<{ data: Partial<FarmBlob> | null; updatedAt: string | null }>(
  'farming-farm-records',
  { data: null, updatedAt: null },
  { module: 'contract_farming' },
);

export function farmBlobOf(context: TenantContext): FarmBlob {
  return farmBlobFrom(farmCopy.read(context).data ?? {});
}

/** Answers the copy's time. Devices tell copies apart by it, so no two share one. */
export function storeFarmCopy(context: TenantContext, data: Partial<FarmBlob>): string {
  const last = Date.parse(farmCopy.read(context).updatedAt ?? '') || 0;
  const updatedAt = new Date(Math.max(now().getTime(), last + 1)).toISOString();
  farmCopy.merge(context, { data, updatedAt });
  return updatedAt;
}
