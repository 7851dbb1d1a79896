import { today } from '#contract/calendar-day.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';

export type AdjustmentMode = 'set' | 'add' | 'remove' | 'transfer';

export interface Adjustment {
  mode: AdjustmentMode;
  quantity: number;
  /** 0 when none was given. */
  unitCost: number;
  narration: string;
  projectId: string;
}

interface PlannedMovement {
  movementType: 'adjustment_in' | 'adjustment_out' | 'project_issue';
  quantity: number;
  narration: string;
  unitCost?: number;
  projectId?: string;
}

/** An earlier day is recorded at midday in East Africa, so that it falls on that day. */
export function momentOf(day: string): string {
  return (day === today() ? new Date() : new Date(`${day}T12:00:00+03:00`)).toISOString();
}

/** The movement that takes a branch from what it holds to what was entered, or why there is none. */
export function planAdjustment(
  { mode, quantity, unitCost, narration, projectId }: Adjustment,
  held: { quantity: number; cost: number },
): PlannedMovement | 'unchanged' | 'cost_needed' {
  const signed = mode === 'remove' ? -quantity : quantity;
  const change = roundQuantity(mode === 'set' ? quantity - held.quantity : signed);
  if (change === 0) return 'unchanged';

  const common = {
    quantity: Math.abs(change),
    narration: mode === 'set' ? `Physical count set to ${quantity} (was ${held.quantity}): ${narration}` : narration,
    ...(projectId && { projectId }),
  };
  if (change < 0) return { ...common, movementType: projectId ? 'project_issue' : 'adjustment_out' };
  const cost = unitCost > 0 ? unitCost : held.cost;
  if (cost > 0) return { ...common, movementType: 'adjustment_in', unitCost: cost };
  // An empty shelf is worth nothing, whatever was sold from it.
  return mode === 'set' && quantity === 0 ? { ...common, movementType: 'adjustment_in' } : 'cost_needed';
}
