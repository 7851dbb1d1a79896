import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { drawingsOn } from '#contract/accounting/held-money.ts';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import type { Guest } from '#contract/hotel/guests.ts';
import { refundSides, type Sides } from '#contract/hotel/refund-sides.ts';
import type { PaymentInput, ReceiptInput, StayPayment, StoredReservation } from '#contract/hotel/stays.ts';
import { BASE_CURRENCY, roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { refundHeld } from '#server/accounting/documents/payments.ts';
import { partyOfDocument } from '#server/accounting/parties/party-books.ts';
import { holdAsAdvance } from '#server/payments/collect-money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { guests, reservations } from './records.ts';

export function payerOf(context: TenantContext, guestId: string) {
  const guest = guests.get(context, guestId);
  return { customerName: guestName(guest), customerPhone: guest.phone };
}

/**
 * A guest's corrected name reaches the invoices and the money of their stays, with credits and refunds, wherever these
 * still say the old one. So does that of another guest, to whom a booking is moved.
 */
export function correctPayer(
  context: TenantContext,
  { guestId }: Guest,
  previous: Guest | undefined,
  stays: StoredReservation[] = reservations.list(context, { guestId }),
): void {
  const old = guestName(previous);
  const payer = payerOf(context, guestId);
  if (!old || old === payer.customerName) return;
  // Beside a customer of the same name, the guest's is followed by their phone number.
  const saysOld = ({ customerName }: AccountingDocument) => customerName === old || customerName.startsWith(`${old} (`);
  const codes = stays.map(({ code }) => code);
  for (const document of documents.list(context, { orderNumber: { in: codes } }).filter(saysOld)) {
    const party = { ...partyOfDocument(context, document, payer), customerPhone: payer.customerPhone };
    const linked = documents.list(context, { linkedDocumentId: document.invoiceId }).filter(saysOld);
    for (const { invoiceId } of [document, ...linked]) documents.update(context, invoiceId, party);
  }
}

/** Stands for the company or the travel agent that pays, until a split of the bill names it. */
export function payingCompany(context: TenantContext, guestId: string): string {
  const guest = guests.get(context, guestId);
  const name = guestName(guest);
  return guest.company || inBoth([`Company of ${name}`, `Kampuni ya ${name}`]);
}

/** A stay's money and its invoice belong to the branch that took the first of it, whoever is at the desk later. */
export function branchOfStay(context: TenantContext, [first]: StayPayment[]): string | undefined {
  return documents.find(context, first?.advanceId)?.branchId ?? context.homeBranchId;
}

export type Received = ReceiptInput & Pick<StayPayment, 'payerName'>;

/** Until the invoice is raised at check-out, the money is the guest's or the company's. */
export function receiveMoney(
  context: TenantContext,
  stay: StoredReservation,
  { amount, method, isFromCompany, payerName }: Received,
  paidOn = today(),
): StayPayment {
  const advance = holdAsAdvance(context, {
    amount: roundMoney(amount),
    paymentMethod: method,
    reference: stay.code,
    branchId: branchOfStay(context, stay.deposits),
    day: paidOn,
    payer: isFromCompany ? { customerName: payingCompany(context, stay.guestId) } : payerOf(context, stay.guestId),
  });
  return {
    amount: advance.totalAmount,
    method,
    advanceId: advance.invoiceId,
    isDeposit: stay.status === 'booked',
    isFromCompany,
    payerName,
    paidOn,
  };
}

/** What Accounting still holds of a payment, or has used on an invoice that counts: nothing of one that was refunded. */
export function countedAmount(
  context: TenantContext,
  { advanceId }: StayPayment,
  counts: (invoice: AccountingDocument) => boolean = () => true,
): number {
  const advance = documents.find(context, advanceId);
  if (!advance || !isInForce(advance)) return 0;
  const ids = new Set([advance.linkedDocumentId, ...(advance.drawnBy ?? [])]);
  const drawers = [...ids].flatMap((id) => documents.find(context, id) ?? []);
  const used = drawingsOn(advance, drawers).filter(({ isRefund, document }) => !isRefund && counts(document));
  return roundMoney(advance.outstandingAmount + sumBy(used, ({ amount }) => amount));
}

/** Gives back what is still held, as entries of the day on which it leaves. The latest payments of each side go first. */
export function refundPayments(
  context: TenantContext,
  payments: StayPayment[],
  input: PaymentInput,
  surplus: Sides = { guest: 0, company: 0 },
): void {
  const heldFrom = (fromCompany: boolean) =>
    payments
      .filter(({ isFromCompany = false }) => isFromCompany === fromCompany)
      .flatMap(({ advanceId }) => documents.find(context, advanceId) ?? [])
      .filter((advance) => isInForce(advance) && advance.outstandingAmount > 0)
      .toReversed();
  const sumOf = (advances: AccountingDocument[]) =>
    roundMoney(sumBy(advances, ({ outstandingAmount }) => outstandingAmount));
  const [ofGuest, ofCompany] = [heldFrom(false), heldFrom(true)];
  const held = { guest: sumOf(ofGuest), company: sumOf(ofCompany) };
  const most = roundMoney(held.guest + held.company);
  const wanted = exactPayment(roundMoney(input.amount), most, BASE_CURRENCY);
  if (wanted > most) {
    const sum = `TSh ${most.toLocaleString('en-US')}`;
    refuse(
      409,
      'more_than_held',
      most > 0
        ? [`Only ${sum} of this guest's money can be refunded.`, `Kinachoweza kurudishwa kwa mgeni huyu ni ${sum} tu.`]
        : ['Nothing is left to refund.', 'Hakuna kilichobaki cha kurudisha.'],
    );
  }
  const sides = refundSides(wanted, held, surplus);
  const giveBack = (advances: AccountingDocument[], sum: number) => {
    let left = sum;
    for (const advance of advances) {
      const amount = Math.min(left, advance.outstandingAmount);
      left = roundMoney(left - amount);
      if (amount > 0) refundHeld(context, advance, { source: input.method, amount });
    }
  };
  giveBack(ofGuest, sides.guest);
  giveBack(ofCompany, sides.company);
}
