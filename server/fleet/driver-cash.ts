/*
 * Books the cash that drivers collect on trips. When a collection is handed in, it pays the trip's
 * invoice as far as that is owed, and the rest is held as an advance. The float keeps the ids of
 * the payment, invoice and advance, and if the hand-in is withdrawn, those ids are used to undo
 * the booking. Comparing the float before and after a save makes sure that each hand-in is booked
 * once.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { DocumentPayment } from '#contract/accounting/document.ts';
import { namesCustomer } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { storeDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { holdAsAdvance } from '#server/payments/collect-money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { requireUnchanged } from './fixed-fields.ts';
import { recordsOf } from './fleet-store.ts';
import { payFromHeld } from './held-amounts.ts';
import { invoiceOf } from './record-invoices.ts';

type Float = RecordOf<'driver_float'>;

const floats = recordsOf('driver_float');

/**
 * All three are needed: a cash collection, reconciled, for a known trip. Other floats never reach
 * the books through this code.
 */
const isHandedIn = (float: Float | undefined) =>
  float?.floatType === 'cod_collection' && float.status === 'reconciled' && Boolean(float.tripId);

/**
 * What the booking was made from stays fixed while the status stays the same. A change of status
 * is let through, because bookDriverCash then takes the booking back.
 */
export function checkDriverCash(_context: TenantContext, float: Float, before: Float | undefined): void {
  if (before && isHandedIn(before) && float.status === before.status)
    requireUnchanged(
      float,
      before,
      ['floatType', 'tripId', 'amount', 'method'],
      ['Cancel this entry, and record it again.', 'Ghairi ingizo hili, kisha lirekodi upya.'],
    );
}

function takeBack(context: TenantContext, { driverFloatId, tripId = '', ...float }: Float): void {
  const { paymentId, paidInvoiceId, advanceId } = float;
  // The cash may sit on an invoice as its own payment or by way of the advance. The check for
  // undefined matters: without it, a float with no advance would match every payment that has
  // none.
  const isOfCash = (payment: DocumentPayment) =>
    payment.paymentId === paymentId || (advanceId !== undefined && payment.advanceId === advanceId);
  const trip = { recordType: 'trip', recordId: tripId } as const;
  // Without a directly paid invoice, the trip's own invoice is searched, since the advance may
  // have been used on it.
  const invoice = documents.find(context, paidInvoiceId) ?? invoiceOf(context, trip);
  if (invoice?.payments.some(isOfCash)) {
    const payments = invoice.payments.filter((payment) => !isOfCash(payment));
    storeDocument(context, invoice, { ...invoice, payments }, 'payment reversed');
  }
  const advance = documents.find(context, advanceId);
  if (advance && isInForce(advance)) updateDocument(context, advance, { status: 'voided' });
  // Cleared before the trip's floats are listed again below, so payFromHeld no longer finds this
  // cash among what is held. A later hand-in then starts without old ids.
  floats.update(context, driverFloatId, { paymentId: undefined, paidInvoiceId: undefined, advanceId: undefined });
  // What the invoice did not need while this cash paid it.
  const owed = invoiceOf(context, trip);
  if (owed) payFromHeld(context, owed, floats.list(context, { tripId }));
}

/** Cash that a driver collected pays the trip's invoice once it is handed in. What that doesn't need is the customer's. */
export function bookDriverCash(context: TenantContext, float: Float, before: Float | undefined): void {
  // Only a change of state books anything. A float that was handed in and still is passes both
  // lines without effect, so saving it again doesn't pay twice.
  if (isHandedIn(before) && !isHandedIn(float)) takeBack(context, float);
  if (!isHandedIn(float) || isHandedIn(before)) return;
  const { driverFloatId, tripId = '', amount, method: paymentMethod = 'cash', reference, branchId } = float;
  const trip = recordsOf('trip').get(context, tripId);
  const invoice = invoiceOf(context, { recordType: 'trip', recordId: tripId });
  const isOwed = invoice && isInForce(invoice) && invoice.currencyCode === BASE_CURRENCY;
  // With 80,000 outstanding and 100,000 handed in, 80,000 is paid and 20,000 is held. With no
  // invoice, or one that is not in force or in another currency, nothing is paid and all 100,000
  // is held.
  const paidAmount = isOwed ? Math.min(invoice.outstandingAmount, amount) : 0;
  const paid =
    invoice && paidAmount > 0
      ? payDocument(context, invoice, { paidAmount, paymentMethod, paymentReference: reference })
      : undefined;
  const rest = roundMoney(amount - paidAmount);
  // The payer is the invoice's party, or else the trip's customer. Only fares with neither an
  // invoice nor a named customer are marked free of VAT, and requireFaresNotEarned relies on that
  // mark.
  const held =
    rest > 0
      ? holdAsAdvance(context, {
          amount: rest,
          paymentMethod,
          reference: reference || trip.tripNumber,
          branchId,
          isVatFree: !invoice && !namesCustomer(trip),
          payer: invoice ?? {
            customerId: customers.find(context, trip.customerId)?.customerId,
            customerName: trip.customerName,
          },
        })
      : undefined;
  // takeBack needs these ids to find what to undo. The payment just made is read as the last one
  // on the invoice.
  floats.update(context, driverFloatId, {
    paidInvoiceId: paid?.invoiceId,
    paymentId: paid?.payments.at(-1)?.paymentId,
    advanceId: held?.invoiceId,
  });
}

/** Fares without a customer may have become income in Accounting. An invoice for their trip would count them again. */
export function requireFaresNotEarned(context: TenantContext, tripId: string): void {
  for (const { advanceId } of floats.list(context, { tripId })) {
    const fares = documents.find(context, advanceId);
    // Only advances marked free of VAT are looked into. An invoice linked to one blocks the trip
    // while it is in force, so voiding that invoice clears the way.
    const earned = fares?.isVatFree
      ? documents.list(context, { linkedDocumentId: fares.invoiceId, documentType: 'invoice' }).find(isInForce)
      : undefined;
    if (earned)
      refuse(409, 'fares_invoiced', [
        `The fares of this trip are on ${earned.referenceNumber}. Void that invoice first.`,
        `Nauli za safari hii ziko kwenye ${earned.referenceNumber}. Batilisha ankara hiyo kwanza.`,
      ]);
  }
}
