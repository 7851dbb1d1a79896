import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import type { Guest } from '#contract/hotel/guests.ts';
import type { StoredReservation } from '#contract/hotel/stays.ts';
import { isSameName } from '#contract/name-key.ts';
import type { CheckoutSession } from '#contract/payments/collection.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { checkoutSessions, claimCheckouts, settleCheckout } from '#server/payments/checkout-sessions.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { payFolio } from './folios.ts';
import { folios, guests, reservations } from './records.ts';
import { takeDeposit } from './reservations.ts';

/** A link that was made for nothing but a person and an amount. */
const isUnbound = ({ invoiceId, customerId, loanId, matterId, rentalDepositId, returnPath }: CheckoutSession) =>
  !(invoiceId || customerId || loanId || matterId || rentalDepositId || returnPath);

const STAY_CODE = /\bRSV-\d+\b/i;

const stayCodeOf = ({ description = '' }: CheckoutSession) => STAY_CODE.exec(description)?.[0].toUpperCase();

function isPaidBy({ payerName, payerPhone }: CheckoutSession, guest: Guest): boolean {
  const phone = normalizePhone(payerPhone);
  return phone && guest.phone ? normalizePhone(guest.phone) === phone : isSameName(guestName(guest), payerName);
}

const canTakeMoney = ({ status, checkOut }: StoredReservation) =>
  status === 'checked-in' || (status === 'booked' && checkOut >= today());

/** After check-out too, a bill that was opened again takes money. */
const hasOpenBill = (context: TenantContext, { reservationId }: StoredReservation) =>
  folios.findBy(context, { reservationId })?.status === 'open';

/**
 * The stay that the link names, as in "Room, RSV-0006", whoever pays it; else the payer's only one that takes money, or
 * whose bill was opened again.
 */
function openStayOf(context: TenantContext, link: CheckoutSession): StoredReservation | undefined {
  const code = stayCodeOf(link);
  const named = code ? reservations.findBy(context, { code }) : undefined;
  if (named) return canTakeMoney(named) || hasOpenBill(context, named) ? named : undefined;
  const payers = guests.list(context).filter((guest) => isPaidBy(link, guest));
  const all = payers.flatMap(({ guestId }) => reservations.list(context, { guestId }));
  const present = all.filter(canTakeMoney);
  const stays = present.length > 0 ? present : all.filter((stay) => hasOpenBill(context, stay));
  return stays.length === 1 ? stays[0] : undefined;
}

/**
 * Whoever paid by a link before the booking was made has paid its deposit. Money from before the guest's last check-out
 * belongs to that stay, whatever was recorded for it.
 */
export function takeUpPaidLinks(context: TenantContext, stay: StoredReservation): StoredReservation {
  const { reservationId, guestId, code } = stay;
  const earlier = reservations.list(context, { guestId }).filter((other) => other.reservationId !== reservationId);
  const guest = guests.get(context, guestId);
  const isOfThisStay = ({ sourceRecordId, orderNumber, issueDate }: AccountingDocument) => {
    const session = checkoutSessions.find(context, sourceRecordId);
    return (
      session !== undefined &&
      isUnbound(session) &&
      orderNumber === session.gatewayReference &&
      // Whoever else paid is told apart before any list is read.
      (stayCodeOf(session) === code || isPaidBy(session, guest)) &&
      (stayCodeOf(session) === code || earlier.every(({ checkOut }) => checkOut <= issueDate)) &&
      openStayOf(context, session)?.reservationId === reservationId
    );
  };
  const paid = documents
    .list(context, { documentType: 'customer_advance', sourceModule: 'payments', outstandingAmount: { above: 0 } })
    .filter((held) => isInForce(held) && held.outstandingAmount === held.totalAmount && isOfThisStay(held));
  if (paid.length === 0) return stay;
  const deposits = paid.map(({ invoiceId: advanceId, totalAmount: amount, issueDate: paidOn, customerName }) => {
    documents.update(context, advanceId, { orderNumber: code });
    return { advanceId, amount, paidOn, method: 'mobile_money' as const, isDeposit: true, payerName: customerName };
  });
  const folio = folios.findBy(context, { reservationId });
  if (!folio) return reservations.update(context, reservationId, { deposits: [...stay.deposits, ...deposits] });
  folios.update(context, folio.folioId, { payments: [...folio.payments, ...deposits] });
  return stay;
}

/** The name or phone of a booking's guest is often corrected after it is made, and only then fits who paid. */
export function takeUpLinksOf(context: TenantContext, { guestId }: Guest): void {
  for (const stay of reservations.list(context, { guestId }))
    if (canTakeMoney(stay) || hasOpenBill(context, stay)) takeUpPaidLinks(context, stay);
}

/** Money that a guest pays by a link lies with the stay, where the desk sees it: else it would be recorded there again. */
claimCheckouts((context, session) => {
  const stay = isUnbound(session) ? openStayOf(context, session) : undefined;
  if (!stay) return false;
  const payment = { amount: session.amount, method: 'mobile_money', payerName: session.payerName } as const;
  const folio = folios.findBy(context, { reservationId: stay.reservationId });
  if (folio && folio.status !== 'open') return false;
  if (folio) payFolio(context, folio.folioId, payment);
  else takeDeposit(context, stay.reservationId, payment);
  return true;
});

/**
 * After check-out, a link that names the stay pays what its payer still owes for it. The name may be written otherwise
 * than on the bill, if it brings just what a company owes.
 */
claimCheckouts((context, session) => {
  const orderNumber = isUnbound(session) ? stayCodeOf(session) : undefined;
  const stay = orderNumber ? reservations.findBy(context, { code: orderNumber }) : undefined;
  if (!stay) return false;
  const unpaid = documents
    .list(context, { documentType: 'invoice', sourceModule: 'hotel', orderNumber, outstandingAmount: { above: 0 } })
    .filter(isInForce);
  const owed =
    unpaid.find(({ customerName }) => isSameName(customerName, session.payerName)) ??
    unpaid.find(
      ({ outstandingAmount }) =>
        outstandingAmount === session.amount && !isPaidBy(session, guests.get(context, stay.guestId)),
    );
  if (owed) settleCheckout(context, { ...session, invoiceId: owed.invoiceId });
  return owed !== undefined;
});
