import { sumBy } from '#contract/money.ts';
import { collectedSplit, eventTotals } from '#contract/solvane/event-totals.ts';
import type { EventSummary, FamilyEvent } from '#contract/solvane/event.ts';
import { familyPledgeProgress } from '#contract/solvane/family-pot.ts';
import { type Guest, isFamily, ownStatus, pledgeOf } from '#contract/solvane/guest.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { guests, payments, type StoredGuest } from './records.ts';

export const isMarkedPaid = (guest: StoredGuest) =>
  guest.markedPaidFull && !(guest.closedByPaymentId && pledgeOf(guest) > (guest.closedPledgeTzs ?? Infinity));

/** What each guest has paid, and their status, are worked out from the payments on every read. */
export function standingOf(context: TenantContext, event: FamilyEvent) {
  const received = payments.of(context, event);
  const byGuest = Map.groupBy(received, (payment) => payment.guestId);
  const paying: Guest[] = guests.of(context, event).map((guest) => ({
    ...guest,
    markedPaidFull: isMarkedPaid(guest),
    amountPaidTzs: sumBy(byGuest.get(guest.id) ?? [], (payment) => payment.amountTzs),
  }));
  const pot = familyPledgeProgress(event.settings, paying);
  for (const guest of paying) {
    guest.paymentStatus = pot?.paymentStatus === 'paid' && isFamily(guest) ? 'paid' : ownStatus(guest);
  }
  return { guests: paying, payments: received, pot };
}

export function paidSoFar(context: TenantContext, event: FamilyEvent, guestId: string): number {
  return sumBy(payments.list(context, { eventId: event.id, guestId }), (payment) => payment.amountTzs);
}

function holdersOf(received: Payment[], people: Guest[]) {
  const names = new Map(people.map((guest) => [guest.id, guest.fullName]));
  const keyOf = (payment: Payment) => payment.collectorGuestId || payment.collectorUserId || payment.collectorName;
  return [...Map.groupBy(received.filter(keyOf), keyOf)]
    .map(([key = '', held]) => ({
      name: names.get(key) ?? held.at(-1)?.collectorName ?? '',
      amountTzs: sumBy(held, (payment) => payment.amountTzs),
    }))
    .toSorted((one, other) => other.amountTzs - one.amountTzs);
}

export function summaryOf(context: TenantContext, event: FamilyEvent): EventSummary {
  const { guests: people, payments: received, pot } = standingOf(context, event);
  const holders = holdersOf(received, people);
  const unattributedTzs = eventTotals(people, pot).collected - sumBy(holders, (holder) => holder.amountTzs);
  return {
    familyPledge: pot,
    familiaCount: people.filter(isFamily).length,
    collectedBreakdown: { ...collectedSplit(people, pot), byHolder: { holders, unattributedTzs } },
  };
}
