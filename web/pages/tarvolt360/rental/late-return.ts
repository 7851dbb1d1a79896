import { textIn } from '#contract/fleet/record-types.ts';
import { hireDays, momentOf } from '#contract/fleet/rental/rental-pricing.ts';
import { roundMoney } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { requestInvoice } from '../drawer/record-actions.tsx';
import { saveRecord } from '../forms/record-form.tsx';
import { findRecord, fleetData, listOf, may, moduleLinks } from '../register/records.ts';

/**
 * A vehicle that came back after its last day was hired for longer. The booking's total says so, unless it has been
 * invoiced: that invoice may be paid already, so the days that came on top are an extra with an invoice of its own.
 */
export async function offerLongerHire(returned: object): Promise<void> {
  await Promise.all([listOf('rental_booking').load(), moduleLinks.load()]);
  const booking = findRecord('rental_booking', textIn(returned, 'bookingId'));
  const returnAt = textIn(returned, 'returnedAt');
  if (!booking || !(momentOf(returnAt) > momentOf(booking.returnAt))) return;
  const { bookingId, bookingNumber = '', pickupAt, rateAmount = 0, totalAmount = 0 } = booking;
  const days = hireDays({ pickupAt, returnAt }) - hireDays(booking);
  const added = roundMoney(days * rateAmount);
  if (added <= 0) return;

  const late = lang(
    `${bookingNumber} came back late: ${counted(days, 'more day')} at ${formatMoney(rateAmount)}.`,
    `${bookingNumber} imechelewa kurudi: siku ${days} zaidi kwa ${formatMoney(rateAmount)}.`,
  );
  const change = (more: { totalAmount?: number }) =>
    fleetData.call('POST /tarvolt360/rental-bookings/update', { body: { bookingId, returnAt, ...more } });
  const isInvoiced = moduleLinks.data?.some(
    ({ recordId, targetModule, targetType }) =>
      recordId === bookingId && targetModule === 'accounting' && targetType === 'invoice',
  );
  if (!isInvoiced) {
    const [before, after] = [formatMoney(totalAmount), formatMoney(roundMoney(totalAmount + added))];
    await runRequest({
      confirm: lang(
        `${late} Change its total from ${before} to ${after}?`,
        `${late} Badilisha jumla kutoka ${before} kuwa ${after}?`,
      ),
      request: () => change({ totalAmount: roundMoney(totalAmount + added) }),
      success: lang(`${bookingNumber} is now ${after}.`, `${bookingNumber} sasa ni ${after}.`),
    });
    return;
  }

  let extra: object | undefined;
  await runRequest({
    confirm: lang(
      `${late} It has been invoiced already. Charge ${formatMoney(added)} more?`,
      `${late} Ankara yake imeshatolewa. Toza ${formatMoney(added)} zaidi?`,
    ),
    async request() {
      const saved = await saveRecord('rentalExtra', {
        bookingId,
        name: lang('Late return', 'Kuchelewa kurudisha'),
        quantity: days,
        unitAmount: rateAmount,
        totalAmount: added,
      });
      if (!saved.ok) return saved;
      extra = saved.data;
      return change({});
    },
    success: lang(`${formatMoney(added)} added as an extra.`, `${formatMoney(added)} zimeongezwa kama nyongeza.`),
  });
  if (extra && may('finance.manage')) await requestInvoice('rental_extra', extra);
}
