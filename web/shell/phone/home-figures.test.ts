/*
 * Pins down how splitFigure parts amount from unit, including signs before or inside the currency,
 * bracketed negatives, and text left whole for an unknown unit.
 */
import { expect, test } from 'vitest';
import { splitFigure } from './home-figures.ts';

test.each([
  ['TSh 1,210,000', '1,210,000', 'TSh'],
  ['-TSh 5', '-5', 'TSh'],
  ['(TSh 5)', '-5', 'TSh'],
  ['TSh -1.2M', '-1.2M', 'TSh'],
  ['$40', '40', '$'],
  ['340 L', '340', 'L'],
  ['1,200 kg', '1,200', 'kg'],
  ['−12.5%', '−12.5', '%'],
  ['12 guests', '12 guests', ''],
  ['', '', ''],
])('"%s" is %s in %s', (text, amount, unit) => {
  expect(splitFigure(text)).toEqual({ amount, unit });
});
