/*
 * Keeps a vehicle from being promised to two hires at once, prices bookings, and moves them
 * through handover and return. checkBooking has the shape of the register's prepare rule and
 * followHire that of its saved rule, while handOver and takeBack start from a vehicle check and
 * change the booking's status through changeRecord, so the rules registered for bookings run. The
 * status groups AWAITED, ON_HIRE and HOLDING decide nearly every case, so a new status has to be
 * placed in them with care. remindOfBookings is a separate pass over the holding bookings.
 */
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { type Hire, hireDays, momentOf, overlaps, rateOf } from '#contract/fleet/rental/rental-pricing.ts';
import type { RentalBooking, VehicleCheck } from '#contract/fleet/rental/rental-records.ts';
import { roundMoney } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { onceFor } from '#server/platform/scheduler.ts';
import { recordsOf, reminders } from '../fleet-store.ts';
import { changeRecord } from '../register.ts';
import { refreshVehicleStatus } from '../vehicle-status.ts';

export const bookings = recordsOf('rental_booking');

const AWAITED = ['confirmed', 'handover_due'];
const ON_HIRE = ['active', 'return_due'];

/** A draft is only a wish, and keeps nobody else from the vehicle. */
const HOLDING = [...AWAITED, ...ON_HIRE];

/**
 * A return at the very moment of the pickup is refused too.
 */
export function requirePeriod({ pickupAt, returnAt }: Hire): void {
  if (momentOf(returnAt) <= momentOf(pickupAt))
    refuse(400, 'invalid_period', [
      'The return must come after the pickup.',
      'Muda wa kurudisha uwe baada ya muda wa kuchukua.',
    ]);
}

/**
 * Only bookings in a HOLDING status count, so drafts and returned hires never clash. The booking
 * being checked can be in the result itself, and checkBooking leaves it out by its id.
 */
export function clashingBookings(context: TenantContext, hire: Hire, vehicleId?: string): RentalBooking[] {
  return bookings.list(context, { vehicleId, status: { in: HOLDING } }).filter((booking) => overlaps(booking, hire));
}

export function checkBooking(
  context: TenantContext,
  booking: RentalBooking,
  before: RentalBooking | undefined,
): Partial<RentalBooking> {
  const { vehicleId = '', status = '' } = booking;
  requirePeriod(booking);
  const clash = clashingBookings(context, booking, vehicleId).find((other) => other.bookingId !== booking.bookingId);
  // A new booking is refused on a clash even as a draft. A stored one is refused only if its next
  // status holds the vehicle: an overlapping draft can still be edited or cancelled, but not
  // confirmed.
  if (clash && (!before || HOLDING.includes(status)))
    refuse(409, 'vehicle_not_available', [
      `The vehicle is already booked for those days, on ${clash.bookingNumber}.`,
      `Gari limeshakodishwa siku hizo, kwenye ${clash.bookingNumber}.`,
    ]);
  const rate = rateOf(
    recordsOf('vehicle').get(context, vehicleId),
    recordsOf('rental_rate_plan').list(context),
    booking.rentalType,
  );
  // The rate plan only fills what is undefined, so an agreed rate of 0 stays 0. Without a matching
  // rate the daily rate becomes 0 and the deposit stays empty.
  const { rateAmount = rate?.dailyRate ?? 0, depositAmount = rate?.depositAmount } = booking;
  // A total already on the booking stands, even if the dates change. Otherwise a rate of 50,000
  // over 3 hire days gives 150,000.
  return { rateAmount, depositAmount, totalAmount: booking.totalAmount ?? roundMoney(rateAmount * hireDays(booking)) };
}

/** A vehicle in the workshop stays there. */
export function followHire(context: TenantContext, booking: RentalBooking, before: RentalBooking | undefined): void {
  // The state before counts as well, so a move from active to returned still refreshes the
  // vehicle, while one from confirmed to cancelled does nothing.
  if (![booking, before].some((state) => ON_HIRE.includes(state?.status ?? ''))) return;
  // If the booking changed vehicles, both the old and the new one need refreshing; the set keeps
  // an unchanged vehicle from being done twice.
  for (const vehicleId of new Set([booking.vehicleId, before?.vehicleId])) {
    if (recordsOf('vehicle').find(context, vehicleId)?.status !== 'maintenance')
      refreshVehicleStatus(context, { vehicleId });
  }
}

