/*
 * Fixes the edges of report periods: where units begin and end, how typed bounds are ordered or
 * left open, and which instants still count as the last day.
 */
import { expect, test } from 'vitest';
import { ALL_TIME, inPeriod, inPeriodOrUndated, periodAround, periodBetween } from './report-period.ts';

// 8 March 2026 is a Sunday and closes its week; the 9th is a Monday and opens the next. February
// 2028 has 29 days.
test.each([
  ['day', '2026-02-28', '2026-02-28', '2026-02-28'],
  ['week', '2026-03-08', '2026-03-02', '2026-03-08'],
  ['week', '2026-03-09', '2026-03-09', '2026-03-15'],
  ['month', '2028-02-10', '2028-02-01', '2028-02-29'],
  ['quarter', '2026-05-17', '2026-04-01', '2026-06-30'],
  ['year', '2026-12-15', '2026-01-01', '2026-12-31'],
] as const)('the %s of %s', (unit, day, start, end) => expect(periodAround(unit, day)).toEqual({ start, end }));

test.each([
  ['2026-03-01', '2026-02-01', { start: '2026-02-01', end: '2026-03-01' }],
  ['2026-03-01', '', { start: '2026-03-01', end: ALL_TIME.end }],
  ['', '', null],
])('between "%s" and "%s"', (first, last, period) => expect(periodBetween(first, last)).toEqual(period));

test('the last day of a period runs to midnight in Tanzania', () => {
  const march = periodAround('month', '2026-03-10');
  // Tanzania is three hours ahead of UTC, so 21:00Z is already 1 April there.
  const dates = ['2026-03-31T20:59:59.999Z', '2026-03-31T21:00:00Z', undefined, 'soon'];
  expect(dates.map((date) => inPeriod(date, march))).toEqual([true, false, false, false]);
  expect(dates.map((date) => inPeriodOrUndated(date, march))).toEqual([true, false, true, true]);
});
