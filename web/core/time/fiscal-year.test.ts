/*
 * Checks fiscal years on both sides of their boundary, and the quarters cut from them.
 */
import { expect, test } from 'vitest';
import { fiscalQuarters, fiscalYearOf } from './fiscal-year.ts';

// The start month counts from 0, so 6 is July: 30 June closes one year and 1 July opens the next.
test.each([
  ['2025-12-31', 0, { start: '2025-01-01', end: '2025-12-31', detailedLabel: 'FY 2025 (Jan – Dec 2025)' }],
  ['2026-06-30', 6, { start: '2025-07-01', end: '2026-06-30', label: 'FY 2025/2026' }],
  ['2026-07-01', 6, { start: '2026-07-01', endingLabel: 'FY ending Jun 2027' }],
])('the fiscal year of %s, starting in month %i', (day, startMonth, expected) => {
  expect(fiscalYearOf(day, startMonth)).toMatchObject(expected);
});

test('the quarters follow the start of the year', () => {
  // Index 2 is the third quarter, six months after July 2025.
  expect(fiscalQuarters(fiscalYearOf('2026-06-30', 6)).at(2)).toEqual({
    label: 'Q3 Jan–Mar 2026',
    start: '2026-01-01',
    end: '2026-03-31',
  });
});