/** A check, a map or a damage is of its booking's vehicle. */
export function vehicleOfBooking(context: TenantContext, record: Pick<VehicleCheck, 'bookingId' | 'vehicleId'>) {
  return { vehicleId: bookings.find(context, record.bookingId)?.vehicleId ?? record.vehicleId };
}

/**
 * A draft can be handed over directly. An active booking is accepted again, for instance for a
 * further check, and its status is then left alone; return_due and later statuses are refused.
 */
export function handOver(context: TenantContext, { bookingId = '', vehicleId = '' }: VehicleCheck): void {
  const { status = '' } = bookings.get(context, bookingId);
  if (!['draft', ...AWAITED, 'active'].includes(status))
    refuse(409, 'invalid_status', ['This booking is past its handover.', 'Gari la ukodishaji huu limeshakabidhiwa.']);
  if (recordsOf('vehicle').get(context, vehicleId).status === 'maintenance')
    refuse(409, 'vehicle_in_workshop', ['The vehicle is in the workshop.', 'Gari liko karakana.']);
  // Dates are not compared here, unlike in clashingBookings: a vehicle that is overdue from
  // another hire is still out, even though its booked days have passed.
  const out = bookings
    .list(context, { vehicleId, status: { in: ON_HIRE } })
    .find((other) => other.bookingId !== bookingId);
  if (out)
    refuse(409, 'vehicle_not_available', [
      `The vehicle is still out on ${out.bookingNumber}.`,
      `Gari bado halijarudishwa kutoka ukodishaji ${out.bookingNumber}.`,
    ]);
  if (status !== 'active') changeRecord(context, 'rental_booking', bookingId, { status: 'active' });
}

export function takeBack(context: TenantContext, { bookingId = '', vehicleId, mileage }: VehicleCheck): void {
  const { status = '' } = bookings.get(context, bookingId);
  if (![...ON_HIRE, 'returned'].includes(status))
    refuse(409, 'invalid_status', [
      'Only a vehicle that was handed over can be returned.',
      'Ni gari lililokabidhiwa pekee linaloweza kurudishwa.',
    ]);
  // Of a hire that was given another vehicle half way, the first one's mileage tells nothing.
  const atPickup = recordsOf('handover_check').list(context, { bookingId, vehicleId }).at(-1)?.mileage ?? 0;
  // With 45,000 at the handover, 44,900 is refused and 45,000 passes. A check without a mileage is
  // not compared, and without a handover check for this vehicle the floor is 0.
  if (mileage !== undefined && mileage < atPickup) {
    const known = atPickup.toLocaleString('en-US');
    refuse(400, 'invalid_mileage', [
      `The mileage was already ${known} at the handover.`,
      `Kilomita zilikuwa tayari ${known} wakati wa makabidhiano.`,
    ]);
  }
  // A second return check on a returned booking passes the checks above without writing the status
  // again.
  if (status !== 'returned') changeRecord(context, 'rental_booking', bookingId, { status: 'returned' });
}

export function remindOfBookings(context: TenantContext): void {
  for (const booking of bookings.list(context, { status: { in: HOLDING } })) {
    const isOut = ON_HIRE.includes(booking.status ?? '');
    const due = isOut ? booking.returnAt : booking.pickupAt;
    // A return is due from its own moment, a pickup from one day ahead: for a pickup on Tuesday at
    // 10:00 the reminder can come from Monday at 10:00.
    if (momentOf(due) > now().getTime() + (isOut ? 0 : DAY_MS)) continue;
    const [eventName, words] = isOut
      ? ['rental.return_overdue', 'Return overdue']
      : ['rental.pickup_due', 'Pickup due'];
    // The due moment is part of the key, so repeated passes remind once, and a booking whose
    // pickup or return is moved can be reminded of again.
    onceFor(context, `${eventName}:${booking.bookingId}:${due}`, () => {
      reminders.insert(context, {
        eventName,
        title: words,
        body: `${booking.bookingNumber} · ${booking.customerName}`,
        branchId: booking.branchId,
      });
    });
  }
}
