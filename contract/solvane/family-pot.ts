/*
 * Works out how far the family has come with its joint pledge, from the event's settings and the
 * members' payments.
 */
import { sumBy, toAmount } from '../money.ts';
import type { EventSettings } from './event.ts';
import { type Guest, isFamily, paidOf } from './guest.ts';

export interface FamilyPot {
  enabled: boolean;
  pledgeTzs: number;
  collectedTzs: number;
  remainingTzs: number;
  paymentStatus: 'unpaid' | 'partial' | 'paid';
  memberCount: number;
  progressPct: number;
}

function potStatus(collected: number, pledge: number): FamilyPot['paymentStatus'] {
  if (collected <= 0) return 'unpaid';
  return collected >= pledge ? 'paid' : 'partial';
}

/** A total that was declared decides what is collected, until the members' own payments reach the pledge. */
export function declaredTotal(settings: EventSettings | undefined, guests: readonly Guest[]): number {
  const paidByMembers = sumBy(guests.filter(isFamily), paidOf);
  return paidByMembers < toAmount(settings?.familyPledgeAmountTzs) ? toAmount(settings?.familyPaidAmountTzs) : 0;
}

/**
 * Progress keeps one decimal and stops at 100: 1,234,000 of 5,000,000 gives 246.8, rounded to 247,
 * so 24.7.
 */
export function familyPledgeProgress(
  settings: EventSettings | undefined,
  guests: readonly Guest[],
): FamilyPot | undefined {
  const pledgeTzs = toAmount(settings?.familyPledgeAmountTzs);
  // Without a pledge there is no pot, and `eventTotals` counts family members like other guests.
  // This also keeps the division below from dividing by zero.
  if (pledgeTzs <= 0) return undefined;
  const members = guests.filter(isFamily);
  // A declared total of 0 means none, hence `||` and not `??`.
  const collectedTzs = declaredTotal(settings, members) || sumBy(members, paidOf);
  return {
    enabled: true,
    pledgeTzs,
    collectedTzs,
    remainingTzs: Math.max(0, pledgeTzs - collectedTzs),
    paymentStatus: potStatus(collectedTzs, pledgeTzs),
    memberCount: members.length,
    progressPct: Math.min(100, Math.round((collectedTzs * 1000) / pledgeTzs) / 10),
  };
}
