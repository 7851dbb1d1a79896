/*
 * Pins which texts are saved when the record has changed elsewhere since the form was filled, with
 * a stub in place of the reload.
 */
import { expect, test } from 'vitest';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { keepNewerTexts } from './party-texts.ts';

const listed = { id: 'C1', phone: '0754 000 111', city: 'Arusha' };
const typed = { phone: '0754 000 111', city: 'Moshi' };
const newer = { id: 'C1', phone: '0655 222 333', city: 'Dodoma' };

test.each<[string, Result<(typeof listed)[]>, typeof typed]>([
  ["a colleague's newer text stands where nothing was typed", succeed([newer]), { ...typed, phone: newer.phone }],
  ['without an answer the form is saved as it shows', fail(''), typed],
])('%s', async (_name, reply, saved) => {
  // The city was typed over, so Moshi beats the newer Dodoma; the phone still equals the listed
  // one and gives way.
  const withNewerTexts = keepNewerTexts({ reload: async () => reply }, listed, 'id', ({ phone, city }) => ({
    phone,
    city,
  }));
  expect(await withNewerTexts(typed)).toEqual(saved);
});
