/*
 * Holds the rules of a reservation from booking to check-in, and the ways back from a mistaken
 * step. Most changes pass through `changeBooking`, which demands the status 'booked', writes the
 * audit entry and stores what its callback returns. Moving a checked-in guest, restoring and
 * refunding work on other statuses, so they read the stay themselves. Prices are fixed on the stay
 * as `rates` when it is booked, and replaced ones are kept in `formerRates`. Money lies in
 * `deposits` until check-in opens a folio, and a restored check-in brings the folio's payments
 * back.
 */
import { addDays, daysBetween, formatDayFirst, today } from '#contract/calendar-day.ts';
import { surplusOf } from '#contract/hotel/refund-sides.ts';
import type {
  PaymentInput,
  Reservation,
  ReservationInput,
  StoredFolio,
  StoredReservation,
} from '#contract/hotel/stays.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { statusInEnglish, statusInSwahili } from '#server/platform/status-words.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { requireFreeRoom, requireVacancy } from './availability.ts';
import { openFolio, paymentsIn, sumsOf, upToDate } from './folios.ts';
import { correctPayer, countedAmount, type Received, receiveMoney, refundPayments } from './guest-money.ts';
import { guestPhones } from './hotel-rights.ts';
import { currentRates, roomTotal } from './prices.ts';
import {
  audit,
  folios,
  guestNames,
  guests,
  ratePlans,
  remembered,
  reservations,
  rooms,
  roomTypeNames,
  roomTypes,
} from './records.ts';

/**
 * Counted in nights and inclusive: 366 nights pass and 367 are refused.
 */
const LONGEST_STAY = 366;

/**
 * Make one presenter per request and use it for all its rows, since the lookups prepared here
 * remember names for as long as it lives.
 */
export function reservationPresenter(context: Caller): (stay: Stored<StoredReservation>) => Reservation {
  const [guestName, guestPhone, roomTypeName] = [guestNames(context), guestPhones(context), roomTypeNames(context)];
  const roomNumber = remembered((id) => rooms.find(context, id)?.roomNumber);
  return (stored) => {
    // The underscored names take internal fields out of the rest object. A new stored field
    // reaches the client unless it is taken out here too.
    const { deposits, rates: _rates, formerRates: _former, nights: _nights, arrivedOn: _arrivedOn, ...stay } = stored;
    const { tenantId: _tenantId, createdByUserId: _creator, updatedAt: _updatedAt, ...shown } = stay;
    // Sums what each deposit counts for by `countedAmount`, not the amounts as entered, so the
    // status is 'paid' only if something above 0 still counts.
    const depositAmount = roundMoney(sumBy(deposits, (deposit) => countedAmount(context, deposit)));
    return {
      ...shown,
      guestName: guestName(stay.guestId),
      guestPhone: guestPhone(stay.guestId),
      roomTypeName: roomTypeName(stay.roomTypeId),
      roomNumber: roomNumber(stay.roomId),
      depositStatus: depositAmount > 0 ? 'paid' : 'none',
      depositAmount,
      roomTotal: roomTotal(context, stored),
    };
  };
}

/**
 * Runs before anything is stored. `previous` is the stay as it was before a change and is left out
 * for a new or restored booking.
 */
