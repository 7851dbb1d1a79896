/*
 * Checks the Swahili name found for a table, whether by its singular, its plural, a dashed or
 * capitalised entry or the extra list, and the verb of a not-found message.
 */
import { expect, test } from 'vitest';
import { notFound, tableInSwahili } from './record-names.ts';

test.each([
  ['journal entries', 'maingizo ya jarida'],
  ['matter', 'mashauri'],
  ['whatsapp opt outs', 'waliojiondoa WhatsApp'],
  ['sms messages', 'SMS'],
  ['coffee settings', 'mipangilio ya kahawa'],
  ['loan repayments', undefined],
])('a table of %s holds %s in Swahili', (words, swahili) => {
  expect(tableInSwahili(words)).toBe(swahili);
});

test('the verb follows the class of the noun', () => {
  expect(notFound('hotel room')).toEqual(['The hotel room was not found.', 'Chumba hakikupatikana.']);
});
