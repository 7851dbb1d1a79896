/*
 * Checks the wording of the rate hint for both directions of an exchange, a foreign pair, a
 * same-currency move and a missing amount.
 */
import { expect, it } from 'vitest';
import { exchangeRateHint } from './exchange-hint.ts';

it.each([
  [100, 'USD', 257_000, 'TZS', /^Rate: 1 USD = TSh 2,570 /],
  [1_000_000, 'TZS', 385.5, 'USD', /^Rate: 1 USD = TSh 2,594.03 /],
  [500, 'EUR', 540, 'USD', /^One side has to be shillings/],
  [20_000, 'TZS', 19_500, 'TZS', /^Same currency/],
  [0, 'USD', 257_000, 'TZS', /^$/],
])('%d %s for %d %s', (left, leftIn, arrived, arrivedIn, hint) => {
  // The patterns are anchored, so the last row demands an empty string.
  expect(
    exchangeRateHint({ amount: left, currencyCode: leftIn }, { amount: arrived, currencyCode: arrivedIn }),
  ).toMatch(hint);
});