function checkBooking(
  context: TenantContext,
  stay: ReservationInput & Partial<StoredReservation>,
  previous?: StoredReservation,
): void {
  // The check-out day is not a night: from the 6th to the 9th is 3 nights, and the same day twice
  // is 0, which is refused.
  const nights = daysBetween(stay.checkIn, stay.checkOut);
  if (nights < 1)
    refuse(400, 'invalid_dates', ['Check-out must be after check-in', 'Tarehe ya kuondoka iwe baada ya kuingia']);
  if (nights > LONGEST_STAY)
    refuse(400, 'stay_too_long', [
      `A stay can have at most ${LONGEST_STAY} nights.`,
      `Mgeni anaweza kukaa usiku ${LONGEST_STAY} au chini.`,
    ]);
  // The results of these two lookups are dropped. They are made so that an unknown guest or room
  // type stops the booking, since `get`, unlike `find`, does not return undefined.
  guests.get(context, stay.guestId);
  roomTypes.get(context, stay.roomTypeId);
  // A rate plan belongs to one room type, so its rates must not price a stay of another. A stay
  // without a plan skips this.
  if (stay.ratePlanId && ratePlans.get(context, stay.ratePlanId).roomTypeId !== stay.roomTypeId) {
    refuse(400, 'wrong_rate_plan', [
      'This rate plan is for another room type.',
      'Mpango huu wa bei ni wa aina nyingine ya chumba.',
    ]);
  }
  // Vacancy of the type is needed even without a chosen room. The room itself is checked only once
  // there is one.
  requireVacancy(context, stay, stay.roomTypeId, previous);
  if (stay.roomId) requireFreeRoom(context, stay, stay.roomId);
}

export function book(context: TenantContext, input: ReservationInput): StoredReservation {
  // Checked first, so that a refused booking does not draw a reservation number.
  checkBooking(context, input);
  const stay = reservations.insert(context, {
    ...input,
    rates: currentRates(context, input),
    code: nextNumber(context, 'RSV-'),
    status: 'booked',
    deposits: [],
  });
  audit(context, reservations, stay.reservationId, 'created', stay.code);
  return stay;
}

/** Only a booking that has not begun can be changed. `change` may refuse. */
export function changeBooking(
  context: TenantContext,
  reservationId: string,
  action: string,
  change: (stay: StoredReservation) => Partial<StoredReservation>,
): StoredReservation {
  const stay = reservations.get(context, reservationId);
  if (stay.status !== 'booked')
    refuse(409, 'invalid_status', [
      `This reservation is ${statusInEnglish(stay.status)}, not booked.`,
      `Hali ya nafasi hii ni "${statusInSwahili(stay.status)}", si "imewekwa".`,
    ]);
  audit(context, reservations, reservationId, action, stay.code);
  return reservations.update(context, reservationId, change(stay));
}

/**
 * A key for the things on which the price depends. `join` writes null and undefined alike as
 * nothing, so a plan that is null and one that is missing give the same key.
 */
const termsOf = ({ checkIn, checkOut, roomTypeId, ratePlanId }: ReservationInput) =>
  [checkIn, checkOut, roomTypeId, ratePlanId].join(' ');

/** Whoever has the dates and plan of before again has their prices as well. */
function repriced(
  context: TenantContext,
  stay: StoredReservation,
  next: StoredReservation,
): Partial<StoredReservation> {
  // From terms A to B and back to A: the first change stores A's rates as former, the second finds
  // them under A and uses them again, and stores B's. If the same terms occur twice, `findLast`
  // takes the latest.
  const { rates, formerRates = [] } = stay;
  const agreed = formerRates.findLast(({ terms }) => terms === termsOf(next))?.rates;
  return {
    rates: agreed ?? currentRates(context, next),
    formerRates: rates ? [...formerRates, { terms: termsOf(stay), rates }] : formerRates,
    nights: undefined,
  };
}

/** The guest keeps the agreed prices, also when the form repeats the same dates and plan. */
export function modifyBooking(context: TenantContext, reservationId: string, changes: Partial<ReservationInput>) {
  // Read before the change, because the stay that comes back already has the new guest.
  const { guestId } = reservations.get(context, reservationId);
  const modified = changeBooking(context, reservationId, 'updated', (stay) => {
    const next = { ...stay, ...changes };
    checkBooking(context, next, stay);
    // With the same terms only the form's fields are written, so `rates` stays untouched.
    // Otherwise the new rates, the former ones and the cleared `nights` are written with them.
    return termsOf(next) === termsOf(stay) ? changes : { ...changes, ...repriced(context, stay, next) };
  });
  // Payments made so far were taken under the former guest. The new guest must exist, while the
  // former may be gone by now, hence `get` for one and `find` for the other.
  if (modified.guestId !== guestId)
    correctPayer(context, guests.get(context, modified.guestId), guests.find(context, guestId), [modified]);
  return modified;
}

