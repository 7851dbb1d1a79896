/*
 * Checks how typed text finds options: which rows are listed and in what order, and when a text
 * may stand for one option without a pick from the list. It goes from listing and ranking to
 * settling on one option, then to phone numbers, amounts and hidden keywords. The lists are plain
 * objects handed straight to the functions, so nothing is rendered.
 */
import { expect, test } from 'vitest';
import { endsPhone, findOptions, hasPhone, isMeant, matchOptions, onlyMatch } from './options.ts';

/**
 * The two Tills stand on either side of the bank, so gathering by group changes the order. The
 * last value has 36 characters, more than the 20 up to which a value is searched, so "ffee" finds
 * nothing.
 */
const accounts = [
  { value: '1010', label: 'Petty cash', group: 'Tills' },
  { value: '1100', label: 'CRDB', sub: 'Kariakoo branch', group: 'Banks' },
  { value: 'c0ffee00-aaaa-bbbb-cccc-123456789abc', label: 'Cash', group: 'Tills' },
];

test.each([
  ['', 9, ['Petty cash', 'Cash', 'CRDB']],
  ['', 2, ['Petty cash', 'Cash']],
  [' KARIAKOO   branch', 9, ['CRDB']],
  ['101', 9, ['Petty cash']],
  ['ffee', 9, []],
])('searching for "%s" with a limit of %i', (text, limit, labels) => {
  expect(matchOptions(accounts, text, limit).map(({ label }) => label)).toEqual(labels);
});

test.each([
  ['asha juma', ['Asha Juma', 'Asha Jumanne']],
  ["asha ng'ombe", ['INV-9 — Asha Ng’ombe', 'INV-8 — Asha Ng’ombeni']],
  ['asha j', ['Asha Jumanne', 'Asha Juma']],
])('whoever is named exactly "%s" comes before the others', (text, labels) => {
  const names = ['Asha Jumanne', 'INV-8 — Asha Ng’ombeni', 'INV-9 — Asha Ng’ombe', 'Asha Juma'];
  const people = names.map((label) => ({ value: label, label }));
  expect(matchOptions(people, text).map(({ label }) => label)).toEqual(labels);
  // With room for one row it must still be the exact name, so ranking has to come before the cut.
  expect(matchOptions(people, text, 1).map(({ label }) => label)).toEqual(labels.slice(0, 1));
});

test('words may stand in any order where nothing holds them as typed', () => {
  const found = (text: string) => matchOptions(accounts, text, 9, true).map(({ label }) => label);
  // One option must hold every word: "branch" is only in CRDB and "cash" only in the tills, so the
  // last search is empty.
  expect(['branch crdb', 'petty cash', 'branch cash'].map(found)).toEqual([['CRDB'], ['Petty cash'], []]);
});

// Both "cash" and "cas" are part of two labels, but only "cash" is also a whole name, which
// settles it.
test.each([
  ['cash', 'Cash'],
  ['petty', 'Petty cash'],
  ['Petty  CASH ', 'Petty cash'],
  ['cas', undefined],
])('leaving the box at "%s" picks %s', (text, label) => {
  expect(onlyMatch(accounts, text)?.label).toBe(label);
});

// "Juma" is part of two labels, and "Asha Juma" ends inside the word Jumanne, so neither picks
// anyone. "7" does, because zeros before a number are dropped.
test.each([
  ['asha', 'Asha Jumanne'],
  ['Asha Jumanne', 'Asha Jumanne'],
  ['Asha Juma', undefined],
  ['manne', undefined],
  ['7', 'INV-0007 — Juma Ng’ombe'],
  ["ng'ombe", 'INV-0007 — Juma Ng’ombe'],
  ['Juma', undefined],
  ['st. mary', 'St. Mary’s Clinic'],
])('among people, "%s" stands for %s', (text, label) => {
  const people = ['Asha Jumanne', 'INV-0007 — Juma Ng’ombe', 'St. Mary’s Clinic'].map((name) => ({
    value: name,
    label: name,
  }));
  expect(onlyMatch(people, text, { inWords: true })?.label).toBe(label);
});

test.each(['0754 300 101', '+255 754 300 101', '0754300101'])('a person is named by the phone number "%s"', (text) => {
  const people = [{ value: 'a', label: 'Asha Salum', also: ['255754300101'] }];
  expect(onlyMatch(people, text, { exactly: true })?.label).toBe('Asha Salum');
});

test.each(['0754300101', '+255 754 300 101', '255754300101', '0754-300-101'])(
  'a picker finds a person by the number "%s"',
  (text) => {
    // The 47 comes right before the phone number when the texts are joined, and must not run into
    // it.
    const people = [
      { value: 'a', label: 'Asha Salum', sub: 'customer-47', keywords: '0754 300 101' },
      { value: 'b', label: 'Juma Ally', keywords: '0754 300 102' },
    ];
    expect(findOptions(people, text)).toEqual([people[0]]);
    expect(people.map((person) => hasPhone(person, text))).toEqual([true, false]);
  },
);

test('a person is named by the end of a phone number, and a figure by none', () => {
  const asha = { value: 'a', label: 'Asha Salum', sub: '+255 754 300 101' };
  // "01" has fewer than three digits, and "300" is not where the number ends.
  expect(['300 101', '101', '01', '300', 'asha'].filter((text) => endsPhone(asha, text))).toEqual(['300 101', '101']);
});

test.each(['708000', '708,000', 'TSh 708,000', 'tsh 708000.00'])('a picker finds the amount "%s"', (text) => {
  // The plain search does not read `aside`, so these are found only by their number spellings.
  const invoices = ['TSh 708,000', 'TSh 70,800'].map((aside, index) => ({
    value: `i${index}`,
    label: 'Invoice',
    aside,
  }));
  expect(findOptions(invoices, text)).toEqual([invoices[0]]);
});

test.each([
  ['dawa', false],
  ['DAWASA', true],
  ['luku', true],
  ['ume', true],
  ['754300101', true],
])('leaving the box at "%s" means water and electricity: %s', (text, isWater) => {
  // Part of a visible word is enough, as "ume" in Umeme, but a hidden keyword must be typed whole,
  // unless the text is the end of a hidden number.
  const water = { value: '6110', label: 'Umeme na Maji', keywords: 'token gas, luku dawasa 255754300101' };
  expect(isMeant(water, text)).toBe(isWater);
});
