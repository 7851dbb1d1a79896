/*
 * Checks how entered rows are counted in the unit of the stock, and how one choice after another
 * fills in fields. The first test runs every row through both the unit check and the linking, so
 * that a refusal and a conversion can't drift apart. The second builds each state on the one
 * before, so its steps depend on their order.
 */
import { expect, test } from 'vitest';
import { unitProblem } from '#features/manufacturing-records/stock-units.ts';
import { fillIn, linkedRows } from './form-details.ts';

test.each([
  ['Sugar', 500, 'g', 0.5],
  ['Sugar', 2, 'Tani', 2000],
  ['Sugar', 3, '', 3],
  ['Eggs', 5, 'dozen', 60],
  // "pcs" is what an item starts with, whatever it is counted in.
  ['Eggs', 7, 'trays', 7],
  ['Sugar', 10, 'gunia', undefined],
])('%s in the stock: %i %s are %s', (name, qty, unit, counted) => {
  const item = (of: string, unitOfMeasure: string) => ({ itemId: of, name: of, itemType: 'goods', unitOfMeasure });
  const inventory = [item('Sugar', 'kg'), item('Eggs', 'pcs')];
  const rows = [{ name, qty, unit }];
  // An `undefined` count stands for a refused unit, and the quantity must then stay as it was: 10
  // gunia remain 10.
  expect(Boolean(unitProblem(rows, inventory))).toBe(counted === undefined);
  expect(linkedRows(rows, inventory)[0]?.qty).toBe(counted ?? qty);
});

test('the next choice takes back what the last one filled in, and leaves what was typed', () => {
  // Nothing is written for a choice that brings nothing, so that its first values may still come.
  expect(fillIn({}, 'Ticket', { Vehicle: '' })).toEqual({});

  const first = { Destination: 'Tegeta' };
  const second = { ...first, ...fillIn(first, 'Ticket', { Vehicle: 'T1', Invoice: 'INV-1', Destination: '' }) };
  expect(second).toMatchObject({ Vehicle: 'T1', Invoice: 'INV-1', Destination: 'Tegeta' });
  // T9 no longer equals the noted T1, so it counts as typed, while INV-1 still equals its note and
  // may be emptied.
  const third = { ...second, Vehicle: 'T9' };
  const other = { Vehicle: 'T2', Invoice: '', Destination: '' };
  expect({ ...third, ...fillIn(third, 'Ticket', other) }).toMatchObject({ ...other, ...first, Vehicle: 'T9' });
  // Only a text overrules what was typed: T2 replaces T9, but the empty Destination would not
  // replace Tegeta.
  expect(fillIn(third, 'Ticket', other, true)).toMatchObject({ Vehicle: 'T2', Invoice: '' });
});
