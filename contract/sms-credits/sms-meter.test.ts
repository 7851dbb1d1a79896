/*
 * Checks `smsMeter` at the lengths where one more character needs another SMS.
 */
import { expect, test } from 'vitest';
import { smsMeter } from './sms-meter.ts';

// 306 is twice 153, so 307 needs a third part. The euro sign counts twice: 159 letters and one
// make 161, past 160. The emoji is two UTF-16 units, so 69 and 2 make 71, past 70.
test.each([
  [0, '', 0, 1, ''],
  [160, '', 160, 1, ''],
  [306, '', 306, 2, ''],
  [307, '', 307, 3, ''],
  [159, '€', 161, 2, ''],
  [69, '’', 70, 1, '’'],
  [134, '’', 135, 3, '’'],
  [69, '😀', 71, 2, '😀'],
])('%d letters and "%s" count %d and need %d SMS', (letters, ending, len, parts, bad) => {
  expect(smsMeter('a'.repeat(letters) + ending)).toEqual({ len, parts, bad, gsm: !bad });
});
