/*
 * Registers the rental records with the fleet's register and adds three staff routes that do more
 * than save: asking for a deposit payment, checking an identity document and reading its number.
 * Each register entry carries its own hooks. `prepare` works out fields that belong with the
 * record being saved, and `saved` deals with what follows from it in other records, given the
 * earlier version when there is one. The public routes of the rental desk are joined on at the
 * end.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { requiredText } from '#contract/field-shapes.ts';
import { headAmount } from '#contract/fleet/clearing/charge-rules.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import { checkIdentity, readDocumentNumber } from '#server/outside/trade-sandbox.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { requireUnchanged } from '../fixed-fields.ts';
import { getRecord } from '../fleet-access.ts';
import { logActivity, recordsOf } from '../fleet-store.ts';
import { withHeldAmount } from '../held-amounts.ts';
import { tellOfUnbilled } from '../record-invoices.ts';
import { changeRecord, defineRegister } from '../register.ts';
import {
  bookings,
  checkBooking,
  followHire,
  handOver,
  remindOfBookings,
  takeBack,
  vehicleOfBooking,
} from './bookings.ts';
import { bookDeposit, checkDeposit, requestDepositPayment } from './deposits.ts';
import { rentalDeskRoutes } from './rental-desk.ts';

const permission = fleetRoles.right('rental.manage');
const onDocument = { permission, body: v.object({ kycDocumentId: requiredText() }) };
/**
 * A function, because a constant would hold the time at which the module was loaded instead of the
 * time of each save.
 */
const thisMoment = () => now().toISOString();

export const rentalArea = defineArea({
  modules: ['tarvolt360'],
  dueWork: [remindOfBookings],
  routes: [
    defineRegister('rental_booking', {
      status: 'draft',
      number: ['bookingNumber', 'BK-'],
      prepare: checkBooking,
      saved: followHire,
    }),
    defineRegister('rental_rate_plan', { status: 'active' }),
    defineRegister('rental_kyc_document', {
      // The name falls back to the one on the booking, and the status is decided here: a new
      // document comes out as `pending` whatever status was sent with it.
      prepare(context, document, before) {
        // A check holds only for the document, and the person, that was checked.
        const customerName = document.customerName ?? bookings.find(context, document.bookingId)?.customerName;
        // The name is compared after the fallback, so a document sent without one still matches
        // the name that was filled in from its booking earlier. A change to any of the listed
        // fields puts the status back to `pending`.
        const isSame =
          before &&
          before.customerName === customerName &&
          (['documentType', 'documentNumber', 'expiryDate', 'customerId'] as const).every(
            (field) => before[field] === document[field],
          );
        return { customerName, verificationStatus: isSame ? document.verificationStatus : 'pending' };
      },
    }),
    defineRegister('rental_contract', {
      status: 'draft',
      number: ['contractNumber', 'RC-'],
      prepare(_context, { status, signedByName, signedAt }, before) {
        // A name that appears for the first time signs the contract, even if the status sent is
        // still `draft`, but never a contract sent as `void`. Once the name is there, later saves
        // don't sign again because of it.
        const isSigned = status === 'signed' || (status !== 'void' && signedByName && !before?.signedByName);
        return isSigned ? { status: 'signed', signedAt: signedAt ?? thisMoment() } : {};
      },
    }),
    defineRegister('rental_deposit', {
      status: 'requested',
      prepare: checkDeposit,
      saved: bookDeposit,
      listed: withHeldAmount,
    }),
    defineRegister('rental_extra', {
      status: 'confirmed',
      // With a unit price the total is always worked out again. Without one, the total that came
      // with the extra is left as it is.
      prepare: (_context, extra) => (extra.unitAmount === undefined ? {} : { totalAmount: headAmount(extra) }),
      saved: (context, extra, before) =>
        tellOfUnbilled(context, { recordType: 'rental_extra', recordId: extra.rentalExtraId }, extra, before),
    }),
    defineRegister('rental_damage_map', {
      prepare: (context, map) => ({ ...vehicleOfBooking(context, map), completedAt: map.completedAt ?? thisMoment() }),
    }),
    defineRegister('handover_check', {
      prepare: vehicleOfBooking,
      // The vehicle is handed over by the first save only. A later save may correct the check, but
      // it has to stay with the booking for which the handover was done.
      saved: (context, check, before) =>
        before ? requireUnchanged(check, before, ['bookingId']) : handOver(context, check),
    }),
    defineRegister('return_check', {
      prepare: (context, check) => ({
        ...vehicleOfBooking(context, check),
        returnedAt: check.returnedAt ?? thisMoment(),
      }),
      // Taking back follows the same rule as the handover: done once, on the first save, and tied
      // to that booking from then on.
      saved: (context, check, before) =>
        before ? requireUnchanged(check, before, ['bookingId']) : takeBack(context, check),
    }),
    defineRegister('damage_record', {
      status: 'reported',
      prepare: vehicleOfBooking,
      saved: (context, damage, before) =>
        tellOfUnbilled(context, { recordType: 'damage_record', recordId: damage.damageId }, damage, before),
    }),
    defineRegister('insurance_claim', { status: 'open', prepare: vehicleOfBooking }),

    serve(
      'POST /tarvolt360/rental-deposits/payment-request',
      { permission, body: v.object({ rentalDepositId: requiredText() }) },
      (context) => requestDepositPayment(context, getRecord(context, 'rental_deposit', context.body.rentalDepositId)),
    ),
    serve('POST /tarvolt360/rental-kyc/verify', onDocument, (context) => {
      const { kycDocumentId } = context.body;
      const answer = checkIdentity(getRecord(context, 'rental_kyc_document', kycDocumentId));
      // The answer is stored before it is logged, so the log never speaks of a status that was not
      // saved.
      recordsOf('rental_kyc_document').update(context, kycDocumentId, {
        verificationStatus: answer.verificationStatus,
      });
      logActivity(
        context,
        { recordType: 'rental_kyc_document', recordId: kycDocumentId },
        answer.verificationStatus,
        answer.sandboxNote,
      );
      return answer;
    }),
    serve('POST /tarvolt360/rental-kyc/ocr', onDocument, (context) => {
      const { kycDocumentId, documentNumber } = getRecord(context, 'rental_kyc_document', context.body.kycDocumentId);
      const answer = readDocumentNumber(documentNumber);
      // This goes through the register, unlike the update in the verify route. For `prepare`
      // above, a number that differs from the earlier one makes it another document, which has to
      // be verified again.
      changeRecord(context, 'rental_kyc_document', kycDocumentId, { documentNumber: answer.documentNumber });
      return answer;
    }),
    rentalDeskRoutes,
  ],
});
