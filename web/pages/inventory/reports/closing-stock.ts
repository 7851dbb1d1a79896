import { roundQuantity, type StockMovement } from '#contract/inventory/stock.ts';
import { roundMoney } from '#contract/money.ts';
import type { StockPlace } from '../catalog/inventory-data.ts';
import { averageCost, stockValue } from '../catalog/item-money.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { movedSince } from '../stock/movement-rules.ts';

/**
 * What each item held at the end of a day, and what that was worth in shillings: today's stock less what has moved since,
 * in one pass over the ledger. The items' quantities are those of one place, so the movements must be too.
 */
export function closingStock(
  items: readonly StockItem[],
  ledger: readonly StockMovement[],
  day: string,
  place: StockPlace,
) {
  const moved = movedSince(ledger, day, place);
  return items.map((item) => {
    const since = moved.get(item.itemId) ?? { quantity: 0, value: 0 };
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
