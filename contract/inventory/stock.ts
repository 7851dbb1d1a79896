import type { Words } from '../wording.ts';

/** Quantities are kept to three decimals, so 0.1 - 0.4 is -0.3. */
export function roundQuantity(quantity: number): number {
  return Math.round(quantity * 1000) / 1000 || 0;
}

export type MovementType =
  | 'adjustment_in'
  | 'adjustment_out'
  | 'project_issue'
  | 'sale_issue'
  | 'sale_return'
  | 'purchase_receipt'
  | 'purchase_return'
  | 'cost_adjustment'
  | 'transfer_out'
  | 'transfer_in';

/** Whether a movement corrects the stock to what somebody has counted. */
export const isCount = (narration = ''): boolean =>
  /^(?:Stock take adjustment|Physical count set to)\b/.test(narration);

/** A count is stored with English words, by which it is known again, and a colon before its reason, if it has one. */
export function narrationWords(stored = ''): Words {
  const narration = stored.replace(/: *$/, '');
  return [
    narration,
    narration
      .replace(/^Stock take adjustment: system (\S+), counted (\S+)$/, 'Hesabu ya stoki: mfumo $1, iliyohesabiwa $2')
      .replace(/^Physical count set to (\S+) \(was (\S+)\)/, 'Idadi iliyohesabiwa ni $1 (ilikuwa $2)'),
  ];
}

export interface StockMovement {
  id: string;
  branchId: string;
  warehouseId?: string;
  itemId: string;
  itemName: string;
  movementType: MovementType;
  /** Absent when only the value changed. */
  direction?: 'in' | 'out';
  /** Never negative: the sign lies in the direction. */
  quantity: number;
  /** In the item's currency. */
  unitCost?: number;
  /** In shillings, on a movement that changes only the value. */
  valueAdjustment?: number;
  /** What it changed the value of the stock by in the books, in shillings. Production: may be absent. */
  bookValue?: number;
  narration: string;
  projectId?: string;
  /** The record that caused the movement. */
  referenceType?: string;
  referenceId?: string;
  occurredAt: string;
  createdAt: string;
}

/** What one shop or warehouse holds of one item. Cost and value are in the item's currency. */
export interface StockBalance {
  itemId: string;
  itemName: string;
  sku: string;
  unitOfMeasure?: string;
  branchId: string;
  warehouseId?: string;
  quantityOnHand: number;
  averageUnitCost: number;
  /** Shillings when absent. */
  currencyCode?: string;
  inventoryValue: number;
  /** Of stock in another currency: shillings for one unit of it, as the books carry the stock. Production: may be absent. */
  exchangeRate?: number;
  reorderLevel?: number | null;
  isBelowReorderLevel: boolean;
  /** The movement of the latest count, null before the first. Production: may be absent. */
  lastCountId?: string | null;
}
