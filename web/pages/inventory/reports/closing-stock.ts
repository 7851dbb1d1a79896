import { endOfDay } from '#contract/calendar-day.ts';
import { roundQuantity, type StockMovement } from '#contract/inventory/stock.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { signedQuantity } from '../stock/movement-rules.ts';

/**
 * What each item held at the end of a day: today's quantity less what has moved since, in one pass
 * over the ledger. The items' quantities are of one branch or of all, so the movements must be too.
 */
export function closingStock(
  items: readonly StockItem[],
  ledger: readonly StockMovement[],
  day: string,
  branchId: string,
) {
  const closedAt = endOfDay(day);
  const movedSince = new Map<string, number>();
  for (const movement of ledger) {
    if (movement.occurredAt <= closedAt || (branchId && movement.branchId !== branchId)) continue;
    movedSince.set(movement.itemId, (movedSince.get(movement.itemId) ?? 0) + signedQuantity(movement));
  }
  return items.map((item) => ({ item, quantity: roundQuantity(item._qtyOnHand - (movedSince.get(item.itemId) ?? 0)) }));
}
