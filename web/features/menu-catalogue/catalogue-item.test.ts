/*
 * Pins how receipts become unit costs, how recipes and combos are costed from them, and how
 * catalogue entries of one name are merged. Receipts pass through `parseMaterials` and
 * `unitCostsOf`, catalogue records through `parseCatalogue`, so the raw details stay as loosely
 * spelled as stored ones: English or Swahili keys, numbers as text, names in mixed case.
 */
import { expect, test } from 'vitest';
import type { Details } from '#contract/manufacturing/action.ts';
import { parseMaterials, recipeCost, unitCostsOf } from '../manufacturing-records/materials.ts';
import { itemCost, mergedByName, parseCatalogue } from './catalogue-item.ts';

const action = (actionType: string, details: Details) => ({
  actionId: 'a',
  actionType,
  details,
  createdAt: '2026-03-01',
});
const receipts = (...all: Details[]) => parseMaterials(all.map((details) => action('stock-receive', details)));

test('a recipe is costed at the average of listed, flat and foreign receipts', () => {
  const costs = unitCostsOf(
    receipts(
      { items: [{ name: 'Flour', qty: 10, unit: 'kg' }], 'Total cost': '10', Currency: 'usd', 'Exchange rate': 2500 },
      { 'Jina la malighafi': 'flour', Kiasi: '10', 'Gharama (TZS)': '35,000' },
    ),
  );
  // Both receipts come to 60,000 shillings for 20 units, 3,000 each: 1.2 × 3,000 = 3,600. Salt was
  // never received and no receipt counts in spoons, so those rows add nothing.
  const recipe = [
    { name: 'FLOUR', qty: 1.2, unit: 'kg' },
    { name: 'Salt', qty: 1, unit: 'kg' },
    { name: 'Flour', qty: 2, unit: 'spoon' },
  ];
  expect(recipeCost(recipe, costs)).toBe(3600);
  const [set, ...items] = parseCatalogue([
    action('menu-group', { name: 'Set', comboItems: [{ name: 'bread', qty: 2 }, { name: 'Flour' }] }),
    action('menu-item', { name: 'Bread', items: recipe }),
  ]);
  // Two breads at 3,600 and one flour, its missing quantity read as 1, at 3,000.
  expect(set && itemCost(set, items, costs)).toBe(10_200);
});

test("a receipt's total is shared once among its rows", () => {
  const items = ['Rice', 'Beans', 'Maize'].map((name) => ({ name, qty: 1 }));
  // The shares must add up to exactly 100, so one row carries the odd cent.
  expect(receipts({ items, 'Total cost': 100 }).map(({ cost }) => cost)).toEqual([33.33, 33.34, 33.33]);
});

test('rows without a cost of their own share what the others leave of the total', () => {
  const items = [
    { name: 'Sugar', qty: 100, cost: 300_000 },
    { name: 'Vanilla', qty: 2 },
    { name: 'Sample', qty: 1, cost: 0 },
  ];
  // A stated cost of 0 counts as the row's own, so only Vanilla takes the remaining 40,000.
  expect(receipts({ items, 'Total cost': 340_000 }).map(({ cost }) => cost)).toEqual([300_000, 40_000, 0]);
  expect(receipts({ items }).map(({ cost }) => cost)).toEqual([300_000, 0, 0]);
});

test('the first item of a name stays, and a later one only fills its gaps', () => {
  const items = parseCatalogue([
    action('menu-item', { 'Jina la chakula': 'Chai', name: 'Tea' }),
    action('drink-item', { name: 'chai', 'Bei (TZS)': '500' }),
    action('menu-group', { name: 'Set', comboItems: [{ name: 'Chai', qty: 0 }] }),
    action('menu-item', { price: 100 }),
  ]);
  // The drink lends its price but not its type, and the nameless record is dropped.
  expect(mergedByName(items)).toMatchObject([
    { name: 'Chai', price: 500, itemType: 'food' },
    { name: 'Set', itemType: 'combo', isCombo: true, comboItems: [{ qty: 1 }] },
  ]);
});
