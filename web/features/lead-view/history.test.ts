/*
 * Pins down the edges of the folding window: 9:59 apart folds, exactly 10:00 does not, and neither
 * does another kind or an unreadable time.
 */
import { expect, test } from 'vitest';
import { fold } from './history.ts';

test.each([
  ['sms', '2026-03-05T10:09:59Z', 1],
  ['sms', '2026-03-05T10:10:00Z', 2],
  ['email', '2026-03-05T10:00:30Z', 2],
  ['sms', 'not a date', 2],
])('an SMS delivered at 10:00 and an %s logged at %s make %i rows', (kind, at, rows) => {
  const delivered = { kind: 'sms', at: '2026-03-05T10:00:00Z', title: '', delivery: true };
  expect(fold([{ kind, at, title: '' }, delivered])).toHaveLength(rows);
});
