/*
 * Holds the guest list's filter choices as signals, so that the table, the counters and the export
 * follow the same ones, together with the tests for group and status.
 */
import { signal } from '@preact/signals';
import { groupOf, type Guest, pledgeOf } from '#contract/solvane/guest.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { selectedEventId } from '../event-data.ts';

// The guest list's choices; an empty one lets every guest pass.
export const statusChoice = signal('');
export const groupChoice = signal('');
export const addedChoice = signal('');

// Groups belong to an event, so a group chosen in one must not go on filtering the next. Status
// and window mean the same everywhere and stay.
selectedEventId.subscribe(() => (groupChoice.value = ''));

export const addedWindows = vocabulary({
  today: ['Today', 'Leo'],
  yesterday: ['Yesterday', 'Jana'],
  '7d': ['Last 7 days', 'Siku 7'],
  '30d': ['Last 30 days', 'Siku 30'],
  month: ['This month', 'Mwezi huu'],
});

export const inGroup = (guest: Guest, group: string) => !group || group === 'all' || groupOf(guest) === group;

export function hasStatus(guest: Guest, status: string): boolean {
  if (status === 'no_pledge') return pledgeOf(guest) <= 0;
  // Someone who pledged 200,000 and has paid nothing counts under "partial" as well as "unpaid".
  // With no pledge they are under "no_pledge" instead of "partial".
  if (status === 'partial' && guest.paymentStatus === 'unpaid') return pledgeOf(guest) > 0;
  return !status || guest.paymentStatus === status;
}
