/*
 * Pins the reading of one typed rate: thousands commas are dropped, but "19,5" is refused, not
 * read as 195.
 */
import { expect, test } from 'vitest';
import { parseOwnRates } from './own-rates.ts';

test.each([
  [' ', { USD: 0 }],
  ['2,600.50', { USD: 2600.5 }],
  ['19,5', undefined],
  ['-1', undefined],
  ['Infinity', undefined],
])('the typed rate "%s"', (USD, rates) => {
  expect(parseOwnRates({ USD })).toEqual(rates);
});
