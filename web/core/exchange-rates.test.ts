/*
 * Checks the order in which `rateFor` looks for a rate.
 */
import { expect, test } from 'vitest';
import { applyRates, rateFor, tenantRates } from './exchange-rates.ts';
import { openFakePage, signInTo } from './session/testing/fake-page.ts';

test("a rate is the central bank's, else the company's own, else the dollar's fallback", () => {
  openFakePage();
  expect([rateFor('TZS'), rateFor('usd'), rateFor('EUR'), rateFor('EUR', 1)]).toEqual([1, 2850, 0, 1]);

  tenantRates.write({ USD: 2700, EUR: 3000 });
  applyRates({ rates: { ' usd': { mean: 2600 } } });
  // A mean of 0 is no rate, so the 2600 heard before stays.
  applyRates({ rates: { USD: { mean: 0 } } });
  expect([rateFor('USD'), rateFor('EUR')]).toEqual([2600, 3000]);

  // Another company does not see the 3000 set above.
  signInTo('t-2');
  expect(rateFor('EUR')).toBe(0);
});
