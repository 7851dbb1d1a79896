/*
 * Builds a stay's bill and works out what is owed on it. Lines are stored, but nights stayed on
 * are added whenever an open folio is read, and reach the store only when a caller writes the
 * lines. Sums are derived each time: payments are first marked as the guest's or a company's, then
 * reduced to what Accounting still counts, then set against the charges. sumsOf totals just the
 * lines it is given, so an open folio has to pass through upToDate first.
 */
import { inBoth } from '#contract/both-languages.ts';
import { formatDayFirst, today } from '#contract/calendar-day.ts';
import type {
  FolioLine,
  FolioSums,
  LineInput,
  ListedFolio,
  StayPayment,
  StoredFolio,
  StoredReservation,
} from '#contract/hotel/stays.ts';
import { MAX_AMOUNT, roundMoney, sumBy } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { newId } from '#server/platform/store/ids.ts';
import { nightsOf, nightsStayedOn } from './availability.ts';
import { countedAmount, type Received, receiveMoney } from './guest-money.ts';
import { guestPhones } from './hotel-rights.ts';
import { priceOfNight } from './prices.ts';
import { audit, folios, guestNames, reservations, roomTypes } from './records.ts';

/**
 * The order of the spread matters: a lineId already on the line replaces the new one, so repricing
 * keeps a line's identity, while the computed amount comes last and replaces any old one. For
 * example, 3 × 12,000 gives 36,000.
 */
export function pricedLine(line: LineInput): FolioLine {
  const amount = roundMoney(line.quantity * line.unitPrice);
  if (amount > MAX_AMOUNT) refuse(400, 'invalid_amount', ['The amount is too large.', 'Kiasi ni kikubwa mno.']);
  return { lineId: newId('line'), ...line, amount };
}

function nightLine(context: TenantContext, stay: StoredReservation, night: string): FolioLine {
  const { name } = roomTypes.get(context, stay.roomTypeId);
  const description = inBoth([
    `${name}, night of ${formatDayFirst(night)}`,
    `${name}, usiku wa ${formatDayFirst(night)}`,
  ]);
  const unitPrice = priceOfNight(context, stay, night);
  // The night marks which date this line charges. upToDate looks for it, and without it the same
  // night would be charged again.
  return { ...pricedLine({ lineType: 'room', description, quantity: 1, unitPrice }), night };
}

/**
 * A night that the stay already holds a line for keeps that line and its price; the others are
 * priced now. The deposits become the folio's first payments.
 */
export function openFolio(context: TenantContext, stay: StoredReservation, roomNumber: string): StoredFolio {
  return folios.insert(context, {
    reservationId: stay.reservationId,
    reservationCode: stay.code,
    guestId: stay.guestId,
    roomNumber,
    status: 'open',
    lines: nightsOf(stay).map(
      (night) => stay.nights?.find((known) => known.night === night) ?? nightLine(context, stay, night),
    ),
    payments: stay.deposits,
  });
}

/** With a line for each night that the guest has stayed on. It is stored with the next change of the lines. */
export function upToDate<Folio extends StoredFolio>(context: TenantContext, folio: Folio, until = today()): Folio {
  // A closed folio gets no reservation looked up and so comes back unchanged, as does one whose
  // reservation is not found.
  const stay = folio.status === 'open' ? reservations.find(context, folio.reservationId) : undefined;
  // Lines without a night put undefined in the set, which matches no date.
  const charged = new Set(folio.lines.map(({ night }) => night));
  // Before the day of arrival was kept, the desk charged such nights by hand.
  const added = stay?.arrivedOn ? nightsStayedOn(stay, until).filter((night) => !charged.has(night)) : [];
  if (!stay || added.length === 0) return folio;
  // The id is made from the date, so an unstored night has the same id at each reading and a later
  // request can name it. It replaces the random id from pricedLine.
  const lines = added.map((night) => ({ ...nightLine(context, stay, night), lineId: `night-${night}` }));
  return { ...folio, lines: [...folio.lines, ...lines] };
}

/** Whoever pays a line, or a part of it, pays the same part of its corrected amount, also after it was set to 0. */
export function sharesOf(
  corrected: number,
  { amount, allocations, formerAllocations }: FolioLine,
): Pick<FolioLine, 'allocations' | 'formerAllocations'> {
  if (corrected === amount) return { allocations, formerAllocations };
  // A line at 0 has shares of 0, which give no proportion, so the shares from before are used.
  const known = amount === 0 ? formerAllocations : allocations;
  const [guest, company] = known ?? [];
  // The order is fixed: the first entry is read as the guest's and the second as the company's.
  // Without both, the line is left unsplit.
  if (!guest || !company) return { allocations: undefined, formerAllocations: undefined };
  // With 20,000 for the guest and 10,000 for the company, a correction to 45,000 gives the company
  // 45,000 × 10,000 / 30,000 = 15,000. The guest takes the remaining 30,000, so rounding never
  // makes the shares miss the total.
  const companyShare = roundMoney((corrected * company.amount) / (guest.amount + company.amount));
  // At 0 both shares become 0 and the old ones are remembered: 20,000 and 10,000 turn a later
  // 60,000 into 40,000 and 20,000.
  return {
    allocations: [
      { ...guest, amount: roundMoney(corrected - companyShare) },
      { ...company, amount: companyShare },
    ],
    formerAllocations: corrected === 0 ? known : undefined,
  };
}

