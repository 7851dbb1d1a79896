/*
 * Runs a handful of known guests and import rows through the matching, then passes its matches on
 * to the checks on sums and pledges. Rows are compared by their place in the list, since an
 * ImportRow has no id. A second test covers rows that share a name within the list itself.
 */
import { expect, test } from 'vitest';
import type { ImportRow } from '#contract/solvane/guest.ts';
import { changesPledge, isLessThanRecorded, listedAlready, type Match, namesakesAmong } from './listed-already.ts';

const known = [
  { id: 'padre', fullName: 'Joseph Mrema', phone: '255784555666', amountPaidTzs: 100_000 },
  { id: 'neema', fullName: 'Neema Massawe', phone: '255754112233', amountPaidTzs: 50_000 },
  {
    id: 'agnes',
    fullName: 'Agnes Shayo',
    phone: '255622333444',
    pledgeAmountTzs: 500_000,
    amountPaidTzs: 500_000,
  },
  {
    id: 'juma',
    fullName: 'Juma Ally',
    phone: '255713000001',
    pledgeAmountTzs: 200_000,
    formerKeys: ['juma aly:255713000001'],
  },
];

test('a list with a corrected number or a maiden name asks who is meant, and no guest is meant twice', () => {
  const rows: ImportRow[] = [
    { fullName: 'JOSEPH MREMA', phone: '0784 555 667', amountPaidTzs: 100_000 },
    { fullName: 'Joseph Mrema', phone: '0784 555 668' },
    { fullName: 'Neema Lyimo', phone: '0754112233', amountPaidTzs: 50_000 },
    {
      fullName: 'Agnes Shayo',
      phone: '0622 333 444 / 0755 990 011',
      pledgeAmountTzs: 5_000_000,
      amountPaidTzs: 50_000,
    },
    { fullName: 'Juma Aly', phone: '0713000001', pledgeAmountTzs: 100_000 },
    // Shares the phone of somebody who is on the list himself.
    { fullName: 'Zuhura Ally', phone: '0713000001' },
  ];
  // Row 1 gets nobody, because row 0 took the padre by name and a guest is given away once. Zuhura
  // gets nobody either: Juma has her number, but his own row is already sure of him.
  const matches = listedAlready(known, rows);
  expect(matches.map(({ row, guest, isSure }) => [rows.indexOf(row), guest.id, isSure])).toEqual([
    [0, 'padre', false],
    [2, 'neema', false],
    [3, 'agnes', true],
    [4, 'juma', true],
  ]);
  // Agnes has 500,000 recorded and 50,000 in the list. Equal sums, as for the padre and Neema, do
  // not count as less.
  expect(matches.filter(isLessThanRecorded).map(({ guest }) => guest.id)).toEqual(['agnes']);
  expect(matches.filter(changesPledge).map(({ guest }) => guest.id)).toEqual(['agnes', 'juma']);
});

test('rows that share a name and not a number are named, unless all of them are guests already', () => {
  const rows: ImportRow[] = [
    { fullName: 'Asha Mushi', phone: '0712000001' },
    { fullName: 'ASHA  Mushi' },
    { fullName: 'Juma Mushi', phone: '0712000001' },
    { fullName: 'Neema Shirima', phone: '0712000002' },
    { fullName: 'Neema Shirima', phone: '+255 712 000 002' },
  ];
  // One number and no number make two different values. The two Neema Shirima rows normalise to
  // one number, so they are not namesakes.
  expect(namesakesAmong(rows, []).map((row) => rows.indexOf(row))).toEqual([0, 1]);
  const guests = rows.map((row, place) => ({ row, guest: { ...known[0], id: String(place) }, isSure: true }));
  expect(namesakesAmong(rows, guests as Match[])).toEqual([]);
});
