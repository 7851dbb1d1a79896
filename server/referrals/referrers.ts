/*
 * Defines where referrers, their payout methods and their entries are stored, and the portal
 * through which referrers sign in. Payout methods and entries point back to their owner by
 * `referrerId`. Entries of different kinds share one collection, which the sample records fill.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { Noun } from '#contract/record-names.ts';
import type { PayoutMethod, ReferralEntry } from '#contract/referrals/referral-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { definePortal } from '#server/platform/portal.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/**
 * Builds the settings the collections share: `payout method` gives the name
 * `referrals-payout-method`. `replace` changes just the first space, so a noun of three words
 * would keep one.
 */
const kept = (noun: Noun) =>
  ({ name: `referrals-${noun.replace(' ', '-')}`, module: 'referrals', noun, inBackups: false }) as const;

interface OfReferrer {
  referrerId: string;
}

export interface Referrer extends OfReferrer {
  fullName: string;
  email: string;
  phone?: string | undefined;
}

export const referrers = defineCollection<Referrer, 'referrerId'>({ ...kept('referrer'), idField: 'referrerId' });
export const payoutMethods = defineCollection<PayoutMethod & OfReferrer, 'payoutMethodId'>({
  ...kept('payout method'),
  idField: 'payoutMethodId',
});
export const entries = defineCollection<ReferralEntry & OfReferrer & { kind: string }, 'entryId'>({
  ...kept('entry'),
  idField: 'entryId',
});

export const referrerPortal = definePortal({ kind: 'referrer', subjects: referrers });

/**
 * The figures agree with each other: the 90,000 earned 50 days ago is paid out 43 days ago, while
 * 45,000 still waits.
 */
const SAMPLES = [
  { kind: 'referral', title: 'Mwanza Fresh Fish Ltd', status: 'paid', daysAgo: 64 },
  { kind: 'referral', title: 'Upendo Pharmacy', status: 'paid', daysAgo: 21 },
  { kind: 'referral', title: 'Baraka Motors', status: 'pending', daysAgo: 3 },
  { kind: 'earning', title: 'Mwanza Fresh Fish Ltd', status: 'paid', amount: 90_000, daysAgo: 50 },
  { kind: 'earning', title: 'Upendo Pharmacy', status: 'pending_payout', amount: 45_000, daysAgo: 7 },
  { kind: 'payout', title: 'M-Pesa', status: 'sent', amount: 90_000, daysAgo: 43 },
];

/** No business signs up through the local server's programme, so a referrer's records are samples. */
export function addSamples(context: TenantContext, referrerId: string): void {
  // `daysAgo` becomes a date counted back from today, so the samples stay recent. Each call
  // inserts a further set.
  for (const { daysAgo, title, ...sample } of SAMPLES) {
    entries.insert(context, { ...sample, referrerId, title: `${title} (sandbox)`, date: addDays(today(), -daysAgo) });
  }
}
