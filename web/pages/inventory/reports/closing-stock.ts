import { endOfDay } from '#contract/calendar-day.ts';
import { roundQuantity, type StockMovement } from '#contract/inventory/stock.ts';
import { roundMoney } from '#contract/money.ts';
import type { StockPlace } from '../catalog/inventory-data.ts';
import { averageCost, stockValue } from '../catalog/item-money.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { signedQuantity } from '../stock/movement-rules.ts';

/**
 * What each item held at the end of a day, and what that was worth in shillings: today's stock less what has moved since,
 * in one pass over the ledger. The items' quantities are those of one place, so the movements must be too.
 */
export function closingStock(
  items: readonly StockItem[],
  ledger: readonly StockMovement[],
  day: string,
  { branchId, warehouseId }: StockPlace,
) {
  const closedAt = endOfDay(day);
  const movedSince = new Map<string, { quantity: number; value: number }>();
  for (const movement of ledger) {
    const isElsewhere = warehouseId ? movement.warehouseId !== warehouseId : branchId && movement.branchId !== branchId;
    if (movement.occurredAt <= closedAt || isElsewhere) continue;
    const { quantity, value } = movedSince.get(movement.itemId) ?? { quantity: 0, value: 0 };
    movedSince.set(movement.itemId, {
      quantity: quantity + signedQuantity(movement),
      value: value + (movement.bookValue ?? NaN),
    });
  }
  return items.map((item) => {
    const since = movedSince.get(item.itemId) ?? { quantity: 0, value: 0 };
    const quantity = roundQuantity(item._qtyOnHand - since.quantity);
    // Where a server doesn't tell what a movement was worth, only today's average is known.
    const isKnown = !Number.isNaN(since.value);
    return {
      item,
      quantity,
      value: isKnown ? roundMoney(stockValue(item) - since.value) : quantity * averageCost(item),
    };
  });
}
