/*
 * Checks which value a date field opens on when a record has several candidates or none.
 */
import { expect, it } from 'vitest';
import { today } from '#contract/calendar-day.ts';
import { day } from './fields.tsx';

// The third case crosses midnight: 22:30 UTC on 2 February is 01:30 on the 3rd in East Africa.
it.each([
  ['a new record', {}, today()],
  ['its own day', { fuelDate: '2025-02-03', filledAt: '2025-02-01' }, '2025-02-03'],
  ['the day under another name', { filledAt: '2025-02-02T22:30:00Z', createdAt: '2025-02-09T08:00:00Z' }, '2025-02-03'],
  ['the day of entry', { createdAt: '2025-02-09T08:00:00Z' }, '2025-02-09'],
])('opens a date on %s', (_name, record, fuelDate) => {
  expect(day('fuelDate', 'Date', { initial: today(), also: ['filledAt'] }).load?.(record)).toEqual({ fuelDate });
});
