/*
 * Checks which queries a record search sends, and in what order, through a fake server that
 * answers by the query alone, and how typed text becomes the first values of a new client.
 */
import { expect, test } from 'vitest';
import type { PickerQuery } from '#contract/microfinance/clients/borrower-requests.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { clientFromTyped, searchRecords } from './record-search.ts';

const search = (answer: (query: PickerQuery) => Result<string[]>, held: string[] = []) =>
  searchRecords('ash', { ask: async (query) => answer(query), held, textsOf: (name) => [name] });

test('a search falls back from one query key to the other, then to the page', async () => {
  expect(await search(({ q }) => succeed(q ? ['By q'] : []))).toMatchObject({ data: ['By q'] });
  // Both keys come back empty, so the 500 rows are filtered in the page: "Asha" contains "ash" and
  // "Juma" does not.
  expect(await search(({ limit }) => succeed(limit === 500 ? ['Asha', 'Juma'] : []))).toMatchObject({ data: ['Asha'] });
  expect(await search(() => fail('Down'), ['Rashidi', 'Juma'])).toMatchObject({ data: ['Rashidi'] });
  // With no held match either, the failure itself is returned, not an empty success.
  expect(await search(() => fail('Down'), ['Juma'])).toMatchObject({ ok: false });
});

test.each([
  ['a phone number', '0713 222 002', '255713222002'],
  ['an identity card that begins like one', '0713222002', '0713222002'],
])('%s is asked for as it is stored', async (_kind, typed, stored) => {
  const ask = async ({ search: asked }: PickerQuery) => succeed(asked === stored ? ['Asha'] : []);
  expect(await searchRecords(typed, { ask, held: [], textsOf: () => [] })).toMatchObject({ data: ['Asha'] });
});

// The phone pattern needs at least seven digits or spaces, so "123456" with six is taken as a
// first name.
test.each([
  ['+255 712 345 678', { phoneNumber: '+255712345678' }],
  [' Asha  Juma Mtambo', { firstName: 'Asha', lastName: 'Juma Mtambo' }],
  ['123456', { firstName: '123456' }],
])('"%s" starts a new client', (typed, values) => expect(clientFromTyped(typed)).toEqual(values));
