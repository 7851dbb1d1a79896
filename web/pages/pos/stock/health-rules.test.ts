/*
 * Checks that stock is added up for each branch before its health is judged.
 */
import { expect, it } from 'vitest';
import { branchBalances, healthOf } from './health-rules.ts';

it('finds an item short only where all shops of a branch are short of it together', () => {
  const item = { itemId: 'chain', itemName: 'Chain', sku: '', averageUnitCost: 1, inventoryValue: 0, reorderLevel: 20 };
  const balance = (branchId: string, warehouseId: string, quantityOnHand: number) => ({
    ...item,
    branchId,
    warehouseId,
    quantityOnHand,
    isBelowReorderLevel: quantityOnHand <= 20,
  });
  // The empty van alone would be out, but with the store Dar holds 60, above the level of 20.
  // Moshi has only its 4.
  const balances = [balance('dar', 'store', 60), balance('dar', 'van', 0), balance('moshi', 'shop', 4)];
  expect(branchBalances(balances).map((one) => [one.branchId, one.quantityOnHand, healthOf(one)])).toEqual([
    ['dar', 60, 'good'],
    ['moshi', 4, 'low'],
  ]);
});
