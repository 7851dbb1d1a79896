/*
 * Checks the funnel's widths and shares and the monthly sums on small lists whose results can be
 * worked out by hand.
 */
import { expect, test } from 'vitest';
import { funnelRows, monthlyValues } from './chart-figures.ts';

test('the funnel shares count lost leads, and empty rows keep a sliver', () => {
  // The fullest row has 2 of the 4 leads, so its width is 100 and its share 50. The won row has 1,
  // half as wide, with a share of 25. The lost lead has no row but is part of the 4.
  const rows = funnelRows((['lead', 'lead', 'won', 'lost'] as const).map((status) => ({ status })));
  expect(rows.map(({ width, share }) => [width, share])).toEqual([
    [100, 50],
    [2, 0],
    [2, 0],
    [2, 0],
    [50, 25],
  ]);
});

test('monthly values restate foreign deals, by the month in East Africa', () => {
  // 22:00 UTC on 31 May is 01:00 on 1 June in East Africa, so the 500 belongs to June: 100 × 2500
  // + 500 = 250,500. June 2025 lies outside the six months.
  const deals = [
    { id: 'dollars', value: 100, currencyCode: 'USD', createdAt: '2026-06-02T08:00:00Z' },
    { id: 'past midnight', dealValue: 500, createdAt: '2026-05-31T22:00:00Z' },
    { id: 'last year', value: 9, createdAt: '2025-06-02T08:00:00Z' },
  ];
  const months = monthlyValues(deals, '2026-06-15', ({ currencyCode }) => (currencyCode ? 2500 : 1));
  expect(months.map(({ value }) => value)).toEqual([0, 0, 0, 0, 0, 250_500]);
});
