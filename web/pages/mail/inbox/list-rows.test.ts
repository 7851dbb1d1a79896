/*
 * Checks that the count on a row and the uids its actions reach come from the same grouping.
 */
import { expect, it } from 'vitest';
import { messages } from './inbox-state.ts';
import { shownListRows, threadUidsFor } from './list-rows.ts';

// All four subjects match, but uid 4 names letter 2 as its parent, which leaves 3 with 1.
it('acts on the letters that a row counts, and on none of another row', () => {
  messages.value = [
    { uid: 4, subject: 'Re: Invoice', inReplyTo: '<2>' },
    { uid: 3, subject: 'Re: Invoice' },
    { uid: 2, subject: 'Invoice', messageId: '<2>' },
    { uid: 1, subject: 'Invoice' },
  ].map((letter) => ({ ...letter, date: `2026-03-0${letter.uid}` }));
  expect(shownListRows.value.map(({ uid, threadCount }) => [threadCount, threadUidsFor([uid])])).toEqual([
    [2, [2, 4]],
    [2, [1, 3]],
  ]);
});
