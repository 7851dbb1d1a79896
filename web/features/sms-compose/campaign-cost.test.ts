/*
 * Pins how campaign texts are counted and filled for each person, with numbers written in several
 * ways.
 */
import { expect, it } from 'vitest';
import { normalizePhone } from '#contract/phone-number.ts';
import { campaignCredits, ownTextOf } from './campaign-cost.ts';

// Two different Tanzanian numbers remain, at three parts each: 2 × 3 = 6.
it('counts every part for each number once, and none for a number abroad', () => {
  const people = ['0712000001', '+255712000001', '0712000002', '+254722104583', ''].map((phone) => ({ phone }));
  expect(campaignCredits(people, 'a'.repeat(343))).toBe(6);
});

// With the names filled in, 155 + 4 = 159 characters fit one part, but 155 + 15 = 170 take two.
it('counts a text as each person gets it', () => {
  const people = [
    { phone: '0712000001', name: 'Asha' },
    { phone: '0712000002', name: 'Mwanaidi Hassan' },
  ];
  expect(campaignCredits(people, `${'a'.repeat(155)}{name}`)).toBe(3);
});

it('a text copy of a mail names whoever has the number, however that was written', () => {
  const textOf = ownTextOf([{ phone: '0712 000 001', name: 'Asha Juma' }], 'Habari {first_name}, karibu.');
  expect(textOf(normalizePhone('+255712000001'))).toBe('Habari Asha, karibu.');
});
