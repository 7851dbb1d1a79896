/*
 * Runs typed numbers through normalising and then checking, including a foreign number that keeps
 * its digits but is refused, and an empty one that is accepted.
 */
import { expect, test } from 'vitest';
import { isInquiryNumber, normalizeAttWhatsappInput } from './inquiry-number.ts';

test.each([
  ['0754 123 456', '255754123456', true],
  ['+255 0754 123456', '255754123456', true],
  ['00255754123456', '255754123456', true],
  ['754123456', '255754123456', true],
  ['+254712345678', '254712345678', false],
  ['', '', true],
])('“%s” gives “%s”', (typed, number, isValid) => {
  expect(normalizeAttWhatsappInput(typed)).toBe(number);
  expect(isInquiryNumber(number)).toBe(isValid);
});
