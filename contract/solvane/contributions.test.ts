/*
 * Checks how the family's declared total and its members' payments make up the pot, and which card
 * a payment earns.
 */
import { expect, test } from 'vitest';
import { cardCutsFromSettings, contributionCardType } from './card-rule.ts';
import { familyPledgeProgress } from './family-pot.ts';

test.each([
  [1_200_000, 0, { collectedTzs: 1_200_000, paymentStatus: 'partial', progressPct: 24 }],
  [1_700_000, 3_000_000, { collectedTzs: 3_000_000, remainingTzs: 2_000_000 }],
  [5_200_000, 3_000_000, { collectedTzs: 5_200_000, remainingTzs: 0, paymentStatus: 'paid', progressPct: 100 }],
  [0, 0, { paymentStatus: 'unpaid', progressPct: 0 }],
])('members who paid %i of 5,000,000, with %i declared', (amountPaidTzs, familyPaidAmountTzs, pot) => {
  const members = [{ id: 'a', fullName: 'Baba', guestGroup: 'familia', amountPaidTzs }];
  // Compares just the fields that a row names, so rows may leave out what they do not test.
  expect(familyPledgeProgress({ familyPledgeAmountTzs: 5_000_000, familyPaidAmountTzs }, members)).toMatchObject(pot);
});

test.each([
  [20_000, 'double', ''],
  [60_000, 'single', 'single'],
  [60_000, 'double', 'double'],
  [70_000, 'single', 'double'],
] as const)(
  '%i on a %s ticket earns "%s", also when the amounts were typed the wrong way round',
  (amountPaidTzs, ticketType, card) => {
    // The amounts are swapped on reading, to 30,000 for a single and 70,000 for a double. So
    // 60,000 earns a single card, or a double on a double ticket.
    const cuts = cardCutsFromSettings({ cardSingleFromTzs: 70_000, cardDoubleFromTzs: 30_000 });
    expect(contributionCardType({ id: 'a', fullName: 'Asha', amountPaidTzs, ticketType }, cuts)).toBe(card);
  },
);
