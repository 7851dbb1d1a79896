import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import type { StoredReservation } from '#contract/hotel/stays.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reservations, rooms } from './records.ts';

export const LIVE: StoredReservation['status'][] = ['booked', 'checked-in'];

type Dates = Pick<StoredReservation, 'checkIn' | 'checkOut'>;
type Stay = Dates & { reservationId?: string | undefined };

/** The departure day is no night of the stay. */
export function nightsOf({ checkIn, checkOut }: Dates): string[] {
  return Array.from({ length: daysBetween(checkIn, checkOut) }, (_, index) => addDays(checkIn, index));
}

/**
 * The nights after the booked ones of a guest who has not left. One who was checked in late, to record a past stay,
 * has stayed on since that day.
 */
export function nightsStayedOn({ status, checkOut, arrivedOn = checkOut }: StoredReservation, until: string): string[] {
  const from = arrivedOn > checkOut ? arrivedOn : checkOut;
  return status === 'checked-in' && from < until ? nightsOf({ checkIn: from, checkOut: until }) : [];
}

/** The room of a guest who is due out today is free tonight; that of one who should have left before is not. */
export function holdsNight(stay: StoredReservation, night: string): boolean {
  const { checkIn, checkOut, leftOn = checkOut } = stay;
  if (checkIn <= night && night < checkOut && night < leftOn) return true;
  return checkOut < today() && nightsStayedOn(stay, addDays(today(), 1)).includes(night);
}

/** Also the guests who should have left before, and are still here. */
export function staysWithin(
  context: TenantContext,
  { checkIn, checkOut }: Dates,
  of: { roomTypeId?: string; roomId?: string } = {},
) {
  return [
    ...reservations.list(context, { ...of, checkIn: { below: checkOut }, checkOut: { above: checkIn } }),
    ...reservations.list(context, { ...of, status: 'checked-in', checkOut: { to: checkIn } }),
  ];
}

export function roomsInService(context: TenantContext, roomTypeId?: string): number {
  return rooms.count(context, { roomTypeId, status: { not: 'ooo' } });
}

function otherStays(context: TenantContext, stay: Stay, of: { roomTypeId: string } | { roomId: string }) {
  return staysWithin(context, stay, of).filter(
    ({ reservationId, status }) =>
      reservationId !== stay.reservationId && status !== 'cancelled' && status !== 'no-show',
  );
}

/** A booking that is changed keeps the nights that it has, even when a room has gone out of service since. */
export function requireVacancy(
  context: TenantContext,
  stay: Stay,
  roomTypeId: string,
  previous?: StoredReservation,
): void {
  const others = otherStays(context, stay, { roomTypeId });
  const roomCount = roomsInService(context, roomTypeId);
  const isFull = (night: string) => others.filter((other) => holdsNight(other, night)).length >= roomCount;
  const added = nightsOf(stay).filter((night) => !previous || !holdsNight(previous, night));
  if (added.some(isFull))
    refuse(409, 'fully_booked', [
      'Room type fully booked for these dates',
      'Vyumba vya aina hii vimejaa kwa tarehe hizi',
    ]);
}

export function requireFreeRoom(context: TenantContext, stay: Stay, roomId: string): void {
  const nights = nightsOf(stay);
  const holder = otherStays(context, stay, { roomId }).find((other) =>
    nights.some((night) => holdsNight(other, night)),
  );
  if (holder)
    refuse(409, 'room_taken', [
      `The room is held by ${holder.code} on these dates.`,
      `Chumba kimeshikiliwa na ${holder.code} tarehe hizi.`,
    ]);
}
