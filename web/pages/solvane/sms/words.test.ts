/*
 * Pins the initials for one word, several words and a name without letters.
 */
import { expect, test } from 'vitest';
import { contactInitials } from './words.ts';

test.each([
  ['Duka', 'DU'],
  ['Duka la Mama', 'DM'],
  ['...', '27'],
])('the avatar of "%s" reads %s', (name, letters) => {
  expect(contactInitials({ name, phone: '+255 754 111 027' })).toBe(letters);
});
