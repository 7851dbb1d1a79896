import { roundQuantity } from '#contract/inventory/stock.ts';
import { toMinorUnits } from '#contract/money.ts';

/** Stock in one place. `cost` is a unit's cost in the item's currency, `bookCost` the same in shillings. */
export interface Holding {
  quantity: number;
  cost: number;
  bookCost: number;
}

/** Signed, in the same two currencies. */
export interface HoldingChange {
  quantity: number;
  value: number;
  bookValue: number;
}

/** What the Inventory account carries for the holding, in minor units. */
export function carriedValue({ quantity, bookCost }: Holding): number {
  return toMinorUnits(quantity * bookCost);
}

/** 10 at 2,400 and 10 more at 2,600 make 20 at 2,500. */
export function applyChange(held: Holding, change: HoldingChange): Holding {
  const quantity = roundQuantity(held.quantity + change.quantity);
  const value = held.quantity * held.cost + change.value;
  const bookValue = held.quantity * held.bookCost + change.bookValue;
  if (held.quantity >= 0 && quantity > 0 && value >= 0 && bookValue >= 0) {
    return { quantity, cost: value / quantity, bookCost: bookValue / quantity };
  }
  // An empty or oversold shelf has nothing to average: it takes the cost of what moved.
  if (change.quantity === 0 || (change.quantity < 0 && held.cost > 0)) return { ...held, quantity };
  return { quantity, cost: change.value / change.quantity, bookCost: change.bookValue / change.quantity };
}
