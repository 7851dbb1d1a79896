/*
 * Checks the weekly counts and the bar heights with small worked cases.
 */
import { expect, test } from 'vitest';
import { miniBars, weeklyTrend } from './hiring-figures.ts';

test('a week is counted in East African days and compared with the week before', () => {
  // The first moment is already 01:00 on 10 March in East Africa. Three moments fall in 4–10 March
  // and two in the week before, hence 50.
  const moments = ['2026-03-09T22:00:00Z', '2026-03-04T08:00:00Z', '2026-03-04T09:00:00Z', '2026-03-03', '2026-02-25'];
  expect(weeklyTrend(moments, '2026-03-10')).toEqual({ value: 5, weekly: [2, 0, 0, 0, 0, 0, 1], pctVsLastWeek: 50 });
  expect(weeklyTrend([], '2026-03-10').pctVsLastWeek).toBe(0);
});

test('a day without any still has a bar', () => {
  expect(miniBars([0, 30]).map(({ height }) => height)).toEqual([2, 30]);
});
