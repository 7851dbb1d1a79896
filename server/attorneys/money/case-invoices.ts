/*
 * Turns the work and the client of a case into invoices in Accounting, and reads those invoices
 * back for the case file. An invoice belongs to a case through two fields, sourceModule and
 * sourceRecordId, and the lookups, the sharing rule and the hook for copies all rest on that pair.
 * Raising one runs through customerOf, which ties the client to an Accounting customer, then
 * createDocument, then a note on the timeline. Loading the module also registers two hooks: who
 * may read these invoices, and what happens to a scheduled copy of one.
 */
import { isInForce, shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import type { MatterPack } from '#contract/attorneys/case-records.ts';
import { readClientNotes } from '#contract/attorneys/client-notes.ts';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import { DEFAULT_TAX } from '#contract/attorneys/legal-fee-tax.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { PAID_FOR_CLIENTS } from '#contract/ledger/standard-accounts.ts';
import { roundMoney } from '#contract/money.ts';
import { documents, withCurrentStatus } from '#server/accounting/documents/document-store.ts';
import { IS_OPEN } from '#server/accounting/documents/open-documents.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { shareDocuments } from '#server/accounting/documents/shared-documents.ts';
import { passCorrectionsOn } from '#server/accounting/parties/corrected-client.ts';
import { customers, customersNamed } from '#server/accounting/parties/party-books.ts';
import { adoptTypedCustomers } from '#server/accounting/parties/typed-customers.ts';
import { adoptCopiesOf, schedules } from '#server/accounting/recurring/issue-due-documents.ts';
import { ownAccount } from '#server/ledger/accounts.ts';
import { mayUseBranch } from '#server/platform/company/branch-scope.ts';
import { can } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { inSight } from '../case-access.ts';
import { expenses, financeLinks, noteOnTimeline, timeEntries, trustIntents } from '../cases/case-file-records.ts';
import { clients, matters } from '../firm-records.ts';
import { workOn } from './case-work.ts';
import { linkStatus, payWhatIsHeld } from './paid-ahead.ts';

/**
 * Stored on each invoice raised here and used to find it again, so another value would cut
 * existing invoices off from their cases.
 */
export const SOURCE_MODULE = 'attorneys';
/**
 * Both the payment terms and the due date are made from this, so the two agree: an invoice raised
 * on 1 March says Net 14 and falls due on 15 March.
 */
const DAYS_TO_PAY = 14;

/**
 * Either right is enough, so a member who may only move trust money sees the invoices too.
 */
export function seesMoney(context: MemberContext): boolean {
  return can(context, firmRoles.right('billing.write')) || can(context, firmRoles.right('trust.write'));
}

/** The money side of a case file, as far as the member's role shows it. */
export function caseMoney(context: MemberContext, matterId: string): Partial<MatterPack> {
  const work = workOn(context, matterId);
  // Without a money right, a member who may enter time still gets the time and expenses of the
  // case, and anyone else gets an empty object.
  if (!seesMoney(context)) return can(context, firmRoles.right('time.write')) ? work : {};
  const links = financeLinks.list(context, { matterId }, { descending: true }).flatMap((link) => {
    const stored = documents.find(context, link.accountingInvoiceId);
    // The status of a payment link is worked out from its checkout session at each reading and is
    // not taken from the stored link.
    const told = link.kind === 'payment_link' ? { ...link, paymentStatus: linkStatus(context, link) } : link;
    // A link that names an invoice which is not found is dropped. One that names no invoice, such
    // as a trust deposit, is kept without invoice details.
    if (!stored) return link.accountingInvoiceId ? [] : told;
    const invoice = withCurrentStatus(stored);
    const standing = only(
      invoice,
      'referenceNumber',
      'totalAmount',
      'outstandingAmount',
      'currencyCode',
      'exchangeRate',
    );
    // Spread after the link, so the invoice's issue date replaces the link's own date. Links of
    // other kinds keep theirs, such as the day of a trust movement.
    const own = link.kind === 'invoice' ? { date: invoice.issueDate } : {};
    return { ...told, ...own, invoice: { ...standing, status: shownStatus(invoice) } };
  });
  return { ...work, financeLinks: links, trustIntents: trustIntents.list(context, { matterId }, { descending: true }) };
}

/** What is still owed on the cases that the member can see. */
export function unpaidCaseInvoices(context: TenantContext): AccountingDocument[] {
  // Made once and then asked for each invoice in the list.
  const isVisible = inSight(context);
  // The query narrows the list to open invoices; the filters then require one in force with
  // something left to pay, whose matter is found and in the member's sight.
  return documents
    .list(
      context,
      { documentType: 'invoice', sourceModule: SOURCE_MODULE },
      { conditions: [[IS_OPEN, context.tenantId]] },
    )
    .filter((invoice) => isInForce(invoice) && invoice.outstandingAmount > 0)
    .filter(({ sourceRecordId }) => matters.find(context, sourceRecordId) && isVisible({ matterId: sourceRecordId }));
}

/** For collecting its money, so it has been sent, and a former client's invoice is left to that client. */
export function invoiceOfCase(
  context: TenantContext,
  { matterId, clientId }: Matter,
  invoiceId: string | undefined,
): AccountingDocument {
  if (!invoiceId)
    refuse(400, 'invoice_required', ['Choose one of this case’s invoices.', 'Chagua moja ya ankara za shauri hili.']);
  const invoice = documents.find(context, invoiceId);
  // An unknown id and an invoice of another case get the same answer, so nobody learns from it
  // that the other invoice exists. It comes before the refusals below, which name the reference
  // number.
  if (invoice?.sourceRecordId !== matterId) refuseAsMissing('invoice');
  // The billed client is found through the customer on the invoice. If no client is linked to that
  // customer the invoice passes, and if several are, it is enough that the case's present client
  // is among them.
  const billed = clients.list(context, { customerId: invoice.customerId });
  if (billed.length > 0 && !billed.some((client) => client.clientId === clientId))
    refuse(409, 'invoice_of_former_client', [
      `${invoice.referenceNumber} was billed to this case’s former client.`,
      `${invoice.referenceNumber} ilitolewa kwa mteja wa zamani wa shauri hili.`,
    ]);
  if (!isInForce(invoice))
    refuse(409, 'invoice_not_sent', [
      `Send ${invoice.referenceNumber} before asking for its payment.`,
      `Tuma ${invoice.referenceNumber} kabla ya kuomba malipo yake.`,
    ]);
  return invoice;
}

/**
 * Schedules are reached through the invoices they were made from, as the lookup has no matter to
 * go by. Paused schedules are included, so a caller that wants only running ones must filter.
 */
function retainersOf(context: TenantContext, matterId: string) {
  const invoices = documents.list(context, { sourceModule: SOURCE_MODULE, sourceRecordId: matterId });
  return schedules.list(context, {
    sourceInvoiceId: { in: invoices.map(({ invoiceId }) => invoiceId) },
    status: { not: 'cancelled' },
  });
}

/** A case can be opened again, and a person then says whether its fee goes on. */
export function pauseRetainers(context: TenantContext, matterId: string): void {
  // A schedule that is already paused is left alone and keeps the reason it was paused for.
  const active = retainersOf(context, matterId).filter(({ status }) => status === 'active');
  const lastError = inBoth(['Paused when its case was closed.', 'Ilisitishwa shauri lake lilipofungwa.']);
  for (const { recurringId } of active) schedules.update(context, recurringId, { status: 'paused', lastError });
  // Nothing is noted when nothing was paused, so closing a case without a retainer adds no line to
  // its timeline.
  if (active.length > 0)
    noteOnTimeline(context, matterId, {
      kind: 'invoice',
      title: inBoth(['The recurring retainer is paused', 'Ada ya kujirudia imesitishwa']),
      summary: inBoth([
        'If the case is opened again, resume it in Accounting.',
        'Shauri likifunguliwa tena, iendeleze kwenye Uhasibu.',
      ]),
    });
}

/** Whoever takes a case over has agreed to no fee yet, and the former client owes none from then on. */
export function endRetainers(context: TenantContext, matterId: string): void {
  // Takes paused schedules as well as active ones, so a retainer that was paused when the case
  // closed ends too.
  const running = retainersOf(context, matterId);
  for (const { recurringId } of running) schedules.update(context, recurringId, { status: 'cancelled' });
  if (running.length > 0)
    noteOnTimeline(context, matterId, {
      kind: 'invoice',
      title: inBoth([
        'The recurring retainer of the former client has ended',
        'Ada ya kujirudia ya mteja wa zamani imesitishwa',
      ]),
    });
}

/** Lets whoever bills a case read and send its invoices without holding Accounting. */
function isOwnCaseInvoice(context: MemberContext, invoiceId: string): boolean {
  const invoice = documents.find(context, invoiceId);
  // The optional chaining also covers an id that finds no document: undefined differs from the
  // module's name, so the answer is false.
  if (invoice?.sourceModule !== SOURCE_MODULE || !seesMoney(context)) return false;
  const matter = matters.find(context, invoice.sourceRecordId);
  // A right to money is not enough by itself: the matter must exist and be in this member's sight.
  return matter !== undefined && inSight(context)(matter);
}

shareDocuments({ owns: isOwnCaseInvoice });

/**
 * The TIN in the notes wins. With || an empty one there falls back to the client's own field, and
 * a client with neither gets an empty string.
 */
const tinOf = ({ notes, tin = '' }: FirmClient) => readClientNotes(notes).tin || tin;

/**
 * Replaces the plain field with the TIN that counts, so both sides of a correction are compared on
 * the same footing wherever the TIN is kept.
 */
const detailsOf = (client: FirmClient) => ({ ...client, tin: tinOf(client) });

/** A name, a phone number or a TIN that comes late or is corrected. */
export function followClient(
  context: MemberContext,
  before: FirmClient,
  after: FirmClient & { customerId?: string },
): void {
  const account = { customerId: after.customerId, sourceModule: SOURCE_MODULE };
  // The link is cleared first because customerOf would otherwise return the linked customer
  // straight away. It is passed as a function, so the client is unlinked only if passCorrectionsOn
  // calls it.
  const meant = () => {
    clients.update(context, after.clientId, { customerId: undefined });
    return customerOf(context, after).customerId;
  };
  passCorrectionsOn(context, { ...account, meant }, detailsOf(before), detailsOf(after));
}

/**
 * Finds the Accounting customer of a case's client, or makes one, and answers with the customer
 * fields of an invoice. It also writes: the link is saved on the client, so a later call finds the
 * same customer at the first lookup.
 */
export function customerOf(context: TenantContext, { clientId }: Pick<Matter, 'clientId'>) {
  const client =
    clients.find(context, clientId) ??
    refuse(409, 'case_has_no_client', ['Link a client to this case first.', 'Unganisha mteja na shauri hili kwanza.']);
  const { displayName = '', email, phone } = client;
  const tin = tinOf(client);
  const [namesake] = customersNamed(context, displayName.trim());
  // Two clients may share a name, and never their invoices. Customers are told apart by their names.
  const isTaken = namesake && clients.findBy(context, { customerId: namesake.customerId });
  // Tried in order: the linked customer, a customer of the same name that no client holds, a new
  // one. If the name is taken, the new one gets a suffix from the phone, the email or the client's
  // id: a second client of the same name with phone 555 becomes "Name (555)".
  const customer =
    customers.find(context, client.customerId) ??
    (isTaken ? undefined : namesake) ??
    customers.insert(context, {
      displayName: isTaken ? `${displayName} (${phone || email || client.clientId})` : displayName,
      email,
      phone,
      tin,
    });
  const { customerId } = customer;
  // Runs only when the client had no customer until now; the value was read before the link is
  // saved below.
  if (!client.customerId) adoptTypedCustomers(context, [customer]);
  // Fills in a missing TIN and leaves one that the customer already has.
  if (tin && !customer.tin) customers.update(context, customerId, { tin });
  clients.update(context, client.clientId, { customerId });
  const contacts = { customerEmail: email, customerPhone: phone, customerTin: tin || customer.tin };
  // The name goes out without the suffix, so the invoice shows the client's plain name.
  return { customerId, customerName: displayName, ...contacts };
}

/** An invoice that nobody has been sent goes to the case's new client, as its work does. Without one it names nobody. */
export function redirectDrafts(context: TenantContext, matter: Matter): void {
  // Only drafts are fetched, so an invoice that was sent stays with the client it was billed to.
  const drafts = documents.list(context, {
    sourceModule: SOURCE_MODULE,
    sourceRecordId: matter.matterId,
    status: 'draft',
  });
  // Has the same keys as the result of customerOf. A field added there must be added here too, or
  // the former client's value would stay on a draft of a case without a client.
  const nobody = { customerId: '', customerName: '', customerEmail: '', customerPhone: '', customerTin: '' };
  for (const { invoiceId } of drafts)
    documents.update(context, invoiceId, matter.clientId ? { ...nobody, ...customerOf(context, matter) } : nobody);
}

/** Belongs to the case's branch, as its trust money does, whoever bills it. */
export function raiseInvoice(
  context: MemberContext,
  matter: Matter,
  status: 'draft' | 'sent',
  lines: LineInput[],
): AccountingDocument {
  const isOpen = matter.branchId !== undefined && mayUseBranch(context.member, matter.branchId);
  // customerOf is evaluated first, so a case without a client is refused before any document is
  // created.
  const invoice = createDocument(context, {
    ...customerOf(context, matter),
    branchId: isOpen ? matter.branchId : undefined,
    status,
    lines,
    subject: `${matter.matterNo} ${matter.title}`,
    paymentTerms: `Net ${DAYS_TO_PAY}`,
    dueDate: addDays(today(), DAYS_TO_PAY),
    sourceModule: SOURCE_MODULE,
    sourceRecordId: matter.matterId,
  });
  // Comes after the creation because the note needs the reference number.
  noteOnTimeline(context, matter.matterId, {
    kind: 'invoice',
    title: inBoth([`Invoice ${invoice.referenceNumber} raised`, `Ankara ${invoice.referenceNumber} imetolewa`]),
  });
  return invoice;
}

/**
 * The quantity is 1, so the unit price is the whole fee. Time and retainers share this line and so
 * bear the same tax rate.
 */
export const feeLine = (description: string, unitPrice: number): LineInput => ({
  description,
  quantity: 1,
  unitPrice,
  taxRate: DEFAULT_TAX.vatRate,
});

/** Holds the duty and fees that the firm lays out: an expense in Accounting debits it, and the client's invoice credits it. */
export const paidForClients = (context: TenantContext) => ownAccount(context, PAID_FOR_CLIENTS, 1470);

/** 90 minutes at 150,000 an hour are 225,000 and bear VAT; an expense is passed on at cost, zero-rated, and is no sale. */
export function draftInvoice(context: MemberContext, matter: Matter): AccountingDocument {
  // Reads the billing status that workOn derives, so work whose invoice was voided is due again.
  const isDue = (work: { billable: boolean; billingStatus: string }) =>
    work.billable && work.billingStatus === 'unbilled';
  const work = workOn(context, matter.matterId);
  // workOn lists the newest first; the invoice reads from the oldest on.
  const time = work.timeEntries.filter(isDue).toReversed();
  const costs = work.expenses.filter(isDue).toReversed();
  // Refused before anything is stored, so no empty draft is left behind.
  if (time.length + costs.length === 0)
    refuse(409, 'no_billable_lines', [
      'There is no billable time or expense to invoice.',
      'Hakuna muda wala gharama ya kuwekea ankara.',
    ]);

  // Time comes before expenses, and each line carries the id of its work, by which billingStatusOf
  // later sees whether the line is still there. The product is rounded once, after the division:
  // 45 minutes at 120,000 are 5,400,000 / 60 = 90,000.
  const invoice = raiseInvoice(context, matter, 'draft', [
    ...time.map(({ timeEntryId, narrative, minutes, rateSnapshot }) => ({
      ...feeLine(
        inBoth([
          `${narrative}\n${minutes} min at ${rateSnapshot.toLocaleString('en-US')} an hour`,
          `${narrative}\nDakika ${minutes}, bei ya saa ${rateSnapshot.toLocaleString('en-US')}`,
        ]),
        roundMoney((minutes * rateSnapshot) / 60),
      ),
      sourceRecordId: timeEntryId,
    })),
    ...costs.map(({ expenseId, description, amountTzs }) => ({
      description,
      quantity: 1,
      unitPrice: amountTzs,
      taxRate: 0,
      accountCode: paidForClients(context),
      sourceRecordId: expenseId,
    })),
  ]);
  const { invoiceId } = invoice;
  // hasOwnLine makes billingStatusOf look for the line. Without it the work would count as billed
  // while the invoice stands, even after its line was removed.
  const billed = { invoiceId, hasOwnLine: true };
  // Overwrites the id of an earlier invoice that was voided; requireWorkUnclaimed then refuses to
  // bring that one back with the same work.
  for (const { timeEntryId } of time) timeEntries.update(context, timeEntryId, billed);
  for (const { expenseId } of costs) expenses.update(context, expenseId, billed);
  // caseMoney lists invoices by these links, so without one the draft would not appear on the case
  // file.
  financeLinks.insert(context, { matterId: matter.matterId, kind: 'invoice', accountingInvoiceId: invoiceId });
  return invoice;
}

// A copy that a schedule issues does not pass through raiseInvoice, so this gives it what it
// lacks: the case, the link and the note. The case comes from the source invoice, the rest from
// the copy.
adoptCopiesOf(SOURCE_MODULE, (context, { sourceRecordId: matterId }, { invoiceId, referenceNumber, lines }) => {
  if (!matterId || !matters.find(context, matterId)) return;
  // The work was billed by the first invoice.
  const copied = lines.map((line) => ({ ...line, sourceRecordId: undefined }));
  // The update is evaluated first, and has to be: payWhatIsHeld reads the matter from the invoice
  // and returns it unpaid if there is none.
  payWhatIsHeld(
    context,
    documents.update(context, invoiceId, { sourceModule: SOURCE_MODULE, sourceRecordId: matterId, lines: copied }),
  );
  financeLinks.insert(context, { matterId, kind: 'invoice', accountingInvoiceId: invoiceId });
  noteOnTimeline(context, matterId, {
    kind: 'invoice',
    title: inBoth([`Invoice ${referenceNumber} raised`, `Ankara ${referenceNumber} imetolewa`]),
  });
});
