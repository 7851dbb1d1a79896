import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { changeTenantBlob, readTenantBlob } from '#core/storage/blob-sync.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';

export interface CountAdjustment {
  itemId: string;
  systemQty: number;
  physicalQty: number;
  variance: number;
}

export interface StockTake {
  id: string;
  date: string;
  itemsCounted: number;
  adjustments: number;
  details: CountAdjustment[];
}

const BLOB_KEY = 'stock-takes';
const MOST_KEPT = 50;

const onThisDevice = tenantJson<StockTake[]>('vexla-stock-takes-');

function latestOf(...lists: (StockTake[] | null)[]): StockTake[] {
  const byId = new Map(lists.flatMap((list) => list ?? []).map((take) => [take.id, take]));
  return [...byId.values()].toSorted((first, second) => second.date.localeCompare(first.date)).slice(0, MOST_KEPT);
}

/** This device's takes and the company's, merged. The company's copy is written only after it has been read. */
export const stockTakes = createResource(async () => {
  const shared = await readTenantBlob<StockTake[]>(BLOB_KEY);
  const own = onThisDevice.read();
  if (!shared.ok) return own?.length ? succeed(own) : shared;

  const merged = latestOf(shared.data.data, own);
  onThisDevice.write(merged);
  const sharedIds = new Set(shared.data.data?.map(({ id }) => id));
  if (merged.some(({ id }) => !sharedIds.has(id))) {
    await changeTenantBlob<StockTake[]>(BLOB_KEY, (stored) => latestOf(stored, merged));
  }
  return succeed(merged);
});

export function recordStockTake(itemsCounted: number, details: CountAdjustment[]): void {
  const now = new Date();
  const take = {
    id: `ST-${now.getTime()}`,
    date: now.toISOString(),
    itemsCounted,
    adjustments: details.length,
    details,
  };
  onThisDevice.write(latestOf([take], onThisDevice.read()));
  void stockTakes.reload();
}
