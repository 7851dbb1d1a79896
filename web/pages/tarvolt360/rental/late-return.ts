import { textIn } from '#contract/fleet/record-types.ts';
import { hireDays, momentOf } from '#contract/fleet/rental/rental-pricing.ts';
import { roundMoney } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { findRecord, fleetData, listOf } from '../register/records.ts';

/** A vehicle that came back after its last day was hired for longer, which the booking may now say. */
export async function offerLongerHire(returned: object): Promise<void> {
  await listOf('rental_booking').load();
  const booking = findRecord('rental_booking', textIn(returned, 'bookingId'));
  const returnAt = textIn(returned, 'returnedAt');
  if (!booking || !(momentOf(returnAt) > momentOf(booking.returnAt))) return;
  const { bookingId, bookingNumber = '', pickupAt, rateAmount = 0, totalAmount = 0 } = booking;
  const days = hireDays({ pickupAt, returnAt }) - hireDays(booking);
  const total = roundMoney(totalAmount + days * rateAmount);
  if (days <= 0 || total === totalAmount) return;
  await runRequest({
    confirm: lang(
      `The vehicle came back late, for ${counted(days, 'more day')}. Change ${bookingNumber} from ${formatMoney(totalAmount)} to ${formatMoney(total)}?`,
      `Gari limechelewa kurudi: siku ${days} zaidi za kulipia. Badilisha ${bookingNumber} kutoka ${formatMoney(totalAmount)} kuwa ${formatMoney(total)}?`,
    ),
    request: () =>
      fleetData.call('POST /tarvolt360/rental-bookings/update', { body: { bookingId, returnAt, totalAmount: total } }),
    success: lang(`${bookingNumber} is now ${formatMoney(total)}.`, `${bookingNumber} sasa ni ${formatMoney(total)}.`),
  });
}
