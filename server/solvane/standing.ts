/*
 * Works out where each guest and the whole event stand from the stored payments. standingOf reads
 * the guests and payments once, adds up the sums, and only then sets the statuses, since the
 * family pot depends on all guests together. summaryOf builds on its result and adds who holds the
 * collected money.
 */
import { sumBy } from '#contract/money.ts';
import { collectedSplit, eventTotals } from '#contract/solvane/event-totals.ts';
import type { EventSummary, FamilyEvent } from '#contract/solvane/event.ts';
import { familyPledgeProgress } from '#contract/solvane/family-pot.ts';
import { type Guest, isFamily, ownStatus, pledgeOf } from '#contract/solvane/guest.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { guests, payments, type StoredGuest } from './records.ts';

/** `received` holds what this guest has paid. Without a pledge no sum tells whether a gift finishes anything. */
export function isMarkedPaid(guest: StoredGuest, received: readonly Payment[]): boolean | undefined {
  // When the mark has no recorded sum or pledge, the defaults of 0 and Infinity let both
  // comparisons below pass.
  const { markedPaidFull, closedByPaymentId, closedByTzs = 0, closedPledgeTzs = Infinity } = guest;
  if (!markedPaidFull || !closedByPaymentId) return markedPaidFull;
  // A payment that was deleted or moved to another guest is not found in received, so it counts as
  // 0 and the mark fails.
  const amountTzs = received.find(({ id }) => id === closedByPaymentId)?.amountTzs ?? 0;
  const pledge = pledgeOf(guest);
  // With a pledge, a mark recorded at 100,000 fails once its payment is corrected to 40,000, or
  // once the pledge rises above the recorded one.
  return amountTzs > 0 && (pledge === 0 || (amountTzs >= closedByTzs && pledge <= closedPledgeTzs));
}

/** What each guest has paid, and their status, are worked out from the payments on every read. */
export function standingOf(context: TenantContext, event: FamilyEvent) {
  const received = payments.of(context, event);
  const byGuest = Map.groupBy(received, (payment) => payment.guestId);
  const paying: Guest[] = guests.of(context, event).map((guest) => {
    const own = byGuest.get(guest.id) ?? [];
    return {
      ...guest,
      markedPaidFull: isMarkedPaid(guest, own),
      amountPaidTzs: sumBy(own, (payment) => payment.amountTzs),
    };
  });
  const pot = familyPledgeProgress(event.settings, paying);
  for (const guest of paying) {
    // A paid family pot makes every family member paid, whatever they gave themselves.
    guest.paymentStatus = pot?.paymentStatus === 'paid' && isFamily(guest) ? 'paid' : ownStatus(guest);
  }
  return { guests: paying, payments: received, pot };
}

export function paidSoFar(context: TenantContext, event: FamilyEvent, guestId: string): number {
  return sumBy(payments.list(context, { eventId: event.id, guestId }), (payment) => payment.amountTzs);
}

function holdersOf(received: Payment[], people: Guest[]) {
  const names = new Map(people.map((guest) => [guest.id, guest.fullName]));
  // Empty strings fall through to the next field too. Payments with no collector at all are
  // filtered out below and show up in unattributedTzs.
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
  // If 500,000 is collected and the holders have 420,000, 80,000 is left without a known holder.
  const unattributedTzs = eventTotals(people, pot).collected - sumBy(holders, (holder) => holder.amountTzs);
  return {
    familyPledge: pot,
    familiaCount: people.filter(isFamily).length,
    collectedBreakdown: { ...collectedSplit(people, pot), byHolder: { holders, unattributedTzs } },
  };
}
