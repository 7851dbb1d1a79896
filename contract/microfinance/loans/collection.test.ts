/*
 * Checks both sides of each limit in `priorityFor`: 30, 90 and 180 days still get the lower
 * priority.
 */
import { expect, test } from 'vitest';
import { priorityFor } from './collection.ts';

test.each([
  [30, 'low'],
  [31, 'medium'],
  [90, 'medium'],
  [91, 'high'],
  [180, 'high'],
  [181, 'critical'],
])('a loan that is %i days late is pursued with %s priority', (days, priority) => {
  expect(priorityFor(days)).toBe(priority);
});
