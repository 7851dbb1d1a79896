import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { drawingsOn } from '#contract/accounting/held-money.ts';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import type { PaymentInput, ReceiptInput, StayPayment, StoredReservation } from '#contract/hotel/stays.ts';
import { BASE_CURRENCY, roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { refundHeld } from '#server/accounting/documents/payments.ts';
import { holdAsAdvance } from '#server/payments/collect-money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { guests } from './records.ts';

export function payerOf(context: TenantContext, guestId: string) {
  const guest = guests.get(context, guestId);
  return { customerName: guestName(guest), customerPhone: guest.phone };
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

/** Gives back what is still held, the guest's latest payment first, as entries of the day on which it leaves. */
export function refundPayments(context: TenantContext, payments: StayPayment[], input: PaymentInput): void {
  const held = payments
    .toSorted((first, second) => Number(second.isFromCompany ?? false) - Number(first.isFromCompany ?? false))
    .flatMap(({ advanceId }) => documents.find(context, advanceId) ?? [])
    .filter((advance) => isInForce(advance) && advance.outstandingAmount > 0);
  const most = roundMoney(sumBy(held, ({ outstandingAmount }) => outstandingAmount));
  let left = exactPayment(roundMoney(input.amount), most, BASE_CURRENCY);
  if (left > most) {
    const sum = `TSh ${most.toLocaleString('en-US')}`;
    refuse(
      409,
      'more_than_held',
      most > 0
        ? [`Only ${sum} of this guest's money can be refunded.`, `Kinachoweza kurudishwa kwa mgeni huyu ni ${sum} tu.`]
        : ['Nothing is left to refund.', 'Hakuna kilichobaki cha kurudisha.'],
    );
  }
  for (const advance of held.toReversed()) {
    const amount = Math.min(left, advance.outstandingAmount);
    if (amount > 0) refundHeld(context, advance, { source: input.method, amount });
    left = roundMoney(left - amount);
  }
}
