import { expect, test } from 'vitest';
import { parseNumber } from './number-field.tsx';

test.each([
  ['1,234.56', 1234.56],
  ['12 500', 12_500],
  ['-1,000', -1000],
  ['.5', 0.5],
  ['2,5', undefined],
  ['1234,56', undefined],
  ['2,5000', undefined],
  ['1,234,5', undefined],
  ['1.5,000', undefined],
  ['2,', undefined],
  ['0,250', undefined],
  ['10,250', 10_250],
])('%s reads as %s', (text, expected) => {
  expect(parseNumber(text)).toBe(expected);
});
