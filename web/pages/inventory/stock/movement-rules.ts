import { endOfDay, startOfDay } from '#contract/calendar-day.ts';
import type { StockMovement } from '#contract/inventory/stock.ts';
import { formatNumber, formatQuantity } from '#core/money.ts';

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

export function quantityText(movement: StockMovement): string {
  const { movementType, valueAdjustment = 0, direction } = movement;
  if (movementType === 'cost_adjustment')
    return `${valueAdjustment < 0 ? '−' : '+'}TSh ${formatNumber(Math.abs(valueAdjustment), 2)}`;
  return (direction === 'in' ? '+' : '') + formatQuantity(signedQuantity(movement));
}
