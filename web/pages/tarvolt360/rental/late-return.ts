import { recordId, textIn } from '#contract/fleet/record-types.ts';
import { hireDays, momentOf } from '#contract/fleet/rental/rental-pricing.ts';
import type { RentalExtra } from '#contract/fleet/rental/rental-records.ts';
import { roundMoney } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { type RequestSteps, runRequest } from '#ui/actions/run-request.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { requestInvoice } from '../drawer/record-actions.tsx';
import { saveRecord } from '../forms/record-form.tsx';
import { tellOfInvoice } from '../register/invoice-notices.ts';
import { findRecord, fleetData, isInvoiced, listOf, may, moduleLinks } from '../register/records.ts';

const isLateDays = ({ name, status }: RentalExtra) =>
  (name === 'Late return' || name === 'Kuchelewa kurudisha') && status !== 'waived';

const waive = (extra: object) =>
  fleetData.call('POST /tarvolt360/records/transition', {
    body: { recordType: 'rental_extra', recordId: recordId(extra, 'rental_extra'), status: 'waived' },
  });

/** Asks again after a failure: once the hire is completed, nobody looks for its extra days. */
async function askUntilSaved<Data>(question: string, steps: RequestSteps<Data>): Promise<boolean> {
  while (await vxConfirm(question)) if (await runRequest(steps)) return true;
  return false;
}

/**
 * A vehicle that came back after its last day was hired for longer. The booking's total says so, unless it has been
 * invoiced: that invoice may be paid already, so the days that came on top are an extra with an invoice of its own.
 * A return that is corrected takes such days back, down to the return that was agreed.
 */
export async function offerLongerHire(returned: object): Promise<void> {
  const reads = await Promise.all([listOf('rental_booking').load(), listOf('rental_extra').load(), moduleLinks.load()]);
  const failed = reads.find((read) => !read.ok);
  if (failed) {
    const question = lang(
      'It is not known yet whether the hire became longer. Check again?',
      'Bado haijulikani kama siku za kukodi zimeongezeka. Angalia tena?',
    );
    if (await vxConfirm(`${failureText(failed)} ${question}`)) await offerLongerHire(returned);
    return;
  }
  const booking = findRecord('rental_booking', textIn(returned, 'bookingId'));
  if (!booking) return;
  const { bookingId, bookingNumber = '', pickupAt, rateAmount = 0, totalAmount = 0 } = booking;
  const agreedReturnAt = booking.agreedReturnAt || booking.returnAt;
  const returnedAt = textIn(returned, 'returnedAt');
  const returnAt = momentOf(returnedAt) > momentOf(agreedReturnAt) ? returnedAt : agreedReturnAt;
  const days = hireDays({ pickupAt, returnAt }) - hireDays(booking);
  const added = roundMoney(days * rateAmount);
  if (!added) return;

  const late =
    days > 0
      ? lang(
          `${bookingNumber} came back late: ${counted(days, 'more day')} at ${formatMoney(rateAmount)}.`,
          `${bookingNumber} imechelewa kurudi: siku ${days} zaidi kwa ${formatMoney(rateAmount)}.`,
        )
      : lang(
          `${bookingNumber} was hired for ${counted(-days, 'day')} less, at ${formatMoney(rateAmount)}.`,
          `${bookingNumber} ilikodishwa siku ${-days} pungufu, kwa ${formatMoney(rateAmount)}.`,
        );
  const change = (more: { totalAmount?: number }) =>
    fleetData.call('POST /tarvolt360/rental-bookings/update', {
      body: { bookingId, returnAt, agreedReturnAt, ...more },
    });
  const charged = listOf('rental_extra').data?.filter((extra) => extra.bookingId === bookingId && isLateDays(extra));
  if (days < 0 && charged?.length) {
    const lowered = new Set<RentalExtra>();
    const question = lang(
      `${late} Take ${formatMoney(-added)} off the charge for the late return?`,
      `${late} Punguza ${formatMoney(-added)} kwenye tozo ya kuchelewa kurudisha?`,
    );
    const isSaved = await askUntilSaved(question, {
      async request() {
        // A return that was moved on twice has two such charges, and the total may hold days from before the invoice.
        let over = -days;
        for (const extra of charged) {
          const { rentalExtraId, quantity = 0, unitAmount = rateAmount } = extra;
          const left = Math.max(quantity - over, 0);
          if (left === quantity) continue;
          const saved = left
            ? await fleetData.call('POST /tarvolt360/rental-extras/update', {
                body: { rentalExtraId, quantity: left, totalAmount: roundMoney(left * unitAmount) },
              })
            : await waive(extra);
          if (!saved.ok) return saved;
          over -= quantity - left;
          lowered.add(extra);
        }
        return change(over ? { totalAmount: roundMoney(totalAmount - over * rateAmount) } : {});
      },
      success: lang(`${formatMoney(-added)} taken off.`, `${formatMoney(-added)} zimepunguzwa.`),
    });
    // One that has been paid stays as it is, until Accounting credits it.
    for (const extra of lowered) await tellOfInvoice('rental_extra', extra);
    if (isSaved) await tellOfInvoice('rental_booking', booking);
    return;
  }
  if (!isInvoiced(bookingId) || days < 0) {
    const [before, after] = [formatMoney(totalAmount), formatMoney(roundMoney(totalAmount + added))];
    const question = lang(
      `${late} Change its total from ${before} to ${after}?`,
      `${late} Badilisha jumla kutoka ${before} kuwa ${after}?`,
    );
    const isSaved = await askUntilSaved(question, {
      request: () => change({ totalAmount: roundMoney(totalAmount + added) }),
      success: lang(`${bookingNumber} is now ${after}.`, `${bookingNumber} sasa ni ${after}.`),
    });
    if (isSaved) await tellOfInvoice('rental_booking', booking);
    return;
  }

  let extra: object = {};
  const question = lang(
    `${late} It has been invoiced already. Charge ${formatMoney(added)} more?`,
    `${late} Ankara yake imeshatolewa. Toza ${formatMoney(added)} zaidi?`,
  );
  const isSaved = await askUntilSaved(question, {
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
  if (isSaved) {
    if (may('finance.manage')) await requestInvoice('rental_extra', extra);
  } else if (recordId(extra, 'rental_extra'))
    // Declined after a failure that left the charge behind.
    await runRequest({
      request: () => waive(extra),
      success: lang(`${formatMoney(added)} taken off.`, `${formatMoney(added)} zimepunguzwa.`),
      failure: (failure) =>
        lang('The late return stays charged: ', 'Tozo ya kuchelewa kurudisha imebaki: ') + failureText(failure),
    });
}