/** What was paid on the folio of a mistaken check-in is the booking's deposit again. */
function takeBackFolio(context: TenantContext, reservationId: string): Pick<StoredReservation, 'deposits' | 'nights'> {
  const folio = folios.findBy(context, { reservationId });
  // Night lines do not count here, nor do other lines at 0, which is why the message asks to set
  // the charges to 0.
  if (folio?.lines.some(({ night, amount }) => !night && amount > 0))
    refuse(409, 'folio_charged', [
      'This folio has charges beside the nights. Set them to 0 first.',
      'Bili hii ina gharama nyingine mbali na usiku wa kulala. Ziweke kuwa 0 kwanza.',
    ]);
  if (folio) folios.remove(context, folio.folioId);
  // The night lines outlive the removed folio as `nights` on the booking. `repriced` clears them
  // when the dates, type or plan change.
  return { deposits: folio?.payments ?? [], nights: folio?.lines.filter(({ night }) => night) };
}

/** For a check-in, a cancellation or a no-show by mistake. The latter two have freed the room, so it is chosen again. */
export function restoreBooking(context: TenantContext, reservationId: string): StoredReservation {
  // `roomId` is taken out of `stay`, so the check below tests vacancy of the type but not the old
  // room.
  const { roomId, ...stay } = reservations.get(context, reservationId);
  if (stay.status === 'booked' || stay.status === 'checked-out')
    refuse(409, 'invalid_status', ['This booking needs no restoring.', 'Nafasi hii haihitaji kurejeshwa.']);
  // A checked-in stay still holds its room, so it keeps it and is not checked again. A cancelled
  // or no-show stay must pass the booking checks as if it were new.
  const isIn = stay.status === 'checked-in';
  if (!isIn) checkBooking(context, stay);
  audit(context, reservations, reservationId, 'restored', stay.code);
  return reservations.update(context, reservationId, {
    status: 'booked',
    arrivedOn: undefined,
    roomId: isIn ? roomId : undefined,
    ...(isIn && takeBackFolio(context, reservationId)),
  });
}

export function takeDeposit(context: TenantContext, reservationId: string, payment: Received, paidOn?: string) {
  // Built from the stay that `changeBooking` has read, so the money is received only after the
  // status was found to be 'booked'. The list is extended, never replaced.
  return changeBooking(context, reservationId, 'deposit taken', (stay) => ({
    deposits: [...stay.deposits, receiveMoney(context, stay, payment, paidOn)],
  }));
}

/** A guest's money lies on the folio as soon as there is one. */
export function refundGuest(context: TenantContext, reservationId: string, input: PaymentInput): void {
  // Takes no account of the stay's status, so a cancelled booking or a checked-out guest can be
  // refunded as well.
  const stay = reservations.get(context, reservationId);
  const folio = folios.findBy(context, { reservationId });
  // Only a folio has charges to set against the payments. Without one the surplus is undefined and
  // the deposits are refunded as they are.
  const surplus = folio && surplusOf(sumsOf(context, upToDate(context, folio)));
  refundPayments(context, folio ? paymentsIn(folio) : stay.deposits, input, surplus);
  const refunded = `${stay.code}: ${input.amount.toLocaleString('en-US')}`;
  if (folio) audit(context, folios, folio.folioId, 'refunded', refunded);
  else audit(context, reservations, reservationId, 'refunded', refunded);
}

/**
 * Only 'ooo' stops a room from being used; a dirty one passes.
 */
function usableRoom(context: TenantContext, roomId: string) {
  const room = rooms.get(context, roomId);
  return room.status === 'ooo'
    ? refuse(409, 'room_out_of_order', [
        `Room ${room.roomNumber} is out of order.`,
        `Chumba ${room.roomNumber} hakitumiki kwa sasa.`,
      ])
    : room;
}

/**
 * Goes by status and not by dates, so a guest who has stayed past the check-out day still blocks
 * the room.
 */
