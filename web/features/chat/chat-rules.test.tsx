/*
 * Checks the chat's rules on plain values, with no server. One table compares the elements drawn
 * for a message text; the others merge fetched pages into held messages, settle a message whose
 * reply was lost, and join two lists of people. The message cases build on `at`, where one number
 * gives the id, the time and the position, so that two messages with the same number stand for the
 * same message.
 */
import { renderToString } from 'preact-render-to-string';
import { expect, test } from 'vitest';
import { DEFAULT_CHANNEL } from '#contract/chat/chat-ids.ts';
import type { SharedMessage } from '#contract/chat/chat-records.ts';
import { deliveryOf, heldRange, withFetched } from './messages/message-rules.ts';
import { MessageText } from './messages/message-text.tsx';
import { mergeDirectory } from './people/directory.ts';

const at = (position: number): SharedMessage => ({
  id: `m-${position}`,
  channel: 'c-general',
  userId: 'juma',
  ts: position,
  text: '',
  attachments: [],
  xrefs: [],
  position,
});

test.each([
  ['**a `b`** *c* ~~d~~', '<strong>a <code>b</code></strong> <em>c</em> <s>d</s>'],
  ['> said\nthen', '<blockquote>said</blockquote>then'],
  ['<img onerror=x>', '&lt;img onerror=x>'],
  ['https://a.tz/@x#general', '<a>https://a.tz/@x#general</a>'],
  ['@here #general #General', '<span>@here</span> <button>#general</button> #General'],
  ['!task-task-7f-a1 to juma@a.tz', '<span>!task-task-7f-a1</span> to juma@a.tz'],
])('a message that reads %j', (text, drawn) => {
  // Attributes are cut so that the table fixes the elements alone: `<button class="x">` becomes
  // `<button>`. The escaped `&lt;img onerror=x>` has no real opening bracket and stays as it is.
  const withoutAttributes = renderToString(<MessageText text={text} />).replaceAll(/<(\w+) [^>]*>/g, '<$1>');
  expect(withoutAttributes).toBe(`<div>${drawn}</div>`);
});

test.each([
  ['the next page joins', [1, 2], [2, 3], [1, 2, 3]],
  ['an earlier page joins', [3, 4], [1, 2], [1, 2, 3, 4]],
  ['a page fills the hole before an own message', [1, 3], [2, 3], [1, 2, 3]],
  ['a page beyond a hole replaces what is held', [1, 2], [8, 9], [8, 9]],
])('%s', (_case, held, page, kept) => {
  const merged = withFetched(held.map(at), page.map(at));
  // The range tells only the two ends. If [1, 3] and [2, 3] kept message 3 twice, it would still
  // run from 1 to 3, but the length would be 4.
  expect(merged).toHaveLength(kept.length);
  expect(heldRange(merged)).toEqual({ from: kept[0], to: kept.at(-1) });
});

test("the server's copy settles a message whose reply was lost", () => {
  // The held copy has the same id, `m-1`, but no position, as when the server stored it and the
  // answer never came. One message must be left, not two.
  const [settled, ...others] = withFetched([{ ...at(1), position: undefined, sending: 'failed' }], [at(1)]);
  expect(others).toEqual([]);
  expect(settled && deliveryOf(settled, { ...DEFAULT_CHANNEL, deliveredTo: 1 })).toBe('delivered');
});

test('an employee and a team member with one address are one entry, under the employee id', () => {
  const directory = mergeDirectory(
    [{ employeeId: 'e1', fullName: 'Asha', email: 'Asha@a.tz' }],
    [
      { userId: 'x1', email: 'asha@a.tz', role: 'cashier' },
      { userId: 'x2', fullName: 'Juma' },
    ],
  );
  // `toMatchObject` also compares the length of an array, so x1 must be gone. Its address differs
  // from Asha's only in case, and its role passes to her entry; x2 has no address to match and
  // stays.
  expect(directory).toMatchObject([{ id: 'u-e1', name: 'Asha', role: 'Cashier' }, { id: 'u-x2' }]);
});
