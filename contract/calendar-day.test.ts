/*
 * Checks the calendar helpers at their edges: the East African midnight, impossible dates, short
 * months and Sundays.
 */
import { expect, test } from 'vitest';
import { addMonths, calendarDay, parseDayFirst, startOfWeek } from './calendar-day.ts';

// Three hours are added: 22:30Z becomes 01:30 the next day, while 20:59:59Z becomes 23:59:59 on
// the same day.
test.each([
  ['2026-03-05', '2026-03-05'],
  ['2026-03-05T00:00:00.000Z', '2026-03-05'],
  ['2026-03-04T22:30:00Z', '2026-03-05'],
  ['2026-03-04T20:59:59Z', '2026-03-04'],
  ['soon', ''],
  [null, ''],
])('the business day of %s is "%s"', (value, day) => {
  expect(calendarDay(value)).toBe(day);
});

test.each([
  ['05/11/2026', '2026-11-05'],
  ['5.11.26', '2026-11-05'],
  ['5 11-2026', '2026-11-05'],
  ['05112026', '2026-11-05'],
  ['2026-11-5', '2026-11-05'],
  ['29/02/2024', '2024-02-29'],
  ['29/02/2025', null],
  ['05/13/2026', null],
  ['05/11/1899', null],
  [' ', ''],
])('typing "%s" gives %s', (text, day) => {
  expect(parseDayFirst(text)).toBe(day);
});

test('months and weeks are counted on the calendar', () => {
  // 31 February would roll into March, so the month's last day wins.
  expect(addMonths('2026-01-31', 1)).toBe('2026-02-28');
  expect(addMonths('2026-01-15', -2)).toBe('2025-11-15');
  // 8 March 2026 is a Sunday, six days after Monday's start.
  expect(startOfWeek('2026-03-08')).toBe('2026-03-02');
  expect(startOfWeek('2026-03-08', 0)).toBe('2026-03-08');
});
