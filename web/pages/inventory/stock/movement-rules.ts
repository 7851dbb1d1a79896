import type { StockMovement } from '#contract/inventory/stock.ts';
import { formatNumber, formatQuantity } from '#core/money.ts';

const TYPE_ALIASES: Record<string, string> = { sale_out: 'sale_issue', purchase_in: 'purchase_receipt' };

export const canonicalType = (type: string) => TYPE_ALIASES[type] ?? type;

// The bounds of an East Africa day as moments, so that a long ledger is filtered by comparing texts.
function startOfDay(day: string): string {
  return new Date(`${day}T00:00:00+03:00`).toISOString();
}

export function endOfDay(day: string): string {
  return new Date(`${day}T23:59:59.999+03:00`).toISOString();
}

/** Both days are included, and either may be empty. */
export function movedBetween(from: string, to: string): (movement: StockMovement) => boolean {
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
