/*
 * Pins down whom a reply to all reaches, seen from one mailbox, and which message ids the reply
 * carries.
 */
import { expect, it } from 'vitest';
import { replyAllTargets, replyIdentification } from './reply-targets.ts';

const HERE = 'info@shop.test';

// Each row holds headers, expected to and expected cc. The rows cover repeats in other capitals,
// the order of the reply headers, an own letter, whose bcc stays out, and a note to oneself.
it.each([
  [
    { from: 'A <a@x.test>', to: `${HERE}, B@x.test`, cc: 'b@x.test, c@x.test, A@x.test' },
    'a@x.test',
    'B@x.test, c@x.test',
  ],
  [{ from: 'a@x.test', replyTo: 'r@x.test', to: HERE }, 'r@x.test', ''],
  [{ from: 'a@x.test', replyTo: 'r@x.test', mailReplyTo: 'm@x.test' }, 'm@x.test', ''],
  [{ from: HERE, to: `b@x.test, ${HERE}`, bcc: 'hidden@x.test' }, 'b@x.test', ''],
  [{ from: HERE, to: HERE }, HERE, ''],
  [{ from: "Club <kids'club@client.test>" }, "kids'club@client.test", ''],
])('answers %j', (headers, to, cc) => expect(replyAllTargets({ uid: 1, ...headers }, HERE)).toEqual({ to, cc }));

it('ends the references with the answered letter, and repeats none', () => {
  // Holds a blank, an empty and a repeated id on purpose.
  const letter = { uid: 1, messageId: ' <3> ', inReplyTo: '<2>', references: ['<1>', '', '<2>', '<1>'] };
  expect(replyIdentification(letter)).toEqual({ inReplyTo: '<3>', references: ['<1>', '<2>', '<3>'] });
});
