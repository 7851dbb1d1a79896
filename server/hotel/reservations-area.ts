/*
 * Serves the HTTP routes of hotel reservations: listing, booking, changing, deposits, refunds,
 * room choice, check-in, ending, restoring and confirming. Each route names the right it needs
 * and, where it takes input, the shape of its body, then hands over to the booking functions,
 * which hold the status rules. Booking, modifying, checking in and restoring are followed by
 * `takeUpPaidLinks`, which works on the stay as it was just stored. Reads go through the
 * presenter, while most writes answer with what the booking function returns.
 */
import * as v from 'valibot';
import { paymentInput, receiptInput, reservationInput } from '#contract/hotel/stays.ts';
import { defineArea } from '#server/platform/area.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { sendConfirmation } from './guest-messages.ts';
import { needs } from './hotel-rights.ts';
import { takeUpPaidLinks } from './paid-links.ts';
import { audit, reservations } from './records.ts';
import {
  assignRoom,
  book,
  changeBooking,
  checkIn,
  modifyBooking,
  refundGuest,
  reservationPresenter,
  restoreBooking,
  takeDeposit,
} from './reservations.ts';

/**
 * Spread into the routes that also take a body, and passed as it is to those without one.
 */
const write = needs('stays.write');
/**
 * The room type and the source are left out of later changes. A stay gets another room type only
 * when a checked-in guest moves to a room of that type.
 */
const bookingChanges = v.omit(reservationInput, ['roomTypeId', 'source']);
const roomChoice = v.object({ roomId: v.string() });
const channelChoice = v.object({ channel: v.picklist(['sms', 'email']) });

export const reservationsArea = defineArea({
  modules: ['hotel'],
  routes: [
    serve('GET /hotel/reservations', needs('stays.read'), (context) => {
      const { status, guestId } = context.query;
      // The guest filter goes to the store, while the status is compared here and skipped when the
      // query has none.
      const found = reservations.list(context, { guestId }).filter((stay) => !status || stay.status === status);
      // One presenter serves the whole list, so a guest or room type that occurs on many stays is
      // looked up once.
      return { reservations: found.toReversed().map(reservationPresenter(context)) };
    }),

    serve('GET /hotel/reservations/:reservationId', needs('stays.read'), (context) =>
      reservationPresenter(context)(reservations.get(context, context.params.reservationId)),
    ),

    serve('POST /hotel/reservations', { ...write, body: reservationInput }, (context) =>
      reply(201, takeUpPaidLinks(context, book(context, context.body))),
    ),

    serve('PUT /hotel/reservations/:reservationId', { ...write, body: bookingChanges }, (context) =>
      takeUpPaidLinks(context, modifyBooking(context, context.params.reservationId, context.body)),
    ),

    serve('POST /hotel/reservations/:reservationId/deposits', { ...write, body: receiptInput }, (context) =>
      takeDeposit(context, context.params.reservationId, context.body),
    ),

    serve(
      'POST /hotel/reservations/:reservationId/refund',
      { ...needs('refunds.write'), body: paymentInput },
      (context) => {
        // Refunding returns nothing, so the route answers with a plain ok. It asks for the refund
        // right instead of the general write right.
        refundGuest(context, context.params.reservationId, context.body);
        return { ok: true };
      },
    ),

    serve('POST /hotel/reservations/:reservationId/room', { ...write, body: roomChoice }, (context) =>
      assignRoom(context, context.params.reservationId, context.body.roomId),
    ),

    // A stay that is entered late takes money only from here on.
    serve('POST /hotel/reservations/:reservationId/check-in', write, (context) => {
      const { folioId, reservationId } = checkIn(context, context.params.reservationId);
      // `checkIn` returns the folio, not the stay, so the stay is read again with its new status.
      // This has to follow the check-in, because the folio that it opens must exist before late
      // money is taken up.
      takeUpPaidLinks(context, reservations.get(context, reservationId));
      return { folioId };
    }),

    serve('POST /hotel/reservations/:reservationId/cancel', write, (context) =>
      changeBooking(context, context.params.reservationId, 'cancelled', () => ({ status: 'cancelled' })),
    ),

    serve('POST /hotel/reservations/:reservationId/no-show', write, (context) =>
      changeBooking(context, context.params.reservationId, 'marked as no-show', () => ({ status: 'no-show' })),
    ),

    serve('POST /hotel/reservations/:reservationId/restore', write, (context) =>
      takeUpPaidLinks(context, restoreBooking(context, context.params.reservationId)),
    ),

    serve('POST /hotel/reservations/:reservationId/confirmation', { ...write, body: channelChoice }, (context) => {
      const stay = reservations.get(context, context.params.reservationId);
      sendConfirmation(context, stay, context.body.channel);
      // Comes after the sending, so a refusal thrown there leaves no 'confirmed' entry. The stay
      // itself is not changed.
      audit(context, reservations, stay.reservationId, 'confirmed', stay.code);
      return { ok: true };
    }),
  ],
});
