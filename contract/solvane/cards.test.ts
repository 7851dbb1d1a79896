/*
 * Checks which card number is read from links, misread characters and longer runs of digits, and
 * how clock times are told in Swahili.
 */
import { expect, test } from 'vitest';
import { swahiliTimeText } from './arrival.ts';
import { parseCard, withCheckDigits } from './card-number.ts';

const NUMBER = withCheckDigits('410158203');
/**
 * The check digits make the number 41015820374, so this is `374`: the ninth digit and both check
 * digits.
 */
const END = NUMBER.slice(8);

test.each([
  [`https://events.test/kadi/${NUMBER}-AB12CD34`, { cardNumber: NUMBER, signature: 'AB12CD34', source: 'qr' }],
  [`/kadi/${NUMBER}-ab12cd34`, { cardNumber: NUMBER, source: 'number' }],
  [`No 45  4lO1 – S8ZO.${END}`, { cardNumber: NUMBER, source: 'number' }],
  [`77${NUMBER}`, { cardNumber: NUMBER, source: 'number' }],
  [withCheckDigits('255754000'), null],
  [`4101-5830-${END}`, null],
  [undefined, null],
])('reading %s', (text, read) => expect(parseCard(text)).toEqual(read));

test.each([
  ['18:00', 'saa 12:00 jioni (18:00)'],
  ['7:05', 'saa 1:05 asubuhi (07:05)'],
  ['00:15', 'saa 6:15 usiku (00:15)'],
  ['25:00', ''],
])('%s in Swahili time', (time, text) => expect(swahiliTimeText(time)).toBe(text));
