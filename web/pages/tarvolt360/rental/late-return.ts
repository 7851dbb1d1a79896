import { DAY_MS } from '#contract/durations.ts';
import { type FleetRecord, recordId } from '#contract/fleet/record-types.ts';
import { type Hire, hireDays, momentOf } from '#contract/fleet/rental/rental-pricing.ts';
import type { RentalExtra } from '#contract/fleet/rental/rental-records.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { type RequestSteps, runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { requestInvoice } from '../drawer/record-actions.tsx';
import { saveRecord } from '../forms/record-form.tsx';
import { earned } from '../register/earnings.ts';
import { tellOfInvoice } from '../register/invoice-notices.ts';
import { findRecord, fleetData, isInvoiced, listOf, may, moduleLinks, rowsOf } from '../register/records.ts';

const isForLateReturn = ({ name }: RentalExtra) => name === 'Late return' || name === 'Kuchelewa kurudisha';

const daysOf = ({ status, quantity = 0 }: RentalExtra) => (status === 'waived' ? 0 : quantity);

const move = (extra: object, status: string) =>
  fleetData.call('POST /tarvolt360/records/transition', {
    body: { recordType: 'rental_extra', recordId: recordId(extra, 'rental_extra'), status },
  });

async function chargeDays(extra: RentalExtra, quantity: number, rate: number): Promise<Result<unknown>> {
  if (!quantity) return move(extra, 'waived');
  const { rentalExtraId, unitAmount = rate } = extra;
  const saved = await fleetData.call('POST /tarvolt360/rental-extras/update', {
    body: { rentalExtraId, quantity, totalAmount: roundMoney(quantity * unitAmount) },
    updates: true,
  });
  return saved.ok && extra.status === 'waived' ? move(extra, 'confirmed') : saved;
}

/** The whole days that the invoice of a record could charge beyond its price. */
function daysOnInvoice(record: FleetRecord & { totalAmount?: number }, rate: number): number {
  const { earnedAmount = 0, status, totalAmount } = record;
  const surplus = earnedAmount - earned({}, status === 'waived' ? 0 : totalAmount);
  return Math.floor(surplus / earned({}, rate) + 0.01);
}

const ask = (question: string) => vxConfirm(question, { okText: WORDS.yes(), cancelText: WORDS.no() });

/** Asks again after a failure, until it is saved or declined. */
async function askUntilSaved<Data>(question: string, steps: RequestSteps<Data>): Promise<boolean> {
  while (await ask(question)) if (await runRequest(steps)) return true;
  return false;
}

/** Hires whose return left nothing to ask, or whose late days were declined, while this page was open. */
const settled = new Set<string>();

export async function followReturn(bookingId: string): Promise<void> {
  settled.delete(bookingId);
  if ((await offerLongerHire(bookingId)) === false) settled.add(bookingId);
}

/** The page may have been closed before anybody answered. True once something was changed, and told. */
export const offerBeforeCompletion = async (bookingId: string): Promise<boolean> =>
  !settled.has(bookingId) && Boolean(await offerLongerHire(bookingId));

/**
 * A vehicle that came back after its last day was hired for longer. The booking's total says so, unless it has been
 * invoiced: that invoice may be paid already, so the days that came on top are an extra with an invoice of its own.
 * A return that is corrected takes such days back, down to the return that was agreed.
 *
 * True once something was changed, and told. Undefined while the hire can't be read.
 */
