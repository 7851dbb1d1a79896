/*
 * Pins down the edge cases of the booking rules: grouping by day, the twelve-hour clock and status
 * wording.
 */
import { expect, test } from 'vitest';
import { clockTime, groupByDay, prettyStatus } from './booking-rules.ts';

// The starts are given out of order, so the expected list proves the sorting as well as the
// dropped empty start.
test('bookings are gathered by day in order of their start, without the undated', () => {
  const starts = ['2026-03-05T23:30', '2026-03-05', ''];
  const days = groupByDay(starts.map((startsAt) => ({ id: startsAt, kind: 'task', startsAt })));
  expect([...days].map(([day, items]) => [day, items.map(({ id }) => id)])).toEqual([
    ['2026-03-05', ['2026-03-05', '2026-03-05T23:30']],
  ]);
});

// Midnight and noon are the hours where `hours % 12` gives 0.
test.each([
  ['2026-03-05T00:30', '12:30 AM'],
  ['2026-03-05T12:00', '12:00 PM'],
  ['2026-03-05', ''],
])('%s starts at "%s"', (start, time) => {
  expect(clockTime(start)).toBe(time);
});

test.each([
  ['ADJOURNED', {}, 'Adjourned'],
  ['in-progress', {}, 'In Progress'],
  ['In progress', { in_progress: 'Under way' }, 'Under way'],
])('the status %s with the labels %j reads %s', (status, labels, text) => {
  expect(prettyStatus(status, labels)).toBe(text);
});
