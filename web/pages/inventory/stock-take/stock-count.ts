import { signal } from '@preact/signals';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { formatQuantity } from '#core/money.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { randomUuid } from '#core/uuid.ts';
import { inventoryData } from '../catalog/inventory-data.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import type { CountAdjustment } from './stock-take-history.ts';

export function signedText(quantity: number): string {
  return (quantity > 0 ? '+' : '') + formatQuantity(quantity);
}

function postAdjustment(
  sheetId: string,
  branchId: string,
  { itemId, systemQty, physicalQty, variance }: CountAdjustment,
) {
  const body = {
    branchId,
    itemId,
    movementType: variance > 0 ? ('adjustment_in' as const) : ('adjustment_out' as const),
    quantity: Math.abs(variance),
    narration: `Stock take adjustment: system ${systemQty}, counted ${physicalQty}`,
    createdByUserId: actingUserId(),
  };
  // The same key on a second try, in case the first was recorded and only its reply was lost.
  const key = [sheetId, itemId, systemQty, physicalQty].join(':');
  return inventoryData.call('POST /inventory/stock-movements', { body, headers: { 'idempotency-key': key } });
}

/** One count of one branch. It remembers what the server has recorded, so a second submission sends only the rest. */
export function startCount(branchId: string) {
  const sheetId = randomUuid();
  const counts = signal<ReadonlyMap<string, number>>(new Map());
  const recorded = signal<readonly CountAdjustment[]>([]);

  function adjustmentOf({ itemId, _qtyOnHand }: StockItem): CountAdjustment | undefined {
    const physicalQty = counts.value.get(itemId);
    if (physicalQty === undefined) return undefined;
    const systemQty = recorded.value.findLast((done) => done.itemId === itemId)?.physicalQty ?? _qtyOnHand;
    return { itemId, systemQty, physicalQty, variance: roundQuantity(physicalQty - systemQty) };
  }

  function enter(itemId: string, count: number | null): void {
    const next = new Map(counts.value);
    if (count === null) next.delete(itemId);
    else next.set(itemId, count);
    counts.value = next;
  }

  /** Answers whether every variance is now recorded. */
  async function submit(items: readonly StockItem[]): Promise<boolean> {
    const due = items.flatMap((item) => adjustmentOf(item) ?? []).filter(({ variance }) => variance !== 0);
    const results = await Promise.all(due.map((adjustment) => postAdjustment(sheetId, branchId, adjustment)));
    recorded.value = [...recorded.value, ...due.filter((_adjustment, index) => results[index]?.ok)];
    return results.every(({ ok }) => ok);
  }

  return { counts, recorded, adjustmentOf, enter, submit };
}

export type StockCount = ReturnType<typeof startCount>;
