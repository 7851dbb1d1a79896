/*
 * Pins down the part counts at their limits, the folding of special characters and the picking of
 * numbers out of mixed text.
 */
import { expect, test } from 'vitest';
import { extractNumbers, segments, toGsm } from './message-rules.ts';

test('parts are counted in septets, and folding brings a text back to them', () => {
  // The euro sign takes two septets, so 159 letters and one make 161 and need a second part.
  const texts = ['', `${'a'.repeat(159)}€`, 'a'.repeat(307), `${'a'.repeat(69)}😀`];
  expect(texts.map((text) => segments(text).parts)).toEqual([0, 2, 3, 2]);
  expect(toGsm('“Karibu” 😀 sána…\n{jina}')).toBe('"Karibu" sana...\n{jina}');
});

test.each([
  ['0754 000 001 +255 754 000 002', ['255754000001', '255754000002'], ''],
  ['Asha, 0754000001', ['255754000001'], 'Asha'],
  ['075400 0754000001, 07540000', ['255754000001'], '075400 07540000'],
])('the numbers in %s', (text, numbers, rest) => expect(extractNumbers(text)).toEqual({ numbers, rest }));
