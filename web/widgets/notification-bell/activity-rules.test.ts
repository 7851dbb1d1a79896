/*
 * Checks how an activity's age is worded and which records count as new.
 */
import { expect, test } from 'vitest';
import { countNewActivity, timeAgo } from './activity-rules.ts';

const NOW = Date.parse('2026-03-10T12:00:00Z');
const secondsAgo = (seconds: number) => new Date(NOW - seconds * 1000).toISOString();

// 604,799 seconds is one short of seven days, so it is still put in words.
test.each([
  [59, 'just now'],
  [60, '1m ago'],
  [3600, '1h ago'],
  [604_799, '6d ago'],
])('%i seconds ago reads "%s"', (seconds, text) => {
  expect(timeAgo(secondsAgo(seconds), NOW)).toBe(text);
});

test('activity counts when it is later than the last look and than a day ago', () => {
  const records = [
    { recordedAt: secondsAgo(10) },
    { envelope: { occurredAt: secondsAgo(600) } },
    { created_at: secondsAgo(90_000) },
    {},
  ];
  // With no earlier look, the day's limit drops the record of 90,000 seconds and leaves two. A
  // look 60 seconds ago leaves only the newest. The record without a time is not counted.
  expect([0, NOW - 60_000].map((lastSeen) => countNewActivity(records, lastSeen, NOW))).toEqual([2, 1]);
});
