/*
 * Takes a hirer's deposit from request to settlement, holding the paid money as a customer
 * advance. requestDepositPayment opens a checkout, and the handler given to claimCheckouts marks
 * the deposit held once that is paid. bookDeposit then makes the advance and stores its id on the
 * deposit; that id is what later tells all the other steps that money was taken. From there a
 * release or refund gives back what is left, and a capture or forfeit puts it towards the
 * booking's invoices. checkDeposit guards these moves before they are written.
 */
import { inBoth } from '#contract/both-languages.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { convertAdvance, payFromAdvances, refundHeld } from '#server/accounting/documents/payments.ts';
import { checkoutSessions, claimCheckouts, openCheckout } from '#server/payments/checkout-sessions.ts';
import { holdAsAdvance } from '#server/payments/collect-money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { requireUnchanged } from '../fixed-fields.ts';
import { linkRecord, recordsOf } from '../fleet-store.ts';
import { hirerOf } from '../payers.ts';
import { invoiceOf, openInvoices } from '../record-invoices.ts';
import { changeRecord } from '../register.ts';
import { bookings } from './bookings.ts';

type Deposit = RecordOf<'rental_deposit'>;

const deposits = recordsOf('rental_deposit');

/**
 * The status held is in none of these three groups: such a deposit is paid, but neither kept nor
 * given back.
 */
const isUnpaid = ({ status }: Deposit) => status === 'requested' || status === 'initiated';
const isKept = ({ status }: Deposit) => status === 'captured' || status === 'forfeited';
const isGivenBack = ({ status }: Deposit) => status === 'released' || status === 'refunded';

export function checkDeposit(context: TenantContext, deposit: Deposit, before: Deposit | undefined): void {
  // Without an advance no money has been booked yet, so the deposit may still be changed freely.
  if (!before?.advanceId) return;
  const held = documents.find(context, before.advanceId);
  // A forfeited deposit may change status only while its advance still has something outstanding.
  // An advance that cannot be found counts as empty.
  if (before.status === 'forfeited' && deposit.status !== before.status && !held?.outstandingAmount)
    refuse(409, 'invalid_status', [
      'Nothing of this deposit is left: it was forfeited.',
      'Hakuna kilichobaki kwenye amana hii: mteja ameipoteza.',
    ]);
  // The advance was made from these three fields, so changing them afterwards would leave the
  // deposit and the books telling different stories.
  requireUnchanged(deposit, before, ['bookingId', 'amount', 'method']);
  if (isUnpaid(deposit))
    refuse(409, 'invalid_status', [
      'This deposit has been paid. Release or refund it instead.',
      'Amana hii imeshalipwa. Weka hali yake kuwa “Imetolewa” au “Imerejeshwa”.',
    ]);
}

/** A deposit that is kept pays the booking's open invoices. One that is forfeited leaves nothing to give back. */
function keepDeposit(context: TenantContext, { bookingId = '', status, advanceId = '' }: Deposit): void {
  const owed = openInvoices(context, { recordType: 'rental_booking', recordId: bookingId });
  // Capturing needs an invoice to pay. Forfeiting does not, since whatever is left over is
  // converted below.
  if (status === 'captured' && owed.length === 0)
    refuse(409, 'no_open_invoice', [
      'This booking has no unpaid invoice. Invoice the damage first.',
      'Ukodishaji huu hauna ankara ambayo haijalipwa. Toa kwanza ankara ya uharibifu.',
    ]);
  // Read anew at each use, because every payment changes what is outstanding, and a copy taken
  // before the loop would still show the first amount.
  const held = () => documents.get(context, advanceId);
  // Invoices are paid in the order openInvoices gives them. Once the advance is down to 0, the
  // remaining ones are passed over and stay open.
  for (const invoice of owed) if (held().outstandingAmount > 0) payFromAdvances(context, invoice, [held()]);
  // After a capture, by contrast, any remainder stays on the advance.
  if (status === 'forfeited' && held().outstandingAmount > 0) convertAdvance(context, held());
}

