import { endOfDay } from '#contract/calendar-day.ts';
import { roundQuantity, type StockMovement } from '#contract/inventory/stock.ts';
import type { StockPlace } from '../catalog/inventory-data.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { signedQuantity } from '../stock/movement-rules.ts';

/**
 * What each item held at the end of a day: today's quantity less what has moved since, in one pass
 * over the ledger. The items' quantities are those of one place, so the movements must be too.
 */
export function closingStock(
  items: readonly StockItem[],
  ledger: readonly StockMovement[],
  day: string,
  { branchId, warehouseId }: StockPlace,
) {
  const closedAt = endOfDay(day);
  const movedSince = new Map<string, number>();
  for (const movement of ledger) {
    const isElsewhere = warehouseId ? movement.warehouseId !== warehouseId : branchId && movement.branchId !== branchId;
    if (movement.occurredAt <= closedAt || isElsewhere) continue;
    movedSince.set(movement.itemId, (movedSince.get(movement.itemId) ?? 0) + signedQuantity(movement));
  }
  return items.map((item) => ({ item, quantity: roundQuantity(item._qtyOnHand - (movedSince.get(item.itemId) ?? 0)) }));
}
