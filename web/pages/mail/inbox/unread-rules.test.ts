/*
 * Pins how the inbox badge weighs the server's count against the letters listed, and how a flag
 * event changes the flags a letter holds.
 */
import { expect, test } from 'vitest';
import { FLAGGED, SEEN } from '#contract/mail/letter.ts';
import { count, flagsAfter } from './unread-rules.ts';

const read = { uid: 1, flags: [SEEN] };
const unread = { uid: 2, flags: [] };

test.each([
  ['a list that is all read', [read], 'INBOX', false, 0],
  ['a list with some of the unread', [read, unread], 'INBOX', false, 120],
  ['a list with all of the unread', [read, unread], 'INBOX', true, 1],
  ['another folder', [read], 'Sent', true, 120],
  ['no list', [], 'INBOX', true, 120],
])('the server says 120 unread, beside %s', (_, letters, folder, unseenComplete, shown) => {
  expect(count([{ name: 'Inbox ', unseen: 120 }], letters, folder, { unseenComplete })).toBe(shown);
});

// An event with `remove` patches the held flags, whatever their case. One with only `flags`
// replaces them all, so the last row loses its star.
test.each([
  [{ add: [SEEN], remove: [] }, [FLAGGED, SEEN]],
  [{ remove: [FLAGGED.toLowerCase()] }, []],
  [{ flags: [SEEN] }, [SEEN]],
])('a starred letter hears of %j', (event, flags) => expect(flagsAfter([FLAGGED], event)).toEqual(flags));
