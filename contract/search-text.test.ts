/*
 * Checks that a query and a text written in different ways meet in one form.
 */
import { expect, test } from 'vitest';
import { holdsWords, searchableText, searchWords } from './search-text.ts';

// The query comes first, then the text that must hold it: `1500.5` finds `1,500.50` because both
// become 1500.5.
test.each([
  ['500,000', '500000'],
  ['1,500.00', 'TSh 1500'],
  ['TSh 300,000', '300000'],
  ['USD 1,500.00', '1500'],
  ['1500.5', '1,500.50'],
  ['1 500 000', '1500000'],
  ['+255 655 333 444', '0655333444'],
  ['0655 333 444', '255655333444'],
  ['+255 655', '0655 333 444'],
  ['2026-12-28', '2026-12-28'],
  ['"shop 7"', 'Asha Shop 7'],
  ['INV-2026-00041', 'inv-2026-00041'],
  ['ngombe', "Nyama ya Ng'ombe"],
  ['ng’ombe', "Nyama ya ng'ombe"],
])('%s is found in %s', (query, text) => {
  expect(holdsWords(searchableText(text), searchWords(query))).toBe(true);
});

// The first differs in its last digit alone. The second is shorter than the query, and a text must
// contain the whole word.
test('another number is not', () => {
  const words = searchWords('0655 333 444');
  expect(['0655333445', '150'].filter((text) => holdsWords(searchableText(text), words))).toEqual([]);
});
