/*
 * Pins how typed phone numbers are brought to one form and how a birth date is read from a NIDA
 * number, where an empty string means no date.
 */
import { expect, test } from 'vitest';
import { birthDateOfNida, isTanzanianPhone, tanzanianPhone } from './identity.ts';

test.each(['0712 345 678', '+255-712-345-678', '00255712345678', '2550712345678', '712345678'])(
  '%s is stored as 255 and nine digits',
  (typed) => expect(tanzanianPhone(typed)).toBe('255712345678'),
);

// '07123456789' has one digit too many: it becomes 255 and ten digits, which are kept and so fail
// the check.
test.each(['', 'none', '71234', '07123456789', '2557123456780'])('"%s" is no phone number', (typed) => {
  expect(isTanzanianPhone(typed)).toBe(false);
});

// 2000 was a leap year and 1900 was not, so 29 February passes only for 2000.
test.each([
  ['19850314111010000123', '1985-03-14'],
  ['20000229111010000123', '2000-02-29'],
  ['19000229111010000123', ''],
  ['20001234567890123456', ''],
  ['18991231111010000123', ''],
  ['29990101111010000123', ''],
  ['1985031411101000012', ''],
])('the NIDA number %s gives the birth date "%s"', (number, birthDate) => {
  expect(birthDateOfNida(number)).toBe(birthDate);
});
