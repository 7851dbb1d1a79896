import { addDays, daysBetween } from '#contract/calendar-day.ts';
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

export function holdsNight({ checkIn, checkOut, leftOn = checkOut }: StoredReservation, night: string): boolean {
  return checkIn <= night && night < checkOut && night < leftOn;
}

export function roomsInService(context: TenantContext, roomTypeId?: string): number {
  return rooms.count(context, { roomTypeId, status: { not: 'ooo' } });
}

function otherStays(context: TenantContext, stay: Stay, of: { roomTypeId: string } | { roomId: string }) {
  return reservations
    .list(context, {
      ...of,
      status: { in: [...LIVE, 'checked-out'] },
      checkIn: { below: stay.checkOut },
      checkOut: { above: stay.checkIn },
    })
    .filter(({ reservationId }) => reservationId !== stay.reservationId);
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