/**
 * Shares of 0 are left out, so a company with nothing to pay on any line does not claim payments
 * by its name.
 */
export const companySharesOf = ({ allocations = [] }: FolioLine) =>
  allocations.filter(({ allocationType, amount }) => allocationType === 'company' && amount > 0);

export const isFromCompany = (payment: StayPayment) => payment.isFromCompany === true;

/** Whoever paid by a link is a company as soon as the bill is split to that name. */
export function paymentsIn({ lines, payments }: StoredFolio): StayPayment[] {
  // The mark is set on copies, so it follows the present split and is not written to the folio
  // here. Payments without a matching name keep the mark they have.
  const companies = lines.flatMap(companySharesOf);
  return payments.map((payment) =>
    payment.payerName && companies.some(({ payerLabel }) => isSameName(payerLabel, payment.payerName))
      ? { ...payment, isFromCompany: true }
      : payment,
  );
}

/** The balance is the guest's own: once companies share the bill, what they paid is for their shares alone. */
export function sumsOf(context: TenantContext, folio: StoredFolio): FolioSums {
  const charges = roundMoney(sumBy(folio.lines, ({ amount }) => amount));
  // Earlier, the guest's invoice held the companies' shares as well.
  const isBilledApart = folio.status === 'open' || folio.companyInvoices !== undefined;
  // When the companies are not billed apart, their share is 0, and the balance sets all charges
  // against all payments.
  const shares = isBilledApart ? folio.lines.flatMap(companySharesOf) : [];
  const companyShare = roundMoney(sumBy(shares, ({ amount }) => amount));
  const payments = paymentsOf(context, folio);
  const paid = roundMoney(sumBy(payments, ({ amount }) => amount));
  const companyPaid = roundMoney(sumBy(payments.filter(isFromCompany), ({ amount }) => amount));
  // With charges of 100,000, a company share of 40,000 paid in full and 50,000 from the guest,
  // paid is 90,000, guestPaid 50,000 and the balance 10,000. With no company share, money from a
  // company counts for the guest too.
  const guestPaid = companyShare > 0 ? roundMoney(paid - companyPaid) : paid;
  return { charges, companyShare, paid, companyPaid, balance: roundMoney(charges - companyShare - guestPaid) };
}

/** Each with what it still counts for on this folio. */
export function paymentsOf(context: TenantContext, folio: StoredFolio) {
  const { folioId, reservationId } = folio;
  return paymentsIn(folio).map((payment) => {
    // The companies' invoices are the reservation's.
    const payable = payment.isFromCompany ? [folioId, reservationId] : [folioId];
    // Money still held counts in full, but money already used counts only where the invoice
    // belongs to one of these records.
    const amount = countedAmount(context, payment, ({ sourceRecordId = '' }) => payable.includes(sourceRecordId));
    // If 20,000 of a payment of 50,000 was refunded, the amount becomes 30,000 and received keeps
    // the 50,000. When nothing differs, received is absent.
    return amount === payment.amount ? payment : { ...payment, amount, received: payment.amount };
  });
}

/**
 * Reverses the stored order on a copy and leaves out lines and payments. The sums still include
 * nights that are not stored yet.
 */
export function listedFolios(context: Caller, stored: StoredFolio[]): ListedFolio[] {
  const [nameOf, phoneOf] = [guestNames(context), guestPhones(context)];
  return stored.toReversed().map((folio) => {
    const { lines: _lines, payments: _payments, ...listed } = folio;
    const { guestId } = folio;
    return {
      ...listed,
      ...sumsOf(context, upToDate(context, folio)),
      guestName: nameOf(guestId),
      guestPhone: phoneOf(guestId),
    };
  });
}

/**
 * The result may hold nights that the store lacks; they are kept only if the caller writes its
 * lines. Without an until, nights are added up to today.
 */
export function changeableFolio(context: TenantContext, folioId: string, until?: string): StoredFolio {
  const folio = folios.get(context, folioId);
  return folio.status === 'open'
    ? upToDate(context, folio, until)
    : refuse(409, 'folio_closed', ['This folio is closed.', 'Bili hii imefungwa.']);
}

export function payFolio(context: TenantContext, folioId: string, input: Received, paidOn?: string): void {
  const folio = changeableFolio(context, folioId);
  // The folio's payments stand in for the deposits, so receiveMoney takes the branch from the
  // first payment on this folio.
  const stay = { ...reservations.get(context, folio.reservationId), deposits: folio.payments };
  // Money is booked only after changeableFolio has accepted the folio; in the other order, a
  // closed folio would be refused with the money already held.
  const payment = receiveMoney(context, stay, input, paidOn);
  // Just the payments are written, so nights added for this call stay unstored.
  folios.update(context, folioId, { payments: [...folio.payments, payment] });
  audit(context, folios, folioId, 'paid', `${folio.reservationCode}: ${payment.amount.toLocaleString('en-US')}`);
}
