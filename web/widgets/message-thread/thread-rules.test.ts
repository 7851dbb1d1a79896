/*
 * Checks where a message joins the group above it and where a new day begins.
 */
import { expect, test } from 'vitest';
import { continuesGroup, newDay } from './thread-rules.ts';

const first = { author: 'Asha', sentAt: '2026-03-04T20:52:00Z' };

// Against `first` at 20:52:00, a gap of 4 min 59 s still joins, and exactly five minutes does not.
test.each([
  ['Asha', '2026-03-04T20:56:59Z', true],
  ['Asha', '2026-03-04T20:57:00Z', false],
  ['Juma', '2026-03-04T20:53:00Z', false],
])('%s at %s continues the group: %s', (author, sentAt, expected) => {
  expect(continuesGroup({ author, sentAt }, first)).toBe(expected);
});

// 21:00 UTC is midnight at UTC+3. The messages are one minute apart, so only the day splits them.
test('midnight in East Africa starts a new day and a new group', () => {
  const before = { author: 'Asha', sentAt: '2026-03-04T20:59:00Z' };
  const after = { author: 'Asha', sentAt: '2026-03-04T21:00:00Z' };
  expect([newDay(after, before), continuesGroup(after, before)]).toEqual(['2026-03-05', false]);
});
