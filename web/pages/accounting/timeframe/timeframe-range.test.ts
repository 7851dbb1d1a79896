/*
 * Checks which days a timeframe choice covers and which dates fall inside a period.
 */
import { expect, it } from 'vitest';
import { isInPeriod, rangeOf } from './timeframe-range.ts';

it.each([
  ['week', '2026-05-11', '2026-05-17'],
  ['quarter', '2026-04-01', '2026-06-30'],
  ['year', '2026-01-01', '2026-12-31'],
  ['FY 2024', '2024-01-01', '2024-12-31'],
  ['custom', '2026-02-01', '2026-03-01'],
])('%s, on a Sunday in May', (choice, start, end) => {
  // The custom bounds go in reversed, and rangeOf is expected to swap them.
  expect(rangeOf(choice, { start: '2026-03-01', end: '2026-02-01' }, '2026-05-17')).toMatchObject({ start, end });
});

it('ends a period at midnight in Tanzania, and keeps what has no date', () => {
  // Tanzania is three hours ahead of UTC, so 21:00Z on 31 March is already 1 April there.
  const dates = ['2026-03-31T20:59:59.999Z', '2026-03-31T21:00:00Z', undefined, 'soon'];
  expect(dates.map((date) => isInPeriod(date, { start: '2026-03-01', end: '2026-03-31' }))).toEqual([
    true,
    false,
    true,
    true,
  ]);
});
