/*
 * Defines a guest and answers the questions asked of one: group, pledge, payments, status and
 * audience. The small readers such as `groupOf` and `paidOf` fill in missing values, and the
 * sorting, status and audience tests build on them. Group names come from the built-in list with
 * the event's own laid over it. `ownStatus` works a status out from the sums, while most audience
 * tests that ask whether a guest has finished trust the stored `paymentStatus`.
 */
import type { EventSettings } from './event.ts';

export const FAMILY_GROUP = 'familia';
export const COMMITTEE_GROUP = 'wanakamati';
export const DEFAULT_GROUP = 'wageni_waalikwa';

export const PAYMENT_STATUSES = ['paid', 'partPaid', 'partial', 'unpaid'] as const;
export type PaymentStatus = (typeof PAYMENT_STATUSES)[number];

export interface Guest {
  id: string;
  fullName: string;
  phone?: string;
  email?: string;
  guestGroup?: string;
  pledgeAmountTzs?: number;
  amountPaidTzs?: number;
  paymentStatus?: PaymentStatus;
  ticketType?: 'single' | 'double';
  companionName?: string;
  companionPhone?: string;
  notes?: string;
  markedPaidFull?: boolean;
  /** By which `personKey` lists knew them before their name or number was corrected. */
  formerKeys?: string[];
  createdAt?: string;
}

/** A row of an imported file. An amount that could not be read stays the text that it was. */
export interface ImportRow {
  fullName: string;
  phone?: string;
  pledgeAmountTzs?: number | string;
  amountPaidTzs?: number | string;
  guestGroup?: string;
  notes?: string;
}

export interface ImportFailure {
  row: number;
  message?: string;
  error?: string;
  raw?: Partial<ImportRow>;
}

export interface ImportResult {
  created?: number;
  updated?: number;
  errors?: ImportFailure[];
}

export interface StoredGuestGroup {
  key?: string;
  nameSw?: string;
  nameEn?: string;
  name?: string;
}

export type Locale = 'en' | 'sw';

const BUILT_IN_GROUPS: StoredGuestGroup[] = [
  { key: FAMILY_GROUP, nameSw: 'Familia', nameEn: 'Family' },
  { key: COMMITTEE_GROUP, nameSw: 'Wanakamati', nameEn: 'Committee' },
  { key: DEFAULT_GROUP, nameSw: 'Waalikwa', nameEn: 'Guests' },
];

/**
 * The other spellings serve sorting alone: a group `jamaa` ranks with the family, but `isFamily`
 * accepts only `familia`.
 */
const RANKED_KEYS = [
  [FAMILY_GROUP, 'family', 'jamaa'],
  [COMMITTEE_GROUP, 'kamati', 'committee'],
  [DEFAULT_GROUP, 'wageni', 'waalikwa', 'guests'],
];

/**
 * An empty group also falls to the default, which `??` would not do.
 */
export const groupOf = (guest: Guest) => guest.guestGroup || DEFAULT_GROUP;
export const pledgeOf = (guest: Guest) => guest.pledgeAmountTzs ?? 0;
export const paidOf = (guest: Guest) => guest.amountPaidTzs ?? 0;
/**
 * Never negative, so that one guest's surplus does not lower what others owe in a sum: 70,000 paid
 * on a pledge of 50,000 leaves 0.
 */
export const balanceOf = (guest: Guest) => Math.max(0, pledgeOf(guest) - paidOf(guest));
export const isFamily = (guest: Guest) => groupOf(guest) === FAMILY_GROUP;
export const hasPhone = (guest: Pick<Guest, 'phone'>) => (guest.phone ?? '').replace(/\D/g, '').length >= 9;

function guestGroupRank(key = DEFAULT_GROUP): number {
  const rank = RANKED_KEYS.findIndex((keys) => keys.includes(key.toLowerCase()));
  // Unknown groups come last. The -1 of a failed search would put them before the family.
  return rank < 0 ? RANKED_KEYS.length : rank;
}