/** The money is the customer's until it is used on an invoice, so it is an advance and never income. */
export function bookDeposit(context: TenantContext, deposit: Deposit, before: Deposit | undefined): void {
  const {
    rentalDepositId,
    bookingId = '',
    amount = 0,
    method = 'cash',
    paymentRef: reference,
    branchId = '',
  } = deposit;
  const advance = documents.find(context, deposit.advanceId);
  // The change of status matters here and in the next step: a later edit of a deposit that is
  // already released or captured must not move money a second time.
  if (advance && advance.outstandingAmount > 0 && isGivenBack(deposit) && deposit.status !== before?.status)
    refundHeld(context, advance, { source: method });
  if (advance && advance.outstandingAmount > 0 && isKept(deposit) && deposit.status !== before?.status)
    keepDeposit(context, deposit);
  // A stored advance id means the money is already booked, so a second advance is never made.
  // Unpaid deposits have no money to hold, and one released before it was paid never had any.
  if (deposit.advanceId || isUnpaid(deposit) || isGivenBack(deposit)) return;

  const held = holdAsAdvance(context, {
    amount,
    paymentMethod: method,
    reference,
    branchId,
    payer: hirerOf(context, bookings.get(context, bookingId)),
  });
  // Written straight to the store, because changeRecord would run the deposit's rules once more in
  // the middle of this save. createRecord and changeRecord read the record again at their end, so
  // their answer includes the new id.
  deposits.update(context, rentalDepositId, { advanceId: held.invoiceId });
  // A deposit can be first saved as captured or forfeited. Its money is then held and used in one
  // go, and the new id is passed along because the deposit in hand was read before it existed.
  if (isKept(deposit)) keepDeposit(context, { ...deposit, advanceId: held.invoiceId });
  linkRecord(context, {
    recordType: 'rental_deposit',
    recordId: rentalDepositId,
    targetModule: 'accounting',
    targetType: 'customer_advance',
    targetId: held.referenceNumber,
    status: 'linked',
  });
  // The booking's link shows the payment reference, or the advance's number when the reference is
  // missing or empty, as it can be for cash.
  linkRecord(context, {
    recordType: 'rental_booking',
    recordId: bookingId,
    targetModule: 'payments',
    targetType: 'payment',
    targetId: reference || held.referenceNumber,
    status: 'linked',
  });
}

/** Asked again, it answers with the checkout that is still open. */
export function requestDepositPayment(context: TenantContext, deposit: Deposit) {
  const { rentalDepositId, bookingId = '', amount = 0, branchId } = deposit;
  // A deposit that is no longer unpaid just reports its status, and no checkout is opened.
  if (!isUnpaid(deposit)) return { gatewayStatus: deposit.status };
  if (!invoiceOf(context, { recordType: 'rental_booking', recordId: bookingId }))
    return { gatewayStatus: 'no_accounting_invoice' };

  const { bookingNumber, customerName: payerName, phone: payerPhone } = bookings.get(context, bookingId);
  // An earlier checkout is reused only while it is pending and for the same amount. If the deposit
  // went from 100,000 to 150,000, a new one is opened and its id replaces the old one on the
  // deposit.
  const earlier = checkoutSessions.find(context, deposit.checkoutSessionId);
  const session =
    earlier?.status === 'pending' && earlier.amount === amount
      ? earlier
      : openCheckout(context, {
          provider: 'azampay',
          amount,
          description: inBoth([`Deposit for ${bookingNumber}`, `Amana ya ${bookingNumber}`]),
          payerName,
          payerPhone,
          branchId,
          rentalDepositId,
        });
  changeRecord(context, 'rental_deposit', rentalDepositId, {
    status: 'initiated',
    checkoutSessionId: session.sessionId,
  });
  return { gatewayStatus: 'initiated', checkoutUrl: session.redirectUrl };
}

claimCheckouts((context, { sessionId, rentalDepositId, amount, gatewayReference }) => {
  // Asked for again with another amount, a deposit has a new link, and the hirer may still open the first.
  const deposit = deposits.find(context, rentalDepositId) ?? deposits.findBy(context, { checkoutSessionId: sessionId });
  // Once one link has been paid the deposit is held, so a payment through another link for the
  // same deposit is not claimed here and leaves the record as it is.
  if (!deposit || !isUnpaid(deposit)) return false;
  // A held deposit without an advance is what bookDeposit books, and it takes the amount, method
  // and reference written here.
  changeRecord(context, 'rental_deposit', deposit.rentalDepositId, {
    // What was paid is what is held, whatever was asked for since.
    amount,
    status: 'held',
    method: 'mobile_money',
    paymentRef: gatewayReference,
  });
  return true;
});
