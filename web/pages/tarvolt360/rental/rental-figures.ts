/*
 * Works out rental figures and yes-or-no answers from the records passed in, without loading or
 * storing anything; only the check for lateness also reads the clock. Income, extras and the
 * customer list share one rule, earns, which leaves out cancelled bookings, so a change to it
 * moves all three.
 */
import { momentOf } from '#contract/fleet/rental/rental-pricing.ts';
import type {
  DamageZone,
  RentalBooking,
  RentalDamageMap,
  RentalDeposit,
  RentalExtra,
} from '#contract/fleet/rental/rental-records.ts';
import { sumBy } from '#contract/money.ts';
import { groupByName } from '#contract/name-key.ts';
import { normalizePhone, typedPhone } from '#contract/phone-number.ts';

/**
 * An active hire is in this set and also counts as on hire, but return_due is left out, so cover
 * is no longer asked for at that stage.
 */
const BEFORE_RETURN = new Set(['draft', 'confirmed', 'handover_due', 'active']);

export const isOnHire = ({ status }: RentalBooking) => status === 'active' || status === 'return_due';

/** A return day without a time lasts until its end. */
export function isLateRental(booking: RentalBooking): boolean {
  const { returnAt = '' } = booking;
  // A return day of 2030-05-03 is compared as 2030-05-03T23:59, so the vehicle isn't late during
  // that day. A value with a time is compared as it stands.
  return isOnHire(booking) && momentOf(returnAt.includes('T') ? returnAt : `${returnAt}T23:59`) < Date.now();
}

export const earns = ({ status }: RentalBooking) => status !== 'cancelled';

export const rentalIncome = (bookings: readonly RentalBooking[]) =>
  sumBy(bookings.filter(earns), (booking) => booking.totalAmount);

export function rentalExtrasAmount(extras: readonly RentalExtra[], bookings: readonly RentalBooking[]): number {
  // An extra knows only the id of its booking, so the cancelled ids are collected first. An extra
  // whose booking isn't in the list still counts.
  const cancelled = new Set(bookings.filter((booking) => !earns(booking)).map(({ bookingId }) => bookingId));
  return sumBy(extras, (extra) =>
    extra.status === 'waived' || cancelled.has(extra.bookingId ?? '') ? 0 : extra.totalAmount,
  );
}

export function heldDepositsAmount(deposits: readonly RentalDeposit[]): number {
  // The default applies only where heldAmount is missing: a held deposit of 500 then counts 500,
  // and one with another status 0. A stored heldAmount of 0 stays 0, even while the status is
  // held.
  return sumBy(deposits, ({ status, amount, heldAmount = status === 'held' ? amount : 0 }) => heldAmount);
}

export function lacksCover({ status = '', coverageVerified, insuranceCoverage }: RentalBooking): boolean {
  return BEFORE_RETURN.has(status) && (!coverageVerified || !insuranceCoverage || insuranceCoverage === 'none');
}

const isDamaged = ({ severity }: DamageZone) => Boolean(severity) && severity !== 'none';

export const damagedZones = ({ zones = [] }: RentalDamageMap) => zones.filter(isDamaged).length;

export function photoCheck(map: RentalDamageMap, minimum: number) {
  const photos = (map.zones ?? []).filter((zone) => zone.photoRef).length;
  // A minimum of 0 is raised to 1. With a minimum of 2 and three damaged zones, three photos are
  // needed.
  return { photos, needed: Math.max(minimum || 1, damagedZones(map)) };
}

/** As the books have them: one name with two phones is two people, unless staff have said that they are one. */
function people(bookings: readonly RentalBooking[]): [name: string, own: RentalBooking[]][] {
  // Bookings with a customerId leave their phone out of the comparison. If two or more phones
  // remain, each gets its own entry, and bookings without one join the first phone, so none is
  // lost or counted twice.
  return groupByName(bookings, (booking) => booking.customerName).flatMap(([name, own]) => {
    const phoneOf = ({ customerId, phone }: RentalBooking) => (customerId ? '' : normalizePhone(phone));
    const phones = [...new Set(own.map(phoneOf).filter(Boolean))];
    if (phones.length < 2) return [[name, own]];
    return phones.map((phone): [string, RentalBooking[]] => [
      `${name} (${typedPhone(phone)})`,
      own.filter((booking) => (phoneOf(booking) || phones[0]) === phone),
    ]);
  });
}

/** The biggest spenders first. The name is empty for those who walked in. */
export function rentalCustomers(bookings: readonly RentalBooking[]) {
  // Somebody with nothing but cancelled bookings stays in the list, with 0 bookings, no spend and
  // no last pickup. The last pickup is found by sorting the values as text.
  return people(bookings)
    .map(([name, own]) => ({
      name,
      bookings: own.filter(earns).length,
      spend: rentalIncome(own),
      last: own
        .filter(earns)
        .map(({ pickupAt = '' }) => pickupAt)
        .toSorted()
        .at(-1),
    }))
    .toSorted((one, other) => other.spend - one.spend);
}
