import { weekday } from '#contract/calendar-day.ts';
import type { AgreedRates, ReservationInput, StoredReservation } from '#contract/hotel/stays.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { LIVE, nightsOf } from './availability.ts';
import { ratePlans, reservations, roomTypes } from './records.ts';

const FRIDAY = 5;
const SATURDAY = 6;

type Terms = Pick<ReservationInput, 'roomTypeId' | 'ratePlanId'>;

/** What a booking would cost that is made now. */
export function currentRates(context: TenantContext, { roomTypeId, ratePlanId }: Terms): AgreedRates {
  const { baseRate } = roomTypes.get(context, roomTypeId);
  const plan = ratePlans.find(context, ratePlanId ?? undefined);
  return { weekday: plan?.weekdayRate ?? baseRate, weekend: plan?.weekendRate ?? baseRate };
}

export function priceOfNight(context: TenantContext, stay: StoredReservation, night: string): number {
  const { weekday: usual, weekend } = stay.rates ?? currentRates(context, stay);
  return [FRIDAY, SATURDAY].includes(weekday(night)) ? weekend : usual;
}

/** Of the booked nights. Unknown for a past stay that was booked before prices were kept. */
export function roomTotal(context: TenantContext, stay: StoredReservation): number | undefined {
  const { rates = LIVE.includes(stay.status) ? currentRates(context, stay) : undefined } = stay;
  return rates && roundMoney(sumBy(nightsOf(stay), (night) => priceOfNight(context, { ...stay, rates }, night)));
}

/** Before a price changes: whoever booked before prices were kept with the booking keeps theirs as well. */
export function keepAgreedRates(context: TenantContext, of: { roomTypeId: string } | { ratePlanId: string }): void {
  for (const stay of reservations.list(context, { ...of, status: { in: LIVE } })) {
    if (!stay.rates) reservations.update(context, stay.reservationId, { rates: currentRates(context, stay) });
  }
}
