/*
 * Checks the pure rules by which a list is searched, sorted and paged, and how drawn rows reuse
 * places. The paging cases name only the fields that matter to them, as `toMatchObject` ignores
 * the rest. The last two tests that keep state, on narrowing and on row places, depend on the
 * order of their calls.
 */
import { expect, test } from 'vitest';
import { narrowingSearch, pageWindow, searchRows, sortRows } from './list-rules.ts';
import { createRowSlots } from './row-slots.ts';

// Page 3 of 57 rows by 20 starts at 40 and ends at 57, not 60. Page 3 of 25 rows is clamped to 2,
// and near the last page the five buttons shift back to 16–20.
test.each([
  [57, 3, 20, { start: 40, end: 57, buttons: [1, 2, 3] }],
  [200, 10, 10, { buttons: [8, 9, 10, 11, 12] }],
  [200, 1, 10, { buttons: [1, 2, 3, 4, 5] }],
  [200, 20, 10, { buttons: [16, 17, 18, 19, 20] }],
  [57, 3, 0, { page: 1, pageCount: 1, start: 0, end: 57 }],
  [25, 3, 20, { page: 2, start: 20, end: 25 }],
  [0, 2, 0, { page: 1, start: 0, end: 0 }],
])('%i rows, page %i, %i a page', (total, page, size, expected) => {
  expect(pageWindow(total, page, size)).toMatchObject(expected);
});

test('a search keeps the rows that hold every word, in any order', () => {
  const rows = ['inv-1 mwanza traders', 'inv-2 mwanza fish', 'inv-3 arusha traders'];
  expect(searchRows(rows, ' Traders  MWANZA ', (row) => row)).toEqual([rows[0]]);
});

test('typing narrows a search, and deleting widens it again', () => {
  const search = narrowingSearch(['mwanza fish', 'mwanza traders', 'moshi fish'], (row) => row);
  // "m f" does not continue "mw f", so it must look through all three rows again to find "moshi
  // fish".
  expect(['m', 'mw', 'mw f', 'm f', ''].map((query) => search(query).length)).toEqual([3, 2, 1, 2, 3]);
});

test.each([
  [['INV-10', '', 'inv-9'], 'ascending', ['inv-9', 'INV-10', '']],
  [[null, -5, 0, -20.5], 'descending', [0, -5, -20.5, null]],
] as const)('sorts %j %s', (rows, direction, expected) => {
  expect(sortRows<string | number | null>(rows, (row) => row, direction)).toEqual(expected);
});

test('an arriving row takes the place of one that left, unless the user had touched that one', () => {
  const slots = createRowSlots();
  const placesOf = (...keys: string[]) => [...slots.assign(keys).values()];
  expect(placesOf('a', 'b', 'c')).toEqual([1, 2, 3]);
  slots.touch('a');
  // `c` keeps 3 and `d` takes 2 from `b`. Place 1 was touched, so `e` gets a new one.
  expect(placesOf('c', 'd', 'e')).toEqual([3, 2, 4]);
});
