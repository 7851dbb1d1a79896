import { expect, test } from 'vitest';
import { advanceFigures, advBalance, advStatusLabel } from './advance-rules.ts';

const held = { status: 'issued', totalAmount: 500_000, paidAmount: 0, currencyCode: 'TZS', exchangeRate: 1 } as const;

test.each([
  [held, 'Held', 500_000],
  [{ ...held, paidAmount: 200_000 }, 'Partly applied', 300_000],
  [{ ...held, paidAmount: 499_999.996 }, 'Applied', 0],
  [{ ...held, status: 'voided' } as const, 'Refunded', 0],
])('%o reads %s', (advance, label, balance) => {
  expect([advStatusLabel(advance).label, advBalance(advance)]).toEqual([label, balance]);
});

test('the key figures leave refunds out and restate dollars in shillings', () => {
  const dollars = { ...held, totalAmount: 100, paidAmount: 40, currencyCode: 'USD', exchangeRate: 2500 };
  expect(advanceFigures([held, dollars, { ...held, status: 'voided' }])).toEqual({
    held: 650_000,
    converted: 100_000,
    count: 2,
  });
});
