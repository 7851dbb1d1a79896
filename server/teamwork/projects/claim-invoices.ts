import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentInput, LineInput } from '#contract/accounting/document.ts';
import { taxKeptOn } from '#contract/accounting/held-money.ts';
import { dueDateFor, termsDays, termsText } from '#contract/accounting/payment-terms.ts';
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { awaitsDecision, type Claim } from '#contract/teamwork/project-money.ts';
import { projectName } from '#contract/teamwork/project-name.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { creditedBy, creditsOn, followDocumentsOf, observeDocuments } from '#server/accounting/documents/keep-books.ts';
import { keepTaxBack } from '#server/accounting/documents/payments.ts';
import { createDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { shareOfDocument, vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { refuse } from '#server/platform/refuse.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { claims, projects } from './project-records.ts';
import { withPrevious } from './undecided-claims.ts';

type Terms = Pick<DocumentInput, 'issueDate' | 'paymentTerms' | 'dueDate'>;

const SOURCE_MODULE = 'teamwork';
/** How long a client holds the retention of a project whose end nobody has set, or has moved. */
const RETENTION_DAYS = 365;

const figure = (amount: number) => amount.toLocaleString('en-US');

/** Retention is not due before handover, so neither ageing nor a reminder asks for it earlier. */
function retentionDueDate({ endDate = '' }: Pick<Project, 'endDate'>, issueDate: string): string {
  return endDate > issueDate ? endDate : addDays(issueDate, RETENTION_DAYS);
}

/** As on an invoice that somebody types. */
function companyTerms(context: TenantContext, issueDate: string): Terms {
  const { invoicePaymentTerms, invoiceDefaultPaymentTerms = '' } = readSettings(context);
  const paymentTerms = termsText(termsDays(invoicePaymentTerms ?? invoiceDefaultPaymentTerms) ?? 0);
  return { issueDate, paymentTerms, dueDate: dueDateFor(issueDate, paymentTerms) };
}

function issue(context: TenantContext, claim: Claim, line: Omit<LineInput, 'quantity' | 'taxRate'>, terms: Terms) {
  const { projectId, customerId } = projects.get(context, claim.projectId);
  return createDocument(context, {
    customerId,
    status: 'sent',
    projectId,
    ...terms,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: claim.claimId,
    lines: [{ ...line, quantity: 1, taxRate: vatRateOf(context) }],
  });
}

function invoiceRetention(context: TenantContext, claim: Claim, issueDate: string): string | undefined {
  const { certificateNo, retentionAmount = 0 } = claim;
  if (retentionAmount <= 0) return undefined;
  const project = projects.get(context, claim.projectId);
  const description = inBoth([
    `Retention of payment certificate ${certificateNo}\n${projectName(project)}\nDue at handover`,
    `Zuio la dhamana la cheti cha malipo ${certificateNo}\n${projectName(project)}\nHulipwa wakati wa makabidhiano`,
  ]);
  const terms = { issueDate, paymentTerms: 'Due at handover', dueDate: retentionDueDate(project, issueDate) };
  return issue(context, claim, { description, unitPrice: retentionAmount }, terms).invoiceId;
}

/**
 * Answers why, when no invoice could be raised. One invoice is for the work less retention, with the withholding tax
 * entered as kept back, so its balance is the certificate's net. The other is for the retention.
 */
export function raiseInvoices(context: TenantContext, claim: Claim, issueDate = today()): string | undefined {
  const { certificateNo, grossThisPeriod, retentionAmount = 0, whtAmount = 0 } = claim;
  const project = projects.get(context, claim.projectId);
  if (!customers.find(context, project.customerId))
    return inBoth(['the project is not linked to a customer', 'mradi haujaunganishwa na mteja']);
  if (grossThisPeriod === 0) return inBoth(['nothing priced was measured', 'hakuna kazi yenye bei iliyopimwa']);
  const english = [`Payment certificate ${certificateNo}`, projectName(project)];
  const swahili = [`Cheti cha malipo ${certificateNo}`, projectName(project)];
  if (retentionAmount > 0) {
    english.push(`Work done ${figure(grossThisPeriod)}, less retention ${figure(retentionAmount)}`);
    swahili.push(`Kazi iliyofanyika ${figure(grossThisPeriod)}, toa zuio la dhamana ${figure(retentionAmount)}`);
  }
  if (whtAmount > 0) {
    english.push(`Withholding tax kept back ${figure(whtAmount)}`);
    swahili.push(`Kodi ya zuio iliyozuiliwa ${figure(whtAmount)}`);
  }
  const description = inBoth([english.join('\n'), swahili.join('\n')]);
  const work = { description, unitPrice: roundMoney(grossThisPeriod - retentionAmount) };
  const invoice = issue(context, claim, work, companyTerms(context, issueDate));
  if (whtAmount > 0) keepTaxBack(context, invoice, whtAmount, certificateNo);
  claims.update(context, claim.claimId, {
    invoiceId: invoice.invoiceId,
    invoiceReference: invoice.referenceNumber,
    retentionInvoiceId: invoiceRetention(context, claim, issueDate),
  });
  return undefined;
}

/** One that is credited in full charges nothing any more. */
const stands = (document: AccountingDocument) =>
  isInForce(document) && (document.creditedAmount === 0 || document.creditedAmount < document.totalAmount);

const cashOn = ({ payments }: AccountingDocument) => sumBy(payments, ({ amount }) => amount);

/** Takes the invoices of a rejected certificate out of the books. What a client has paid stays theirs. */
export function voidInvoices(context: TenantContext, claim: Claim): void {
  const invoice = documents.find(context, claim.invoiceId);
  if (!invoice || !isInForce(invoice)) return;
  const paid = [invoice, documents.find(context, claim.retentionInvoiceId)].find((own) => own && cashOn(own) > 0);
  if (paid) {
    refuse(409, 'certificate_paid', [
      `${paid.referenceNumber} has payments. Credit ${invoice.referenceNumber} in full in Accounting: that keeps the money for the client, and the claim then awaits a decision again.`,
      `${paid.referenceNumber} ina malipo. Toa hati ya krediti ya ${invoice.referenceNumber} nzima kwenye Uhasibu: fedha zitabaki kuwa za mteja, na dai litasubiri uamuzi tena.`,
    ]);
  }
  updateDocument(context, invoice, { status: 'voided' });
}

function creditRest(context: TenantContext, invoice: AccountingDocument, issueDate: string | undefined): string {
  const { invoiceId, customerId, customerName, branchId, projectId, totalAmount, creditedAmount } = invoice;
  const description = invoice.lines[0]?.description ?? invoice.referenceNumber;
  const credit = createDocument(context, {
    documentType: 'credit_note',
    linkedDocumentId: invoiceId,
    customerId,
    customerName,
    branchId,
    projectId,
    issueDate,
    lines: [shareOfDocument({ description }, roundMoney(totalAmount - creditedAmount), invoice)],
  });
  return credit.invoiceId;
}

/** Keeping the tax back was to be part of a payment in full. Without one, the client has none of it to their credit. */
function dropKeptTax(
  context: TenantContext,
  invoice: AccountingDocument,
  { certificateNo }: Claim,
  day: string | undefined,
): void {
  const kept = taxKeptOn(invoice);
  if (kept > 0 && invoice.paidAmount < invoice.totalAmount) keepTaxBack(context, invoice, -kept, certificateNo, day);
}

const droppedTax = ({ payments }: AccountingDocument) =>
  payments.findLast(({ isKeptBack, withholdingTaxAmount }) => isKeptBack && withholdingTaxAmount < 0);

/** The claim awaits a decision again, and its retention goes the way of its invoice. */
function reopen(context: TenantContext, claim: Claim, invoice: AccountingDocument): void {
  const retention = documents.find(context, claim.retentionInvoiceId);
  claims.update(context, claim.claimId, {
    status: 'submitted',
    certifiedAt: undefined,
    invoiceId: undefined,
    invoiceReference: undefined,
    formerInvoiceId: invoice.invoiceId,
    retentionCreditId: undefined,
  });
  const isCredited = isInForce(invoice);
  // The rest goes on the day of the credit that took the work back.
  const creditDay = creditsOn(context, invoice)
    .map(({ issueDate }) => issueDate)
    .toSorted()
    .at(-1);
  if (isCredited) dropKeptTax(context, invoice, claim, creditDay);
  if (!retention || !stands(retention)) return;
  if (isCredited || cashOn(retention) > 0 || retention.creditedAmount > 0) {
    claims.update(context, claim.claimId, { retentionCreditId: creditRest(context, retention, creditDay) });
  } else updateDocument(context, retention, { status: 'voided' });
}

/** An invoice that comes back brings its certificate back with it, unless the claim has been decided anew. */
function certifyAgain(context: TenantContext, claim: Claim, invoice: AccountingDocument): void {
  const { invoiceId, referenceNumber: invoiceReference } = invoice;
  const { certificateNo, whtAmount = 0 } = claim;
  if (!awaitsDecision(claim) || claim.formerInvoiceId !== invoiceId) {
    refuse(409, 'certificate_decided', [
      `Payment certificate ${claim.certificateNo} no longer stands behind ${invoiceReference}. Certify the claim in Teamwork to invoice it again.`,
      `Cheti cha malipo ${claim.certificateNo} hakitumii tena ${invoiceReference}. Thibitisha dai kwenye Kazi za Timu ili kulitolea ankara tena.`,
    ]);
  }
  claims.update(context, claim.claimId, {
    lines: withPrevious(context, claim).lines,
    status: 'certified',
    certifiedAt: invoice.issueDate,
    invoiceId,
    invoiceReference,
    formerInvoiceId: undefined,
  });
  const dropped = droppedTax(invoice);
  if (dropped && taxKeptOn(invoice) === 0) keepTaxBack(context, invoice, whtAmount, certificateNo, dropped.paymentDate);
  // Without one, the invoice itself includes the retention.
  if (!claim.retentionInvoiceId) return;
  const credit = documents.find(context, claim.retentionCreditId);
  // Money that it held for the client may have been used since.
  if (credit && isInForce(credit) && credit.paidAmount === 0) updateDocument(context, credit, { status: 'voided' });
  const retention = documents.find(context, claim.retentionInvoiceId);
  if (retention?.status === 'voided') updateDocument(context, retention, { status: 'sent' });
  else if (!retention || !stands(retention))
    claims.update(context, claim.claimId, {
      retentionInvoiceId: invoiceRetention(context, claim, invoice.issueDate),
    });
}

/** A day or a client that is corrected on the invoice of the work is corrected on that of its retention too. */
function correctAlong(
  context: TenantContext,
  claim: Claim,
  before: AccountingDocument,
  after: AccountingDocument,
): void {
  const { issueDate, customerId } = after;
  const isRedated = issueDate !== before.issueDate;
  if (isRedated) claims.update(context, claim.claimId, { certifiedAt: issueDate });
  const retention = documents.find(context, claim.retentionInvoiceId);
  if (!retention || !isInForce(retention)) return;
  if (isRedated && retention.issueDate === before.issueDate) {
    const dueDate = retentionDueDate(projects.get(context, claim.projectId), issueDate);
    updateDocument(context, retention, { issueDate, dueDate });
  }
  const isUntouched = retention.payments.length === 0 && retention.creditedAmount === 0;
  if (customerId !== before.customerId && retention.customerId === before.customerId && isUntouched)
    updateDocument(
      context,
      documents.get(context, retention.invoiceId),
      only(after, 'customerId', 'customerName', 'customerEmail', 'customerPhone', 'customerTin', 'customerAddress'),
    );
}

// A certificate counts for as long as its invoice does.
followDocumentsOf(SOURCE_MODULE, (context, before, after) => {
  const claim = claims.find(context, before.sourceRecordId);
  if (!claim) return;
  const { invoiceId } = after;
  if (stands(before) === stands(after)) {
    if (invoiceId === claim.invoiceId && stands(after)) correctAlong(context, claim, before, after);
    return;
  }
  if (stands(after)) {
    const isOwn = claim.status === 'certified' && [claim.invoiceId, claim.retentionInvoiceId].includes(invoiceId);
    if (!isOwn) certifyAgain(context, claim, after);
  } else if (invoiceId === claim.invoiceId) reopen(context, claim, after);
});

// The day that is corrected on the credit of the work is also that of what went with it.
observeDocuments((context, credit, before) => {
  if (!before || credit.issueDate === before.issueDate || !isInForce(credit)) return;
  const invoice = creditedBy(context, credit);
  if (invoice?.sourceModule !== SOURCE_MODULE) return;
  const claim = claims.find(context, invoice.sourceRecordId);
  if (claim?.formerInvoiceId !== invoice.invoiceId) return;
  const rest = documents.find(context, claim.retentionCreditId);
  if (rest?.issueDate === before.issueDate) updateDocument(context, rest, only(credit, 'issueDate'));
  const dropped = droppedTax(invoice);
  if (dropped?.paymentDate !== before.issueDate) return;
  const { withholdingTaxAmount: tax, paymentDate } = dropped;
  const moved = keepTaxBack(context, invoice, tax, claim.certificateNo, credit.issueDate);
  keepTaxBack(context, moved, -tax, claim.certificateNo, paymentDate);
});

/** Retention falls due when the project ends, so it moves with that day. */
export function moveRetention(context: TenantContext, { projectId, endDate: dueDate }: Project): void {
  for (const { retentionInvoiceId } of claims.list(context, { projectId, status: 'certified' })) {
    const invoice = documents.find(context, retentionInvoiceId);
    if (dueDate && invoice && invoice.outstandingAmount > 0) updateDocument(context, invoice, { dueDate });
  }
}
