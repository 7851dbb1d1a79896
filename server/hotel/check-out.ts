import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { mayPayFor } from '#contract/accounting/held-money.ts';
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import type { FolioLine, StayPayment, StoredFolio, StoredReservation } from '#contract/hotel/stays.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payFromAdvances } from '#server/accounting/documents/payments.ts';
import { createDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded, vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import { checkoutSessions } from '#server/payments/checkout-sessions.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { changeableFolio, companySharesOf, isFromCompany, paymentsIn, sumsOf } from './folios.ts';
import { branchOfStay, payingCompany, payerOf } from './guest-money.ts';
import { audit, folios, guests, reservations, rooms } from './records.ts';

/** Each line was charged in whole cents, and their sum is what is paid. */
function billedLine({ description, quantity }: FolioLine, amount: number, taxRate: number) {
  return lineWithVatIncluded({ description, quantity, unitPrice: amount / quantity }, taxRate);
}

/** As they are by now: each invoice takes its part. */
const advancesOf = (context: TenantContext, payments: StayPayment[]) =>
  payments.flatMap(({ advanceId }) => documents.find(context, advanceId) ?? []);

/** What was paid beyond the guest's share stays in Accounting as the guest's advance. */
function raiseGuestInvoice(context: TenantContext, folio: StoredFolio, issueDate: string): string {
  const taxRate = vatRateOf(context);
  const shares = folio.lines.map((line) => ({
    line,
    amount: roundMoney(line.amount - sumBy(companySharesOf(line), ({ amount }) => amount)),
  }));
  const invoice = createDocument(context, {
    ...payerOf(context, folio.guestId),
    branchId: branchOfStay(context, folio.payments),
    status: 'sent',
    issueDate,
    subject: inBoth(['Hotel folio settlement', 'Malipo ya bili ya hoteli']),
    orderNumber: folio.reservationCode,
    sourceModule: 'hotel',
    sourceRecordId: folio.folioId,
    lines: shares.filter(({ amount }) => amount > 0).map(({ line, amount }) => billedLine(line, amount, taxRate)),
  });
  const isShared = folio.lines.some((line) => companySharesOf(line).length > 0);
  const own = isShared ? paymentsIn(folio).filter((payment) => !isFromCompany(payment)) : folio.payments;
  if (payFromAdvances(context, invoice, advancesOf(context, own)).outstandingAmount > 0) {
    refuse(409, 'advance_not_available', [
      "A payment on this folio is no longer held as the guest's advance in Accounting.",
      'Malipo ya bili hii hayako tena kama malipo ya awali ya mgeni kwenye Uhasibu.',
    ]);
  }
  return invoice.referenceNumber;
}

/** The label of a split that names no company. */
const UNNAMED_COMPANY = /^(company|kampuni)$/i;

/** By now it is known whose money it is. What is left of it can pay that company's other invoices. */
function inNameOf(context: TenantContext, advance: AccountingDocument, { customerName }: AccountingDocument) {
  const isOpen = isInForce(advance) && advance.outstandingAmount > 0;
  return isOpen && advance.customerName !== customerName ? updateDocument(context, advance, { customerName }) : advance;
}

/**
 * What paid a company's invoice from its advance before the bill was opened again, or came by its link since. Another
 * company on the bill keeps its own.
 */
function advancesForFormer(
  context: TenantContext,
  invoice: AccountingDocument,
  companies: string[],
): AccountingDocument[] {
  const { sourceModule, sourceRecordId } = invoice;
  const others = companies.filter((company) => !isSameName(company, invoice.customerName));
  const voided = documents
    .list(context, { sourceModule, sourceRecordId, status: 'voided' })
    .filter(({ customerName }) => !others.some((company) => isSameName(company, customerName)));
  const used = voided.flatMap(({ payments }) => payments.flatMap(({ advanceId }) => advanceId ?? []));
  const links = checkoutSessions.list(context, { invoiceId: { in: voided.map(({ invoiceId }) => invoiceId) } });
  const came = documents.list(context, { sourceRecordId: { in: links.map(({ sessionId }) => sessionId) } });
  return [...new Set([...used, ...came.map(({ invoiceId }) => invoiceId)])]
    .flatMap((advanceId) => documents.find(context, advanceId) ?? [])
    .filter((advance) => advance.documentType === 'customer_advance' && mayPayFor(advance, invoice));
}

/** A link tells which company paid. What the desk took from a company goes after that, to any of them. */
function paidAheadBy(folio: StoredFolio, company: string): StayPayment[] {
  const payments = paymentsIn(folio).filter(isFromCompany);
  return [
    ...payments.filter(({ payerName }) => payerName && isSameName(payerName, company)),
    ...payments.filter(({ payerName }) => !payerName),
  ];
}

/** Each company owes its shares, less what companies paid ahead, on an invoice that names the guest and the stay. */
function billCompanies(context: TenantContext, folio: StoredFolio, issueDate: string): string[] {
  const name = guestName(guests.get(context, folio.guestId));
  const taxRate = vatRateOf(context);
  const unnamed = payingCompany(context, folio.guestId);
  const shares = folio.lines.flatMap((line) =>
    companySharesOf(line).map(({ amount, payerLabel }) => {
      const company = payerLabel.trim();
      return { line, amount, company: UNNAMED_COMPANY.test(company) ? unnamed : company };
    }),
  );
  const companies = shares.map(({ company }) => company);
  return [...Map.groupBy(shares, ({ company }) => company.toLowerCase()).values()].map((own) => {
    const invoice = createDocument(context, {
      customerName: own[0]?.company,
      branchId: branchOfStay(context, folio.payments),
      status: 'sent',
      issueDate,
      subject: inBoth([`Stay of ${name}, ${folio.reservationCode}`, `Malazi ya ${name}, ${folio.reservationCode}`]),
      orderNumber: folio.reservationCode,
      sourceModule: 'hotel',
      // The folio's own invoice is the guest's.
      sourceRecordId: folio.reservationId,
      lines: own.map(({ line, amount }) => billedLine(line, amount, taxRate)),
    });
    const paidAhead = advancesOf(context, paidAheadBy(folio, invoice.customerName));
    const paid = payFromAdvances(
      context,
      invoice,
      paidAhead.map((advance) => inNameOf(context, advance, invoice)),
    );
    if (paid.outstandingAmount > 0) payFromAdvances(context, paid, advancesForFormer(context, paid, companies));
    return invoice.referenceNumber;
  });
}

/** A night that the guest stayed on belongs to the stay, unless the desk has taken it off the bill. */
function lastMorning({ lines }: StoredFolio, checkOut: string): string {
  const nights = lines.flatMap(({ night, amount }) => (night && amount > 0 ? addDays(night, 1) : []));
  return [checkOut, ...nights].toSorted().at(-1) ?? checkOut;
}

/** A bill that was opened again keeps the day on which the guest left. */
function dayLeft(context: TenantContext, folioId: string): string {
  const { status, leftOn, checkOut } = reservations.get(context, folios.get(context, folioId).reservationId);
  return status === 'checked-out' ? (leftOn ?? checkOut) : today();
}

/**
 * A bill that is closed late belongs to the last morning of the stay, unless that month is locked. Before the day of
 * arrival was kept, the bill did not tell whether the guest had stayed on.
 */
function dayBilled(context: TenantContext, folio: StoredFolio, stay: StoredReservation, leftOn: string): string {
  const lastDay = stay.arrivedOn ? lastMorning(folio, stay.checkOut) : leftOn;
  return firstOpenDay(context, lastDay < leftOn ? lastDay : leftOn);
}

export function closeFolio(context: TenantContext, folioId: string, leftOn = dayLeft(context, folioId)): void {
  const folio = changeableFolio(context, folioId, leftOn);
  const { charges, companyShare = 0, balance } = sumsOf(context, folio);
  if (balance > 0)
    refuse(409, 'balance_owed', [
      `TSh ${balance.toLocaleString('en-US')} is still owed.`,
      `Bado TSh ${balance.toLocaleString('en-US')} zinadaiwa.`,
    ]);
  const stay = reservations.get(context, folio.reservationId);
  const billedOn = dayBilled(context, folio, stay, leftOn);
  const invoiceNumber = charges > companyShare ? raiseGuestInvoice(context, folio, billedOn) : undefined;
  const companyInvoices = billCompanies(context, folio, billedOn);
  folios.update(context, folioId, { status: 'closed', lines: folio.lines, invoiceNumber, companyInvoices });
  audit(context, folios, folioId, 'closed', folio.reservationCode);

  if (stay.status === 'checked-out') return;
  reservations.update(context, stay.reservationId, {
    status: 'checked-out',
    checkOut: lastMorning(folio, stay.checkOut),
    leftOn,
  });
  const room = rooms.find(context, stay.roomId);
  if (room && room.status !== 'ooo') rooms.update(context, room.roomId, { status: 'dirty' });
}

function voidInvoice(context: TenantContext, referenceNumber: string): void {
  const invoice = documents
    .list(context, { referenceNumber })
    .find((document) => document.sourceModule === 'hotel' && isInForce(document));
  if (!invoice) return;
  if (invoice.payments.some(({ advanceId }) => !advanceId)) {
    refuse(409, 'invoice_paid', [
      `${referenceNumber} has been paid. Delete that payment in Accounting first.`,
      `${referenceNumber} imeshalipwa. Futa malipo hayo kwenye Uhasibu kwanza.`,
    ]);
  }
  updateDocument(context, invoice, { status: 'voided' });
}

/**
 * Takes the invoices out of the books, and what was paid is the guest's money again. A guest who was checked out today
 * is back in the room, unless somebody else has it; later, only the bill is open again.
 */
export function reopenFolio(context: TenantContext, folioId: string): StoredFolio {
  const folio = folios.get(context, folioId);
  if (folio.status === 'open') refuse(409, 'folio_open', ['This folio is open.', 'Bili hii iko wazi.']);
  for (const number of [folio.invoiceNumber ?? [], folio.companyInvoices ?? []].flat()) voidInvoice(context, number);
  folios.update(context, folioId, { status: 'open', invoiceNumber: undefined, companyInvoices: undefined });
  audit(context, folios, folioId, 'reopened', folio.reservationCode);

  const { reservationId, roomId, leftOn } = reservations.get(context, folio.reservationId);
  if (leftOn === today() && !reservations.findBy(context, { roomId, status: 'checked-in' }))
    reservations.update(context, reservationId, { status: 'checked-in', leftOn: undefined });
  return folio;
}