function refuseOccupied(context: TenantContext, roomId: string): void {
  const occupant = reservations.findBy(context, { roomId, status: 'checked-in' });
  if (occupant)
    refuse(409, 'room_occupied', [
      `The guest of ${occupant.code} is still in this room.`,
      `Mgeni wa ${occupant.code} bado yuko kwenye chumba hiki.`,
    ]);
}

/** A guest who is in the house moves with the bill, whose nights keep their prices. The room that is left is dirty. */
function moveGuest(context: TenantContext, stay: StoredReservation, roomId: string): StoredReservation {
  const { reservationId, checkOut } = stay;
  const { roomTypeId, roomNumber } = usableRoom(context, roomId);
  // Also refuses the room the guest is already in, since their own stay is found as its occupant.
  refuseOccupied(context, roomId);
  const tomorrow = addDays(today(), 1);
  // The rest of the stay needs at least one night. If check-out was due yesterday or is due today,
  // tomorrow is used for the checks; the stored date does not change.
  const left = { reservationId, checkIn: today(), checkOut: checkOut > tomorrow ? checkOut : tomorrow };
  requireFreeRoom(context, left, roomId);
  const isSameType = roomTypeId === stay.roomTypeId;
  if (!isSameType) requireVacancy(context, left, roomTypeId);

  const previous = rooms.find(context, stay.roomId);
  // The first write of the move: all refusals stand above it. A room that is out of order keeps
  // that status instead of becoming dirty.
  if (previous && previous.status !== 'ooo') rooms.update(context, previous.roomId, { status: 'dirty' });
  const folio = folios.findBy(context, { reservationId });
  // The nights that the guest has stayed on so far were in the room that is left.
  if (folio) folios.update(context, folio.folioId, { roomNumber, lines: upToDate(context, folio).lines });
  const summary = `${stay.code}: ${previous?.roomNumber ?? ''} → ${roomNumber}`;
  audit(context, reservations, reservationId, 'room assigned', summary);
  // A plan fits one room type only, so it is dropped with the type. The agreed rates stay; if none
  // are stored, they are worked out from `stay`, which still has the old type and plan.
  return reservations.update(context, reservationId, {
    roomId,
    ...(!isSameType && { roomTypeId, ratePlanId: null, rates: stay.rates ?? currentRates(context, stay) }),
  });
}

export function assignRoom(context: TenantContext, reservationId: string, roomId: string) {
  const present = reservations.get(context, reservationId);
  // A guest in the house may move to a room of another type. A booking that has not begun may only
  // get a room of the type that was booked.
  if (present.status === 'checked-in') return moveGuest(context, present, roomId);
  return changeBooking(context, reservationId, 'room assigned', (stay) => {
    if (usableRoom(context, roomId).roomTypeId !== stay.roomTypeId) {
      refuse(400, 'wrong_room_type', ['This room is of another type.', 'Chumba hiki ni cha aina nyingine.']);
    }
    requireFreeRoom(context, stay, roomId);
    return { roomId };
  });
}

export function checkIn(context: TenantContext, reservationId: string): StoredFolio {
  // The callback only refuses or returns the new status. The updated stay comes back from
  // `changeBooking`, and the folio is opened from it. A check-in after the first day is allowed,
  // and `arrivedOn` records the actual day.
  const stay = changeBooking(context, reservationId, 'checked in', ({ roomId, checkIn: firstDay }) => {
    // Otherwise the nights until then would neither be charged nor kept from others.
    if (firstDay > today())
      refuse(409, 'too_early', [
        `This booking begins on ${formatDayFirst(firstDay)}. Change its dates first if the guest is already here.`,
        `Nafasi hii inaanza ${formatDayFirst(firstDay)}. Badilisha tarehe zake kwanza kama mgeni ameshafika.`,
      ]);
    if (!roomId) refuse(409, 'room_required', ['Assign a room first.', 'Panga chumba kwanza.']);
    refuseOccupied(context, roomId);
    return { status: 'checked-in', arrivedOn: today() };
  });
  // The callback has refused a stay without a room, so the '' only satisfies the type. An
  // out-of-order room is refused here.
  return openFolio(context, stay, usableRoom(context, stay.roomId ?? '').roomNumber);
}
