/*
 * Feeds small tables of cells to importRowsOf and checks which guests and which errors come out,
 * with their row numbers.
 */
import { expect, test } from 'vitest';
import { importRowsOf } from './import-rows.ts';

test.each([
  ['TSh 100,000/=', 100_000],
  ['100.000', 100_000],
  ['1.500.000,50', 1_500_000.5],
  ['2500,50', 2500.5],
  ['100,000.50', 100_000.5],
  // A number cell holds its value as it is.
  [333.333, 333.333],
  ['laki moja', 'laki moja'],
  ['', undefined],
])('an imported pledge of %j is %j', (cell, pledgeAmountTzs) => {
  expect(
    importRowsOf([
      { row: 1, cells: ['Jina', 'Ahadi'] },
      { row: 2, cells: ['Asha', cell] },
    ]),
  ).toMatchObject({ guests: [{ guest: { pledgeAmountTzs } }] });
});

test('a spoiled phone number is reported with its row, and a title above the headings is passed over', () => {
  const cells = [
    ['Majina ya harusi ya Asha', '2027'],
    ['Jina', 'Simu'],
    ['Juma', '754000116.0'],
    ['Neema', '7.54E+08'],
  ];
  // Rows count from 3, so Juma stands in row 5. The title contains "jina" too, but the stricter
  // heading pattern is tried first and finds row 4.
  expect(importRowsOf(cells.map((texts, index) => ({ row: index + 3, cells: texts })))).toMatchObject({
    guests: [{ row: 5, guest: { fullName: 'Juma', phone: '754000116' } }],
    errors: [{ row: 6, raw: { fullName: 'Neema', phone: '7.54E+08' } }],
  });
});
