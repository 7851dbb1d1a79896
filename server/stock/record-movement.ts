import { inBoth } from '#contract/both-languages.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { MovementType } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { toMinorUnits } from '#contract/money.ts';
import type { Source } from '#server/ledger/journal-tables.ts';
import { credit, debit, deleteEntries, postEntry } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { applyChange, carriedValue, type Holding, type HoldingChange } from './moving-average.ts';
import { holdings, movements, type MovementRecord, type Place } from './stock-records.ts';

export interface MovementDetails {
  narration?: string | undefined;
  /** A moment, or a calendar day; now when absent. */
  occurredAt?: string | undefined;
  projectId?: string | undefined;
  source?: Source | undefined;
  /** The account opposite Inventory, when it is not the movement type's usual one. */
  counterAccount?: string | undefined;
}

const COUNTER_ACCOUNTS: Record<MovementType, string> = {
  adjustment_in: ACCOUNT.stockAdjustments,
  adjustment_out: ACCOUNT.stockAdjustments,
  project_issue: ACCOUNT.projectMaterials,
  sale_issue: ACCOUNT.costOfSales,
  sale_return: ACCOUNT.costOfSales,
  purchase_receipt: ACCOUNT.goodsReceivedNotInvoiced,
  purchase_return: ACCOUNT.goodsReceivedNotInvoiced,
  cost_adjustment: ACCOUNT.goodsReceivedNotInvoiced,
  // Each branch books its half of a transfer, and the halves cancel out.
  transfer_out: ACCOUNT.stockInTransit,
  transfer_in: ACCOUNT.stockInTransit,
};

export const holdingId = (itemId: string, { warehouseId }: Place) => `${itemId}:${warehouseId}`;

export function holdingAt(context: TenantContext, itemId: string, place: Place): Holding {
  return holdings.find(context, holdingId(itemId, place)) ?? { quantity: 0, cost: 0, bookCost: 0 };
}

/** Answers by how many minor units the carried value changed. */
function changeHolding(context: TenantContext, itemId: string, place: Place, change: HoldingChange): number {
  const id = holdingId(itemId, place);
  const before = holdingAt(context, itemId, place);
  const after = applyChange(before, change);
  if (holdings.find(context, id)) holdings.update(context, id, after);
  else holdings.insert(context, { ...after, id, itemId, branchId: place.branchId, warehouseId: place.warehouseId });
  return carriedValue(after) - carriedValue(before);
}

function momentOf(occurredAt: string | undefined): string {
  // A bare day is read as midday in East Africa, so that it is that day everywhere.
  const moment = new Date(occurredAt?.length === 10 ? `${occurredAt}T12:00:00+03:00` : occurredAt || Date.now());
  if (Number.isNaN(moment.getTime())) refuse(400, 'invalid_date', ['The date is not valid.', 'Tarehe si sahihi.']);
  return moment.toISOString();
}

function quantityFields({ quantity, value, bookValue }: HoldingChange) {
  if (quantity === 0) return { quantity, valueAdjustment: bookValue };
  const direction: 'in' | 'out' = quantity > 0 ? 'in' : 'out';
  return { direction, quantity: Math.abs(quantity), unitCost: value / quantity };
}

interface Movement extends MovementDetails {
  item: Item;
  place: Place;
  movementType: MovementType;
  change: HoldingChange;
}

/**
 * The one way that stock changes: the holding, the movement and the journal entry together. Where the
 * shelf cannot carry the value, as after overselling, the difference is cost of sales, so the
 * Inventory account always equals the holdings.
 */
export function recordMovement(context: TenantContext, movement: Movement): MovementRecord {
  const { item, place, movementType, change, narration = '', projectId, source } = movement;
  const carried = changeHolding(context, item.itemId, place, change);
  const record = movements.insert(context, {
    ...place,
    ...quantityFields(change),
    itemId: item.itemId,
    itemName: item.name,
    movementType,
    narration,
    projectId,
    referenceType: source?.type,
    referenceId: source?.id,
    occurredAt: momentOf(movement.occurredAt),
    bookValue: change.bookValue,
    carried,
  });

  const nominal = toMinorUnits(change.bookValue);
  postEntry(context, {
    date: record.occurredAt,
    narration: [item.name, narration].filter(Boolean).join(': '),
    branchId: place.branchId,
    projectId,
    source: { type: 'stock_movement', id: record.id },
    lines: [
      debit(ACCOUNT.inventory, carried),
      credit(movement.counterAccount ?? COUNTER_ACCOUNTS[movementType], nominal),
      credit(ACCOUNT.costOfSales, carried - nominal),
    ],
  });
  return record;
}

/** Takes back every movement of a document that is edited, voided or deleted, with its postings. */
export function undoMovements(context: TenantContext, source: Source): void {
  for (const movement of movements.list(context, { referenceType: source.type, referenceId: source.id }).toReversed()) {
    const { itemId, branchId, bookValue } = movement;
    const held = holdingAt(context, itemId, movement);
    const quantity = movement.direction === 'in' ? -movement.quantity : movement.quantity;
    const value = quantity ? quantity * (movement.unitCost ?? 0) : (-bookValue * held.cost) / (held.bookCost || 1);

    deleteEntries(context, { type: 'stock_movement', id: movement.id });
    movements.remove(context, movement.id);
    const remainder =
      changeHolding(context, itemId, movement, { quantity, value, bookValue: -bookValue }) + movement.carried;
    postEntry(context, {
      narration: inBoth([`${movement.itemName}: cost correction`, `${movement.itemName}: marekebisho ya gharama`]),
      branchId,
      source: { type: 'stock_correction', id: movement.id },
      lines: [debit(ACCOUNT.inventory, remainder), credit(ACCOUNT.costOfSales, remainder)],
    });
  }
}

/** Shifts stock without a movement, for a place whose whole history goes along with it. */
export function shiftHolding(context: TenantContext, itemId: string, held: Holding, from: Place, to: Place): void {
  const times = (sign: number) => {
    const quantity = sign * held.quantity;
    return { quantity, value: quantity * held.cost, bookValue: quantity * held.bookCost };
  };
  const remainder = changeHolding(context, itemId, from, times(-1)) + changeHolding(context, itemId, to, times(1));
  postEntry(context, {
    narration: inBoth(['Cost correction on merging stock', 'Marekebisho ya gharama wakati wa kuunganisha stoki']),
    branchId: to.branchId,
    source: { type: 'stock_correction', id: holdingId(itemId, to) },
    lines: [debit(ACCOUNT.inventory, remainder), credit(ACCOUNT.costOfSales, remainder)],
  });
}
