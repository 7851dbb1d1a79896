/*
 * Declares the vehicle-sales registers, for units, plans, agreements, payments and repossessions,
 * and the actions that go beyond saving a record. New agreements are priced and new payments
 * checked before they are stored, while later edits of them must leave the agreed terms and booked
 * facts as they were. What follows from a save, such as opening or cancelling a sale or applying a
 * payment, happens in the saved hooks. The actions look up their record first and hand the work to
 * the lifecycle, receipt and book modules.
 */
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import {
  agreementInput,
  rescheduleInput,
  reversalInput,
  saleTermsInput,
  signingInput,
  transferInput,
  waiverInput,
} from '#contract/fleet/sales/sales-inputs.ts';
import { decline } from '#server/accounting/instalments/instalment-records.ts';
import { requireTerms } from '#server/accounting/instalments/quote.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { requireUnchanged } from '../fixed-fields.ts';
import { getRecord } from '../fleet-access.ts';
import { defineRegister } from '../register.ts';
import { sendDueMessages } from './buyer-sms.ts';
import { checkNotice, followNotice } from './repossessions.ts';
import { followBuyer, syncReceipts } from './sale-books.ts';
import {
  cancelSale,
  noteOnAgreement,
  openSale,
  priceSale,
  quoteVehicleSale,
  releaseOwnership,
  reschedule,
  waiveLateFee,
} from './sale-lifecycle.ts';
import { agreements, current, isCalledOff, units, withPositions } from './sale-position.ts';
import { applyPayment, checkPayment, reversePayment } from './sale-receipts.ts';

const permission = fleetRoles.right('sales.manage');
const DONE = { ok: true };

/**
 * Finds the record through the register first, then passes its id to current, so an action works
 * on the agreement with its position rather than on the bare row.
 */
function named(context: MemberContext & { body: { agreementId: string } }) {
  return current(context, getRecord(context, 'sales_agreement', context.body.agreementId).agreementId);
}

export const vehicleSalesArea = defineArea({
  modules: ['tarvolt360'],
  dueWork: [sendDueMessages],
  routes: [
    defineRegister('sales_vehicle', {
      status: 'in_stock',
      number: ['stockNumber', 'STK-'],
      prepare(context, { salesVehicleId, chassisNumber }) {
        // A unit without a chassis number skips the search, so several such units can stand in
        // stock together.
        const twins = chassisNumber ? units.list(context, { chassisNumber }) : [];
        // The unit itself is left out, or each edit of it would clash with its own number. A
        // transferred unit doesn't count either, so a vehicle that comes back can be entered anew.
        if (twins.some((twin) => twin.salesVehicleId !== salesVehicleId && twin.status !== 'transferred')) {
          refuse(409, 'duplicate_chassis', [
            'Another unit in the stock has this chassis number.',
            'Gari jingine kwenye stoki lina namba hii ya chasisi.',
          ]);
        }
      },
    }),
    defineRegister('installment_plan', {
      status: 'active',
      // The plan is spread after the default, so monthly applies only where the plan names no
      // frequency.
      prepare: (_context, plan) => ({ installmentCount: requireTerms({ frequency: 'monthly', ...plan }) }),
    }),
    defineRegister('sales_agreement', {
      status: 'draft',
      number: ['agreementNumber', 'VS-'],
      moreStatuses: ['cancelled'],
      // The fixed fields are read from the input schema, so a term added to saleTermsInput becomes
      // unchangeable here as well.
      prepare: (context, sale, before) =>
        before
          ? requireUnchanged(sale, before, [...Object.keys(saleTermsInput.entries), 'customerId'])
          : priceSale(context, sale),
      saved(context, sale, before) {
        if (before) followBuyer(context, sale, before);
        else openSale(context, sale);
        // Runs on the step into cancelled only; saving a sale that is already cancelled must not
        // undo its books twice.
        if (before && sale.status === 'cancelled' && before.status !== 'cancelled') cancelSale(context, sale);
      },
      listed: withPositions,
    }),
    defineRegister('sales_payment', {
      number: ['receiptNumber', 'VSR-'],
      prepare: (context, payment, before) =>
        before
          ? requireUnchanged(payment, before, ['agreementId', 'amount', 'paidAt', 'method', 'fromAgreementId'])
          : checkPayment(context, payment),
      saved(context, payment, before) {
        // A new payment has no earlier status, so the one it starts with counts as a change. Edits
        // that keep the status, such as a new note, leave the books alone.
        if (payment.status !== before?.status) applyPayment(context, payment);
      },
    }),
    defineRegister('repossession', {
      status: 'notice_issued',
      number: ['repossessionNumber', 'REP-'],
      prepare(context, notice, before) {
        if (before) requireUnchanged(notice, before, ['agreementId']);
        return checkNotice(context, notice, before);
      },
      saved: followNotice,
    }),

    serve('POST /tarvolt360/sales-agreements/quote', { permission, body: saleTermsInput }, (context) => {
      getRecord(context, 'sales_vehicle', context.body.salesVehicleId);
      return { quote: quoteVehicleSale(context, context.body) };
    }),
    serve('POST /tarvolt360/sales-agreements/sign', { permission, body: signingInput }, (context) => {
      const agreement = named(context);
      // Stands before the update and the note, so that a called-off contract gets neither.
      if (isCalledOff(agreement)) decline('contract_closed', 409);
      // The server's time comes after the body and wins over a signedAt sent with it.
      agreements.update(context, agreement.agreementId, { ...context.body, signedAt: now().toISOString() });
      noteOnAgreement(
        context,
        agreement,
        'signed',
        inBoth([`Signed by ${context.body.signedByName}`, `Umesainiwa na ${context.body.signedByName}`]),
      );
      return DONE;
    }),
    serve('POST /tarvolt360/sales-agreements/reschedule', { permission, body: rescheduleInput }, (context) => {
      reschedule(context, named(context), context.body);
      return DONE;
    }),
    serve('POST /tarvolt360/sales-agreements/waive-penalty', { permission, body: waiverInput }, (context) => {
      waiveLateFee(context, named(context), context.body.amount, context.body.reason);
      return DONE;
    }),
    serve('POST /tarvolt360/sales-agreements/transfer-ownership', { permission, body: transferInput }, (context) => {
      releaseOwnership(context, named(context), context.body.plateNumber);
      return DONE;
    }),
    serve('POST /tarvolt360/sales-agreements/accounting-retry', { permission, body: agreementInput }, (context) => ({
      failed: syncReceipts(context, named(context)),
    })),
    serve('POST /tarvolt360/sales-payments/reverse', { permission, body: reversalInput }, (context) => ({
      payment: reversePayment(
        context,
        getRecord(context, 'sales_payment', context.body.paymentId),
        context.body.reason,
      ),
    })),
  ],
});
