/*
 * Checks the queue and login rules: whose login a job uses, how a pasted list is read, and when a
 * started mailbox waits again.
 */
import { expect, test } from 'vitest';
import { jobSource, parseMailboxList, type QueueRow, rowOf, withQueued } from './rules.ts';

const transfer = { domain: 'duka.test', username: 'duka', password: 'first', apiToken: '', host: 'old.test' };

test('an e-mail job borrows the transfer section’s account only for the same domain', () => {
  const email = { domain: 'shule.test', username: '', password: '', apiToken: '', host: '' };
  expect(jobSource('email', { transfer, email })).toEqual(email);
  // With equal domains the transfer section's values win field by field, so the result equals it
  // whole.
  expect(jobSource('email', { transfer, email: { ...email, domain: 'duka.test' } })).toEqual(transfer);
});

test('a pasted list skips remarks, and a later line adds to a queued mailbox', () => {
  // The remark, the blank line and "nobody" give no row. The other three share one lower-cased
  // address; "x" is ignored, and the last line's missing password does not erase "secret".
  const rows = parseMailboxList(
    '# a@duka.test\r\nInfo@Duka.test\n\nnobody\ninfo@duka.test ; secret ; x\ninfo@duka.test',
    'new',
  );
  expect(withQueued([], rows)).toMatchObject([{ sourceEmail: 'info@duka.test', sourcePassword: 'secret' }]);
});

test('a started mailbox waits again when it is pasted again or has a new password, not when it is looked up', () => {
  const started = { ...rowOf('info@duka.test', { sourcePassword: 'old' }), isStarted: true };
  const again = (row: QueueRow) => !withQueued([started], [row])[0]?.isStarted;
  expect(again(rowOf('info@duka.test', { sourcePassword: 'old', isReady: true }))).toBe(false);
  expect(again(rowOf('info@duka.test', { sourcePassword: 'new' }))).toBe(true);
  // Parsed rows say isStarted: false outright, which is what makes the mailbox wait again.
  expect(parseMailboxList('info@duka.test', '').every(again)).toBe(true);
});
