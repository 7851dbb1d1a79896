import { isDeepStrictEqual } from 'node:util';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { CATALOG_MODULES } from '#server/inventory/inventory-modules.ts';
import { requireAdmin, requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { readBlob } from './blobs.ts';

/** Blobs that hold one module's records, which only its members may see or change. */
const OWNING_MODULES = new Map<string, ModuleKey[]>([
  ['stock-takes', ['inventory']],
  ['mfg-locations', ['manufacturing']],
]);

/** Every form that names a unit or a tax reads them. */
const LOOKUPS = 'accounting-lookups';

/** One that no module owns is for administrators. */
export function requireBlobReader(context: MemberContext, key: string): void {
  const owners = key.startsWith('teamwork-') ? (['teamwork'] as const) : OWNING_MODULES.get(key);
  if (owners) requireModule(context, owners);
  else if (key !== LOOKUPS) requireAdmin(context.member);
}

/** Whoever describes items may add a tax or a unit to the lookups, but their exchange rates are accounting's. */
export function requireBlobWriter(context: MemberContext, key: string, data: Record<string, unknown>): void {
  requireBlobReader(context, key);
  if (key !== LOOKUPS) return;
  const keepsRates = isDeepStrictEqual(data.exchangeRates ?? {}, readBlob(context, key).data?.exchangeRates ?? {});
  requireModule(context, keepsRates ? CATALOG_MODULES : ['accounting']);
}
