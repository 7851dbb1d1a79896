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
      ['Jina', 'Ahadi'],
      ['Asha', cell],
    ]),
  ).toMatchObject([{ pledgeAmountTzs }]);
});
