/*
 * Checks the proposed code for an empty range, a gap, steps of ten, steps of one and a full
 * hundred.
 */
import { expect, it } from 'vitest';
import { getNextCodeInRange } from './account-codes.ts';

it.each([
  [[], '1000'],
  [['1000', '1100'], '1010'],
  [['1000', '1015'], '1030'],
  [['1091'], '1092'],
  [['1099'], '1100'],
])('proposes the code after %j', (codes, next) => {
  expect(
    getNextCodeInRange(
      1000,
      codes.map((accountCode) => ({ accountCode })),
    ),
  ).toBe(next);
});
