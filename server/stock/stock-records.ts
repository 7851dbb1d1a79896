import type { StockMovement } from '#contract/inventory/stock.ts';
import { restoreBy } from '#server/backup/restore-rules.ts';
import { deleteEntries } from '#server/ledger/posting.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import type { Holding } from './moving-average.ts';

export interface Place {
  branchId: string;
  warehouseId: string;
}

export interface HoldingRecord extends Holding, Place {
  /** The item's id and the warehouse's. */
  id: string;
  itemId: string;
  /** The movement of the latest count. */
  lastCountId?: string;
}

export interface MovementRecord extends StockMovement {
  warehouseId: string;
  /** The signed change of value in shillings, kept so that the movement can be undone. */
  bookValue: number;
  /** What it put on the Inventory account, in minor units. */
  carried: number;
}

export const movements = defineCollection<MovementRecord, 'id'>({
  name: 'stock-movements',
  module: 'inventory',
  noun: 'movement',
  idField: 'id',
  idPrefix: 'mv',
  byBranch: true,
  indexes: ['itemId', 'referenceId', 'occurredAt'],
});

/** The running result of the movements, for each item and place. */
export const holdings = defineCollection<HoldingRecord, 'id'>({
  name: 'stock-holdings',
  module: 'inventory',
  noun: 'holding',
  idField: 'id',
  byBranch: true,
  indexes: ['itemId'],
});

// The holdings have moved on without a movement that was undone, so it comes back only where the whole item was lost.
restoreBy('stock-movements', {
  sifter(context) {
    /** By item, as it was before the first of its movements came back. */
    const lost = new Map<string, boolean>();
    return (movement) => {
      const itemId = String(movement.itemId);
      const isLost = lost.get(itemId) ?? !movements.findBy(context, { itemId });
      lost.set(itemId, isLost);
      return isLost;
    };
  },
});

/** Of the entry that writes off what a deleted item still held in one place. */
export const writeOffOf = (holdingId: string) => ({ type: 'item_deletion', id: holdingId });

restoreBy('stock-holdings', {
  afterwards: (context, id) => deleteEntries(context, writeOffOf(id)),
});