/** The built-in groups and the event's own, by rank and then by name. */
export function guestGroups(settings: EventSettings | undefined, locale: Locale): { key: string; name: string }[] {
  const names = new Map<string, string>();
  // The event's groups come second, so one that reuses a built-in key renames that group instead
  // of adding another.
  for (const { key, name, nameEn, nameSw } of [...BUILT_IN_GROUPS, ...(settings?.guestGroups ?? [])]) {
    if (key) names.set(key, (locale === 'en' ? nameEn : nameSw) || name || key);
  }
  return Array.from(names, ([key, name]) => ({ key, name })).toSorted(
    (one, other) => guestGroupRank(one.key) - guestGroupRank(other.key) || one.name.localeCompare(other.name, locale),
  );
}

/** A sheet may name a group by its key, or by its name in either language. */
export function groupKeyOf(settings: EventSettings | undefined, typed: string): string | undefined {
  const groups = [...guestGroups(settings, 'en'), ...guestGroups(settings, 'sw')];
  // Keys must match exactly, but names ignore case and punctuation: "FAMILY" finds `familia`
  // through its English name. Without a match the result is undefined.
  return groups.find(({ key, name }) => key === typed || slugOf(name) === slugOf(typed))?.key;
}

export function byRankAndName(locale: Locale): (one: Guest, other: Guest) => number {
  // Built once for the whole sort, not for each comparison.
  const collator = new Intl.Collator(locale);
  return (one, other) =>
    guestGroupRank(groupOf(one)) - guestGroupRank(groupOf(other)) || collator.compare(one.fullName, other.fullName);
}

/** "Marafiki wa Kazini" gives `marafiki_wa_kazini`. */
export function slugOf(name: string, separator = '_'): string {
  // Anything but a to z and digits splits a word, accented letters included: "Café 2" gives
  // `caf_2`. The cut to 40 comes after joining, so it can fall inside a word.
  return (name.toLowerCase().match(/[a-z0-9]+/g) ?? []).join(separator).slice(0, 40);
}

/** By the guest's own pledge and payments, whatever the family pot says. A gift without a pledge finishes nothing. */
export function ownStatus(guest: Guest): PaymentStatus {
  const [pledge, paid] = [pledgeOf(guest), paidOf(guest)];
  // The mark wins over the sums. Without `pledge > 0`, a guest with neither pledge nor payment
  // would pass as paid, since 0 >= 0.
  if (guest.markedPaidFull || (pledge > 0 && paid >= pledge)) return 'paid';
  if (paid <= 0) return 'unpaid';
  // 20,000 on a pledge of 50,000 is `partPaid`; the same gift without a pledge is `partial`.
  return pledge > 0 ? 'partPaid' : 'partial';
}

type GuestTest = (guest: Guest) => boolean;

const isFinished: GuestTest = (guest) => guest.paymentStatus === 'paid';

const AUDIENCES: Partial<Record<string, GuestTest>> = {
  paid: isFinished,
  // Not the status of the same name: this audience needs a pledge, while `ownStatus` gives
  // `partial` only without one.
  partial: (guest) => !isFinished(guest) && pledgeOf(guest) > 0 && paidOf(guest) > 0,
  pledged_unpaid: (guest) => !isFinished(guest) && pledgeOf(guest) > 0 && paidOf(guest) <= 0,
  outstanding: (guest) => !isFinished(guest) && balanceOf(guest) > 0,
  no_pledge: (guest) => pledgeOf(guest) <= 0 && paidOf(guest) <= 0,
  gave_no_pledge: (guest) => pledgeOf(guest) <= 0 && paidOf(guest) > 0,
  // Goes by the member's own sums, so a stored status of `paid` does not by itself take them out.
  familia: (guest) => isFamily(guest) && ownStatus(guest) !== 'paid',
  has_phone: hasPhone,
  no_phone: (guest) => !hasPhone(guest),
  has_email: (guest) => Boolean(guest.email?.trim()),
};

/**
 * `Object.hasOwn` keeps inherited names such as `toString` from passing as audiences.
 */
export const isAudience = (key: string) => key === 'all' || Object.hasOwn(AUDIENCES, key);

export function guestAudienceTest(key: string): GuestTest {
  // `all` has no test of its own and falls through to the one that accepts everyone. So does an
  // unknown key, which `isAudience` can tell apart beforehand.
  return (isAudience(key) && AUDIENCES[key]) || (() => true);
}
