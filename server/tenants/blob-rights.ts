import { isDeepStrictEqual } from 'node:util';
import { BUILT_IN_TAX_RATES } from '#contract/accounting/other-tax.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { fieldsOf } from '#contract/fields.ts';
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

/** Lookups that are accounting's, and what each is while nobody has changed it. */
const RATES = { exchangeRates: {}, taxTypes: [] };

/** Whoever describes items may add a tax or a unit to the lookups, but changes no rate of exchange or of VAT. */
export function requireBlobWriter(context: MemberContext, key: string, data: Record<string, unknown>): void {
  requireBlobReader(context, key);
  if (key !== LOOKUPS) return;
  const stored = readBlob(context, key).data;
  const keepsRates = Object.entries(RATES).every(([name, unchanged]) =>
    isDeepStrictEqual(data[name] ?? unchanged, stored?.[name] ?? unchanged),
  );
  requireModule(context, keepsRates ? CATALOG_MODULES : ['accounting']);
}

/** The setting repeats the taxes of the lookups, the company's own among them. */
export function keepsTaxRates(context: MemberContext, taxTypes: unknown): boolean {
  const changed = readBlob(context, LOOKUPS).data?.taxTypes;
  const rates = new Map<unknown, unknown>(Object.entries(BUILT_IN_TAX_RATES));
  for (const { id, rate } of Array.isArray(changed) ? changed.map(fieldsOf) : []) rates.set(id, rate);
  const sent = Array.isArray(taxTypes) ? taxTypes.map(fieldsOf) : [];
  return sent.every(({ id, rate, custom }) => custom === true || rates.get(id) === rate);
}
