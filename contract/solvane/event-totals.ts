import { sumBy } from '../money.ts';
import type { CollectedBreakdown } from './event.ts';
import type { FamilyPot } from './family-pot.ts';
import { balanceOf, COMMITTEE_GROUP, groupOf, type Guest, isFamily, paidOf, pledgeOf } from './guest.ts';

/** Someone declared to have finished owes nothing, whatever they pledged. */
export const owedBy = (guest: Guest) => (guest.paymentStatus === 'paid' ? 0 : balanceOf(guest));

/** The pot stands in for the family's own pledges and payments, so that they count once. */
export function eventTotals(guests: readonly Guest[], pot: FamilyPot | undefined) {
  const counted = pot ? guests.filter((guest) => !isFamily(guest)) : guests;
  return {
    pledged: sumBy(counted, pledgeOf) + (pot?.pledgeTzs ?? 0),
    collected: sumBy(counted, paidOf) + (pot?.collectedTzs ?? 0),
    outstanding: sumBy(counted, owedBy) + (pot?.remainingTzs ?? 0),
  };
}

export function collectedSplit(guests: readonly Guest[], pot: FamilyPot | undefined): CollectedBreakdown {
  const paidBy = (belongs: (guest: Guest) => boolean) => sumBy(guests.filter(belongs), paidOf);
  return {
    familiaTzs: pot?.collectedTzs ?? paidBy(isFamily),
    committeeTzs: paidBy((guest) => groupOf(guest) === COMMITTEE_GROUP),
    guestsTzs: paidBy((guest) => !isFamily(guest) && groupOf(guest) !== COMMITTEE_GROUP),
  };
}
