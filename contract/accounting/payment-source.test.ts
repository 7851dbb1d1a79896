/*
 * Checks which payment method a free text in English or Swahili is taken to name.
 */
import { expect, test } from 'vitest';
import { methodNamed } from './payment-source.ts';

// "Pesa taslimu" is cash although "pesa" alone means mobile money, because cash is looked for
// first.
test.each([
  [
    'mobile_money',
    ['Tigo Pesa', 'Airtel', 'Mixx by Yas', 'Pesa kwa simu', 'Lipa Namba', '0754 112 233', 'mobile_money'],
  ],
  ['bank_transfer', ['CRDB', 'Benki', 'nmb 0754112233', 'Bank transfer', 'Hundi', 'bank_transfer']],
  ['cash', ['Taslimu', 'Pesa taslimu', 'Cash', 'Mkulima mwenyewe', '']],
])('%s is what people write as %j', (method, texts) => {
  expect(texts.filter((text) => methodNamed(text) !== method)).toEqual([]);
});