async function offerLongerHire(bookingId: string): Promise<boolean | undefined> {
  const lists = [listOf('rental_booking'), listOf('return_check'), listOf('rental_extra'), moduleLinks];
  const failed = (await Promise.all(lists.map((list) => list.load()))).find((read) => !read.ok);
  if (failed) {
    const question = lang(
      'It is not known yet whether the hire became longer. Check again?',
      'Bado haijulikani kama siku za kukodi zimeongezeka. Angalia tena?',
    );
    return (await ask(`${failureText(failed)} ${question}`)) ? offerLongerHire(bookingId) : undefined;
  }
  const booking = findRecord('rental_booking', bookingId);
  const returned = rowsOf('return_check').find((check) => check.bookingId === bookingId);
  if (!booking || !returned) return false;
  const { bookingNumber = '', pickupAt, rateAmount = 0, totalAmount = 0 } = booking;
  const agreedReturnAt = booking.agreedReturnAt || booking.returnAt;
  const returnAt = momentOf(returned.returnedAt) > momentOf(agreedReturnAt) ? returned.returnedAt : agreedReturnAt;
  const lateDays = (hire: Hire) => hireDays({ ...hire, pickupAt }) - hireDays({ pickupAt, returnAt: agreedReturnAt });
  const charges = rowsOf('rental_extra').filter((extra) => extra.bookingId === bookingId && isForLateReturn(extra));
  // A save that was cut off has stored the charge alone.
  const charged = sumBy(charges, (extra) => (extra.unitAmount === rateAmount ? daysOf(extra) : 0));
  const days = lateDays({ returnAt }) - Math.max(lateDays(booking), charged);
  if (!roundMoney(days * rateAmount)) {
    const open = charges.filter((extra) => daysOf(extra) > 0 && !isInvoiced(extra.rentalExtraId));
    const question = lang(
      `The charge for the late return of ${bookingNumber} has no invoice yet. Request one?`,
      `Tozo ya kuchelewa kurudisha ya ${bookingNumber} bado haina ankara. Omba ankara?`,
    );
    const isForgotten = open.length > 0 && isInvoiced(bookingId) && may('finance.manage');
    if (!isForgotten || !(await ask(question))) return false;
    for (const extra of open) await requestInvoice('rental_extra', extra);
    return true;
  }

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

  const added = roundMoney(days * rateAmount);
  const change = (daysInTotal: number, until = returnAt) =>
    fleetData.call('POST /tarvolt360/rental-bookings/update', {
      body: {
        bookingId,
        returnAt: until,
        agreedReturnAt,
        ...(daysInTotal && { totalAmount: roundMoney(totalAmount + daysInTotal * rateAmount) }),
      },
      updates: true,
    });

  // An invoice that was paid keeps what a correction took off, but Accounting may also have charged something else there.
  for (const record of [booking, ...charges]) {
    const found = Math.min(days, daysOnInvoice(record, rateAmount));
    if (found <= 0) continue;
    const surplus = formatMoney(roundMoney(found * rateAmount));
    const question = lang(
      `${late} Its invoice already charges ${surplus} more than the booking. Is that for the late return?`,
      `${late} Ankara yake tayari inatoza ${surplus} zaidi ya ukodishaji. Je, ni kwa ajili ya kuchelewa kurudisha?`,
    );
    const until = new Date(momentOf(returnAt) - (days - found) * DAY_MS).toISOString();
    const isExtra = 'rentalExtraId' in record;
    const isKept = await askUntilSaved(question, {
      async request() {
        const charge = isExtra && (await chargeDays(record, daysOf(record) + found, rateAmount));
        return charge && !charge.ok ? charge : change(isExtra ? 0 : found, until);
      },
      success: lang('The charge stays.', 'Tozo imebaki.'),
    });
    if (!isKept) continue;
    await tellOfInvoice(isExtra ? 'rental_extra' : 'rental_booking', record);
    if (found < days) await offerLongerHire(bookingId);
    return true;
  }

  const lowerable = charges.filter((extra) => daysOf(extra) > 0);
  if (days < 0 && lowerable.length > 0) {
    const lowered = new Set<RentalExtra>();
    const question = lang(
      `${late} Take ${formatMoney(-added)} off the charge for the late return?`,
      `${late} Punguza ${formatMoney(-added)} kwenye tozo ya kuchelewa kurudisha?`,
    );
    const isSaved = await askUntilSaved(question, {
      async request() {
        // A return that was moved on twice has two such charges, and the total may hold days from before the invoice.
        let over = Math.min(-days, sumBy(lowerable, daysOf));
        // The booking goes first: a charge for more days than it has tells what is left to do.
        const saved = await change(days + over);
        if (!saved.ok) return saved;
        for (const extra of lowerable) {
          const less = Math.min(daysOf(extra), over);
          if (!less) continue;
          const charge = await chargeDays(extra, daysOf(extra) - less, rateAmount);
          if (!charge.ok) return charge;
          over -= less;
          lowered.add(extra);
        }
        return saved;
      },
      success: lang(`${formatMoney(-added)} taken off.`, `${formatMoney(-added)} zimepunguzwa.`),
    });
    // One that has been paid stays as it is, until Accounting credits it.
    for (const extra of lowered) await tellOfInvoice('rental_extra', extra);
    if (isSaved) await tellOfInvoice('rental_booking', booking);
    return isSaved;
  }
  if (days < 0 || !isInvoiced(bookingId)) {
    const [before, after] = [formatMoney(totalAmount), formatMoney(roundMoney(totalAmount + added))];
    const question = lang(
      `${late} Change its total from ${before} to ${after}?`,
      `${late} Badilisha jumla kutoka ${before} kuwa ${after}?`,
    );
    const isSaved = await askUntilSaved(question, {
      request: () => change(days),
      success: lang(`${bookingNumber} is now ${after}.`, `${bookingNumber} sasa ni ${after}.`),
    });
    if (isSaved) await tellOfInvoice('rental_booking', booking);
    return isSaved;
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
      return change(0);
    },
    success: lang(`${formatMoney(added)} added as an extra.`, `${formatMoney(added)} zimeongezwa kama nyongeza.`),
  });
  if (isSaved) {
    if (may('finance.manage')) await requestInvoice('rental_extra', extra);
  } else if (recordId(extra, 'rental_extra'))
    // Declined after a failure that left the charge behind.
    await runRequest({
      request: () => move(extra, 'waived'),
      success: lang(`${formatMoney(added)} taken off.`, `${formatMoney(added)} zimepunguzwa.`),
      failure: (failure) =>
        lang('The late return stays charged: ', 'Tozo ya kuchelewa kurudisha imebaki: ') + failureText(failure),
    });
  return isSaved;
}
