/*
 * Keeps stock takes in a list on this device until the company's shared blob has them. Recording
 * saves to the device and reloads the resource, which merges both lists, writes the result back if
 * the company lacks a take, and then clears what was sent.
 */
import { inOrder } from '#contract/in-order.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { changeTenantBlob, readTenantBlob } from '#core/storage/tenant-blob.ts';
import { memberJson, outlivesFullDevice } from '#core/storage/tenant-storage.ts';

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

/** The company's list has not heard of these. */
const unsent = outlivesFullDevice(memberJson<StockTake[]>('vexla-stock-takes-'));

/**
 * For a repeated id the later list wins. With 50 takes kept and one newer added, the oldest drops
 * out.
 */
function latestOf(...lists: (StockTake[] | null)[]): StockTake[] {
  const byId = new Map(lists.flatMap((list) => list ?? []).map((take) => [take.id, take]));
  return [...byId.values()].toSorted((first, second) => inOrder(second.date, first.date)).slice(0, MOST_KEPT);
}

/**
 * Reads the device's list again, so a take recorded during the upload is not dropped with the sent
 * ones.
 */
function forget(sent: StockTake[]): void {
  const left = (unsent.read() ?? []).filter(({ id }) => !sent.some((take) => take.id === id));
  unsent.write(left.length > 0 ? left : null);
}

/** This device's takes and the company's, merged. The company's copy is written only after it has been read. */
export const stockTakes = createResource(async () => {
  const shared = await readTenantBlob<StockTake[]>(BLOB_KEY);
  const own = unsent.read() ?? [];
  if (!shared.ok) return own.length > 0 ? succeed(own) : shared;

  const merged = latestOf(shared.data.data, own);
  const sharedIds = new Set(shared.data.data?.map(({ id }) => id));
  const isComplete = merged.every(({ id }) => sharedIds.has(id));
  // Merges again with what is stored at the time of writing, so takes added by another device
  // since the read survive.
  const sent = isComplete || (await changeTenantBlob<StockTake[]>(BLOB_KEY, (stored) => latestOf(stored, merged))).ok;
  if (sent) forget(own);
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
  unsent.write(latestOf([take], unsent.read()));
  void stockTakes.reload();
}
