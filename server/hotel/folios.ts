import { inBoth } from '#contract/both-languages.ts';
import { today, weekday, formatDayFirst } from '#contract/calendar-day.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import type {
  FolioLine,
  FolioSums,
  LineInput,
  ListedFolio,
  PaymentInput,
  StayPayment,
  StoredFolio,
  StoredReservation,
} from '#contract/hotel/stays.ts';
import { MAX_AMOUNT, roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payFromAdvances } from '#server/accounting/documents/payments.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded, vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { holdAsAdvance } from '#server/payments/collect-money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { newId } from '#server/platform/store/ids.ts';
import { nightsOf } from './availability.ts';
import { audit, folios, guestNames, guests, ratePlans, reservations, rooms, roomTypes } from './records.ts';

const FRIDAY = 5;
const SATURDAY = 6;

export function sumsOf({ lines, payments }: Pick<StoredFolio, 'lines' | 'payments'>): FolioSums {
  const charges = roundMoney(sumBy(lines, ({ amount }) => amount));
  const paid = roundMoney(sumBy(payments, ({ amount }) => amount));
  return { charges, paid, balance: roundMoney(charges - paid) };
}

export function listedFolios(context: TenantContext, stored: StoredFolio[]): ListedFolio[] {
  const nameOf = guestNames(context);
  return stored.toReversed().map(({ lines, payments, ...folio }) => ({
    ...folio,
    ...sumsOf({ lines, payments }),
    guestName: nameOf(folio.guestId),
  }));
}

export function pricedLine(line: LineInput): FolioLine {
  const amount = roundMoney(line.quantity * line.unitPrice);
  if (amount > MAX_AMOUNT) refuse(400, 'invalid_amount', ['The amount is too large.', 'Kiasi ni kikubwa mno.']);
  return { lineId: newId('line'), ...line, amount };
}

function nightLines(context: TenantContext, stay: StoredReservation): FolioLine[] {
  const { name, baseRate } = roomTypes.get(context, stay.roomTypeId);
  const plan = ratePlans.find(context, stay.ratePlanId ?? undefined);
  return nightsOf(stay).map((night) => {
    const planRate = [FRIDAY, SATURDAY].includes(weekday(night)) ? plan?.weekendRate : plan?.weekdayRate;
    const description = inBoth([
      `${name}, night of ${formatDayFirst(night)}`,
      `${name}, usiku wa ${formatDayFirst(night)}`,
    ]);
    return { ...pricedLine({ lineType: 'room', description, quantity: 1, unitPrice: planRate ?? baseRate }), night };
  });
}

export function openFolio(context: TenantContext, stay: StoredReservation, roomNumber: string): StoredFolio {
  return folios.insert(context, {
    reservationId: stay.reservationId,
    reservationCode: stay.code,
    guestId: stay.guestId,
    roomNumber,
    status: 'open',
    lines: nightLines(context, stay),
    payments: stay.deposits,
  });
}

export function changeableFolio(context: TenantContext, folioId: string): StoredFolio {
  const folio = folios.get(context, folioId);
  return folio.status === 'open'
    ? folio
    : refuse(409, 'folio_closed', ['This folio is closed.', 'Bili hii imefungwa.']);
}

function payerOf(context: TenantContext, guestId: string) {
  const guest = guests.get(context, guestId);
  return { customerName: guestName(guest), customerPhone: guest.phone };
}

/** A stay's money and its invoice belong to the branch that took the first of it, whoever is at the desk later. */
function branchOfStay(context: TenantContext, [first]: StayPayment[]): string | undefined {
  return documents.find(context, first?.advanceId)?.branchId ?? context.homeBranchId;
}

/** Until the invoice is raised at check-out, the money is the guest's. */
export function receiveMoney(
  context: TenantContext,
  stay: StoredReservation,
  { amount, method }: PaymentInput,
  paidOn = today(),
): StayPayment {
  const advance = holdAsAdvance(context, {
    amount: roundMoney(amount),
    paymentMethod: method,
    reference: stay.code,
    branchId: branchOfStay(context, stay.deposits),
    day: paidOn,
    payer: payerOf(context, stay.guestId),
  });
  return {
    amount: advance.totalAmount,
    method,
    advanceId: advance.invoiceId,
    isDeposit: stay.status === 'booked',
    paidOn,
  };
}

export function payFolio(context: TenantContext, folioId: string, input: PaymentInput, paidOn?: string): void {
  const folio = changeableFolio(context, folioId);
  const stay = { ...reservations.get(context, folio.reservationId), deposits: folio.payments };
  const payment = receiveMoney(context, stay, input, paidOn);
  folios.update(context, folioId, { payments: [...folio.payments, payment] });
  audit(context, folios, folioId, 'paid', `${folio.reservationCode}: ${payment.amount.toLocaleString('en-US')}`);
}

/** What was paid beyond the charges stays in Accounting as the guest's advance. */
function raiseInvoice(context: TenantContext, folio: StoredFolio, issueDate: string): string {
  const taxRate = vatRateOf(context);
  const invoice = createDocument(context, {
    ...payerOf(context, folio.guestId),
    branchId: branchOfStay(context, folio.payments),
    status: 'sent',
    issueDate,
    subject: inBoth(['Hotel folio settlement', 'Malipo ya bili ya hoteli']),
    orderNumber: folio.reservationCode,
    sourceModule: 'hotel',
    sourceRecordId: folio.folioId,
    // Each line was charged in whole cents, and their sum is what the guest has paid.
    lines: folio.lines.map(({ description, quantity, amount }) =>
      lineWithVatIncluded({ description, quantity, unitPrice: amount / quantity }, taxRate),
    ),
  });
  const advances = folio.payments.flatMap(({ advanceId }) => documents.find(context, advanceId) ?? []);
  if (payFromAdvances(context, invoice, advances).outstandingAmount > 0) {
    refuse(409, 'advance_not_available', [
      "A payment on this folio is no longer held as the guest's advance in Accounting.",
      'Malipo ya bili hii hayako tena kama malipo ya awali ya mgeni kwenye Uhasibu.',
    ]);
  }
  return invoice.referenceNumber;
}

export function closeFolio(context: TenantContext, folioId: string, leftOn = today()): void {
  const folio = changeableFolio(context, folioId);
  const { charges, balance } = sumsOf(folio);
  if (balance > 0)
    refuse(409, 'balance_owed', [
      `TZS ${balance.toLocaleString('en-US')} is still owed.`,
      `Bado TZS ${balance.toLocaleString('en-US')} zinadaiwa.`,
    ]);
  const invoiceNumber = charges > 0 ? raiseInvoice(context, folio, leftOn) : undefined;
  folios.update(context, folioId, { status: 'closed', invoiceNumber });
  const room = rooms.find(
    context,
    reservations.update(context, folio.reservationId, { status: 'checked-out', leftOn }).roomId,
  );
  if (room && room.status !== 'ooo') rooms.update(context, room.roomId, { status: 'dirty' });
  audit(context, folios, folioId, 'closed', folio.reservationCode);
}
