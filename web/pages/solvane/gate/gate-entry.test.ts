/*
 * Checks how typed text finds cards in the gate's order, and how it is shaped and classified, from
 * easy numbers to phones.
 */
import { expect, test } from 'vitest';
import { entryKind, findCards, inGateOrder, shapeEntry } from './gate-entry.ts';

const card = (displayName: string, phone: string, shortNo?: number) => ({
  guestId: displayName,
  cardNumber: '41015820345',
  displayName,
  phone,
  shortNo,
});

/**
 * Sorted, the card with easy number 45 leads, and then Asha comes before Zuhura.
 */
const cards = inGateOrder([
  card('Zuhura Juma', '255754000001'),
  card('Asha Juma', '0754000002'),
  card('Juma Ali', '255754000045', 45),
]);

// A leading 0 also matches a stored 255, but not the other way round, so 255754000002 misses
// Asha's 0754000002.
test.each([
  ['45', ['Juma Ali']],
  ['No. 45', ['Juma Ali']],
  ['juma', ['Juma Ali', 'Asha Juma', 'Zuhura Juma']],
  ['juma zu', ['Zuhura Juma']],
  ['0754000001', ['Zuhura Juma']],
  ['255754000002', []],
  ['045', []],
])('looking for %s', (text, names) =>
  expect(findCards(cards, text).map(({ displayName }) => displayName)).toEqual(names),
);

test.each([
  ['41015820345', '4101-5820-345', 'number'],
  ['0754 000 001', '0754000001', 'person'],
  ['00045', '00045', 'easy'],
  ['kadi 45', 'kadi 45', 'easy'],
  ['Asha 2', 'Asha 2', 'person'],
])('%s is shown as %s and taken for a %s', (typed, shown, kind) =>
  expect([shapeEntry(typed), entryKind(shapeEntry(typed))]).toEqual([shown, kind]),
);
