/*
 * Checks the day counts and the rate for March 2026, which has 22 weekdays.
 */
import { expect, test } from 'vitest';
import { attendanceRate, countDays } from './attendance-rules.ts';

// 7 March is a Saturday, so its absence is ignored. The 22 weekdays less 2 absent and 2 half days
// leave 18 present.
test('weekdays without a record are present, and weekends do not count', () => {
  const counts = countDays('2026-03', [
    { date: '2026-03-02', status: 'absent' },
    { date: '2026-03-03', status: 'absent' },
    { date: '2026-03-07', status: 'absent' },
    { date: '2026-03-30', status: 'half' },
    { date: '2026-03-31', status: 'half' },
  ]);
  expect(counts).toEqual({ present: 18, absent: 2, half: 2 });
  expect(attendanceRate(counts)).toBe(86);
  // A month without counted days gives 0, not the NaN of a division by zero.
  expect(attendanceRate({ present: 0, absent: 0, half: 0 })).toBe(0);
});
