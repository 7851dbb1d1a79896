/*
 * Checks `fxSettlement` on a document at 2,500 shillings to the dollar that is paid at other
 * rates. The table compares each result as a short text, and the last test adds a payment that is
 * not yet recorded.
 */
import { expect, test } from 'vitest';
import { fxSettlement, type SettledDocument } from './currencies.ts';

const paid = (amount: number, exchangeRate: number) => ({ amount, exchangeRate });
const dollars = { currencyCode: 'usd', exchangeRate: 2500 };

// An empty settlement list falls back to the payments, and a filled one replaces them: 10 × (2,400
// − 2,500) = −1,000. Equal and zero rates add nothing, 1 × 0.4 is under half a shilling, and a
// document without a currency counts as one in shillings.
test.each<[SettledDocument, 'in' | 'out', string | undefined]>([
  [{ ...dollars, payments: [paid(100, 2600)] }, 'in', 'saving 10000'],
  [{ ...dollars, payments: [paid(100, 2600)], exchangeSettlements: [] }, 'out', 'cost 10000'],
  [
    { ...dollars, payments: [paid(100, 2600)], exchangeSettlements: [{ paidAmount: 10, exchangeRate: 2400 }] },
    'in',
    'cost 1000',
  ],
  [{ ...dollars, payments: [paid(100, 2500), paid(50, 0)] }, 'in', undefined],
  [{ ...dollars, payments: [paid(1, 2500.4)] }, 'in', undefined],
  [{ exchangeRate: 1, payments: [paid(100, 2600)] }, 'in', undefined],
])('%j with money going %s: %s', (document, side, expected) => {
  const line = fxSettlement(document, side) ?? undefined;
  expect(line && `${line.kind} ${line.amountTzs}`).toBe(expected);
});

test('a payment still being entered counts', () => {
  // 100 × 100 from the recorded payment, less 50 × 100 from the pending one, leaves 5,000.
  expect(fxSettlement({ ...dollars, payments: [paid(100, 2600)] }, 'in', paid(50, 2400))?.amountTzs).toBe(5000);
});
