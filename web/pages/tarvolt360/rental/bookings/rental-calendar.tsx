/*
 * Lists the open bookings by pickup time, each line opening its record. It must be drawn once
 * bookings and vehicles have loaded, since `rowsOf` is empty until then.
 */
import { inOrder } from '#contract/in-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { statusLook } from '../../register/display.ts';
import { RecordLines } from '../../register/panels.tsx';
import { rowsOf, vehiclePlate } from '../../register/records.ts';

const SHOWN = 8;
/**
 * Only the status takes a booking off the list: one whose pickup has passed stays until it reaches
 * one of these, and one without a status stays too.
 */
const OVER = new Set(['returned', 'completed', 'cancelled']);

export function RentalCalendar() {
  const next = rowsOf('rental_booking')
    .filter(({ status = '' }) => !OVER.has(status))
    .toSorted((one, other) => inOrder(one.pickupAt, other.pickupAt));
  return (
    <RecordLines
      empty={lang('No rental bookings scheduled.', 'Hakuna ukodishaji uliopangwa.')}
      lines={next.slice(0, SHOWN).map((booking) => ({
        type: 'rental_booking',
        id: booking.bookingId,
        text: dotted(vehiclePlate(booking.vehicleId), booking.customerName || booking.bookingNumber),
        detail: formatDateTime(booking.pickupAt),
        badge: statusLook(booking.status),
      }))}
    />
  );
}
