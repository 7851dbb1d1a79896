import { type OwnRates, tenantRates } from '#core/exchange-rates.ts';
import type { Result } from '#core/requests/request.ts';
import { VexlaBlobSync } from '#core/storage/blob-sync.ts';
import { changeTenantBlob, readTenantBlob } from '#core/storage/tenant-blob.ts';
import { outlivesFullDevice, tenantJson } from '#core/storage/tenant-storage.ts';

const BLOB_KEY = 'accounting-lookups';

export interface CustomTax {
  id: string;
  name: string;
  /** A percent: 7.5. */
  rate: number;
  description?: string;
}

/** A company's own taxes, units and fallback exchange rates, which follow it from device to device. */
export interface Lookups {
  /** Rates that replace those of the built-in taxes. */
  taxTypes?: Pick<CustomTax, 'id' | 'rate'>[];
  customTaxes?: CustomTax[];
  customUnits?: string[];
  exchangeRates?: OwnRates;
}

const taxOverrides = outlivesFullDevice(tenantJson<Lookups['taxTypes']>('vexla-tax-types:'));
const customTaxes = outlivesFullDevice(tenantJson<CustomTax[]>('vexla-custom-taxes:'));
const customUnits = outlivesFullDevice(tenantJson<string[]>('vexla-custom-units:'));

const listOf = <Entry>(stored: Entry[] | null | undefined) => (Array.isArray(stored) ? stored : []);

/** This device's copy. A component that calls it is drawn again when it changes. */
export function localLookups() {
  return {
    taxTypes: listOf(taxOverrides.read()),
    customTaxes: listOf(customTaxes.read()),
    customUnits: listOf(customUnits.read()),
    exchangeRates: tenantRates.read() ?? {},
  };
}

function keepLocally(lookups: Lookups): void {
  taxOverrides.write(lookups.taxTypes ?? null);
  customTaxes.write(lookups.customTaxes ?? null);
  customUnits.write(lookups.customUnits ?? null);
  tenantRates.write(lookups.exchangeRates ?? null);
}

const _lookupSync = VexlaBlobSync<Lookups>(BLOB_KEY, { loadLocal: localLookups, applyRemote: keepLocally });

export const readLookups = () => readTenantBlob<Lookups>(BLOB_KEY);

/** Works from a fresh read, so that a device that has heard nothing yet cannot wipe what the others added. */
export async function changeLookups(change: (current: Lookups) => Lookups): Promise<Result> {
  const written = await changeTenantBlob<Lookups>(BLOB_KEY, (stored) => {
    const current = stored ?? {};
    return { ...current, ...change(current) };
  });
  if (!written.ok) return written;
  keepLocally(written.data);
  // A newer pull drops the reply of one that began before this change.
  void _lookupSync.pull();
  return written;
}
