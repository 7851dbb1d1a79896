import { endOfDay, startOfDay } from '#contract/calendar-day.ts';
import type { StockMovement } from '#contract/inventory/stock.ts';
import { formatNumber, formatQuantity } from '#core/money.ts';
import type { StockPlace } from '../catalog/inventory-data.ts';

const TYPE_ALIASES: Record<string, string> = { sale_out: 'sale_issue', purchase_in: 'purchase_receipt' };

export const canonicalType = (type: string) => TYPE_ALIASES[type] ?? type;

/** Both days are included, and either may be empty. */
export function movedBetween(from: string, to: string): (movement: StockMovement) => boolean {
  // As instants, so that a long ledger is filtered by comparing texts.
  const [earliest, latest] = [from && startOfDay(from), to && endOfDay(to)];
  return (movement) => {
    const moment = movement.createdAt || movement.occurredAt;
    return moment >= earliest && (!latest || moment <= latest);
  };
}

/** `type` is a direction or a movement type. */
export function isOfType(movement: StockMovement, type: string): boolean {
  return movement.direction === type || canonicalType(movement.movementType) === canonicalType(type);
}

export function signedQuantity({ direction, quantity }: StockMovement): number {
  return direction === 'out' ? -quantity : quantity;
}

/** By item: how its quantity in that place, and its value in shillings, have changed since the end of a day. */
export function movedSince(ledger: readonly StockMovement[], day: string, { branchId, warehouseId }: StockPlace) {
  const closedAt = endOfDay(day);
  const moved = new Map<string, { quantity: number; value: number }>();
  for (const movement of ledger) {
    const isElsewhere = warehouseId ? movement.warehouseId !== warehouseId : branchId && movement.branchId !== branchId;
    if (movement.occurredAt <= closedAt || isElsewhere) continue;
    const { quantity, value } = moved.get(movement.itemId) ?? { quantity: 0, value: 0 };
    moved.set(movement.itemId, {
      quantity: quantity + signedQuantity(movement),
      value: value + (movement.bookValue ?? NaN),
    });
  }
  return moved;
}

export function quantityText(movement: StockMovement): string {
  const { movementType, valueAdjustment = 0, direction } = movement;
  if (movementType === 'cost_adjustment')
    return `${valueAdjustment < 0 ? '−' : '+'}TSh ${formatNumber(Math.abs(valueAdjustment), 2)}`;
  return (direction === 'in' ? '+' : '') + formatQuantity(signedQuantity(movement));
}
