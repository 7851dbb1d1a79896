/*
 * Pins how phone numbers are stored, searched, counted and shown, mostly as typed text beside the
 * expected result.
 */
import { expect, test } from 'vitest';
import {
  countSmsChannels,
  formatPhone,
  isInternationalPhone,
  normalizePhone,
  searchedPhone,
  typedPhone,
} from './phone-number.ts';

// The plus decides `+712345678`: it marks a country code, so no 255 is added and three digits are
// enough to be international. Without it the same digits are stored as 255712345678.
test.each([
  ['0712 345 678', '255712345678', false],
  ['712-345-678', '255712345678', false],
  ['00255712345678', '255712345678', false],
  ['255 0754 000 111', '255754000111', false],
  ['255222345678', '255222345678', false],
  ['0812345678', '0812345678', false],
  ['7123', '7123', false],
  ['n/a', '', false],
  ['+712345678', '712345678', true],
  ['+254 712 345 678', '254712345678', true],
  ['255254712345678', '254712345678', true],
  ['0044 7911 123456', '447911123456', true],
])('%s is stored as %s', (typed, stored, international) => {
  expect(normalizePhone(typed)).toBe(stored);
  expect(isInternationalPhone(typed)).toBe(international);
});

// `07132` swaps its 0 for 255 although it is incomplete; `LN-00713` has letters, so it stays as
// typed.
test.each([
  ['0713 222 002', '255713222002'],
  ['+255713222002', '255713222002'],
  ['07132', '2557132'],
  ['+254 712', '254712'],
  [' Asha 07 ', 'Asha 07'],
  ['LN-00713', 'LN-00713'],
])('a search for %s looks for %s', (typed, searched) => expect(searchedPhone(typed)).toBe(searched));

test('a number typed two ways is one recipient', () => {
  // The first two share the key 255712345678 and the empty one is skipped, which leaves one number
  // for each route.
  const numbers = ['0712345678', '+255 712 345 678', '+254712345678', ''];
  expect(countSmsChannels(numbers)).toEqual({ tz: 1, intl: 1, total: 2 });
});

test('numbers are shown with their country code', () => {
  // The last entry runs to 20 digits, over the limit of 15, so its text comes back as typed.
  const shown = ['0712345678', '447911123456', '', '0712345678 / 0754000111'].map(formatPhone);
  expect(shown).toEqual(['+255 712 345 678', '+447911123456', '', '0712345678 / 0754000111']);
});

test('a form shows a stored number as it is typed, and saving it unchanged changes nothing', () => {
  const stored = ['255712345678', '254712345678', '447911123456', '255222345678', '0812345678', ''];
  const shown = stored.map(typedPhone);
  // 255222345678 is neither a mobile, which needs 6 or 7 after 255, nor international, so it is
  // shown as stored.
  expect(shown).toEqual(['0712345678', '+254712345678', '+447911123456', '255222345678', '0812345678', '']);
  expect(shown.map(normalizePhone)).toEqual(stored);
});
