/*
 * Checks the label given to a held amount and the totals over several of them. The two builders
 * supply an untouched deposit of 500,000 shillings and a single refund drawing, so that each case
 * names only what differs from that.
 */
import { expect, test } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Held } from '#features/held-money/held-books.ts';
import { advanceFigures, advStatusLabel } from './advance-rules.ts';

const held = (money: Partial<Held> = {}, holder: Partial<AccountingDocument> = {}) =>
  ({
    held: 500_000,
    drawn: 0,
    left: 500_000,
    drawings: [],
    ...money,
    holder: { documentType: 'customer_advance', status: 'issued', currencyCode: 'TZS', exchangeRate: 1, ...holder },
  }) as Held;
const refund = (amount: number) => ({ drawings: [{ isRefund: true, amount }] }) as Partial<Held>;

test.each([
  [held(), 'Held'],
  [held({ drawn: 200_000, left: 300_000 }), 'Partly applied'],
  [held({ drawn: 500_000, left: 0 }), 'Applied'],
  [held({ drawn: 500_000, left: 0, ...refund(500_000) }), 'Refunded'],
  [held({ left: 0 }, { status: 'voided' }), 'Refunded'],
])('%o reads %s', (money, label) => {
  expect(advStatusLabel(money).label).toBe(label);
});

test('the key figures leave refunds out and restate dollars in shillings', () => {
  const dollars = held({ held: 100, drawn: 60, left: 40, ...refund(20) }, { currencyCode: 'USD', exchangeRate: 2500 });
  // Held is 500,000 + 40 × 2,500 = 600,000, and converted is (60 − 20) × 2,500 = 100,000. The
  // voided row adds no money and is not counted.
  expect(advanceFigures([held(), dollars, held({ left: 0 }, { status: 'voided' })])).toEqual({
    held: 600_000,
    converted: 100_000,
    count: 2,
  });
});
