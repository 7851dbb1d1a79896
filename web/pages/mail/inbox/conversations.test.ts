/*
 * Checks how letters collapse into conversation rows, through the same two calls:
 * indexConversations builds the lookup and groupThreads makes the rows. Most cases compare only
 * the number of letters in each row; the last test looks at which letter stands for the row and
 * whether it is unread.
 */
import { expect, it } from 'vitest';
import { isSeen, type MailMessage, SEEN } from '#contract/mail/letter.ts';
import { groupThreads, indexConversations } from './conversations.ts';

type Headers = Omit<MailMessage, 'uid'>;

/** The letters are given oldest first. */
function collapse(letters: Headers[]) {
  // The uid and date follow the position, so the first letter gets uid 1 and 2026-03-01. The
  // single-digit day pattern holds for up to nine letters. Reversing gives a list that is newest
  // first.
  const list = letters.map((letter, at) => ({ ...letter, uid: at + 1, date: `2026-03-0${at + 1}` })).toReversed();
  return groupThreads(list, indexConversations(list, 'info@own.test')).map(({ row }) => row);
}

// Letters are written oldest first, but the expected counts follow the rows, newest first. In the
// case of an unanswered letter, the second and third share the id b and give 2, while the first
// stays alone and gives 1, hence [2, 1].
it.each<[string, Headers[], number[]]>([
  ['one subject and no reply', [{ subject: 'Your code' }, { subject: 'Your code' }], [1, 1]],
  ['a reply without ids', [{ subject: 'Order' }, { subject: 'RE: Fwd: order' }], [2]],
  [
    'the answers of two customers',
    ['a', 'b', 'b'].map((name) => ({ from: `${name}@x.test`, subject: 'Re: Prices', inReplyTo: `<${name}>` })),
    [2, 1],
  ],
  [
    'one customer’s letter, and two that a colleague forwarded',
    ['Invoice', 'Fwd: Invoice', 'Fwd: Invoice'].map((subject, at) => ({ from: `${at && 1}@x.test`, subject })),
    [1, 1, 1],
  ],
  [
    'an exchange whose last answer names no letter',
    [
      { from: 'a@x.test', subject: 'Invoice', messageId: '<a>' },
      { from: 'info@own.test', to: 'a@x.test', subject: 'Re: Invoice', inReplyTo: '<a>' },
      { from: 'a@x.test', subject: 'RE: Invoice', messageId: '<b>' },
    ],
    [3],
  ],
  [
    'an unanswered letter before an exchange of the same subject',
    [
      { subject: 'Invoice', messageId: '<a>' },
      { subject: 'Invoice', messageId: '<b>' },
      { subject: 'Re: Invoice', inReplyTo: '<b>' },
    ],
    [2, 1],
  ],
  [
    'what was sent to three customers, one of them in answer',
    ['Invoice', 'Invoice', 'Re: Invoice'].map((subject, at) => ({
      from: 'info@own.test',
      to: `${at}@x.test`,
      subject,
    })),
    [1, 1, 1],
  ],
  ['a fixed id on two subjects', ['One', 'Two'].map((subject) => ({ subject, references: ['<fixed>'] })), [1, 1]],
  ['a chain of ids', [{ messageId: '<a>' }, { messageId: '<b>', inReplyTo: '<a>' }, { inReplyTo: '<b>' }, {}], [1, 3]],
])('collapses %s', (_, letters, counts) => {
  expect(collapse(letters).map(({ threadCount }) => threadCount)).toEqual(counts);
});

// Neither letter has ids, so the reply is joined to the first by subject and correspondent. The
// newer one is seen, but the row must lose that flag because the older one isn't.
it('shows the newest letter, unread while an older one is', () => {
  const rows = collapse([{ subject: 'Order' }, { subject: 'Re: Order', flags: [SEEN] }]);
  expect(rows.map((row) => [row.uid, isSeen(row)])).toEqual([[2, false]]);
});
