/*
 * Turns accounting documents into the DocumentData that a print layout draws, one builder for each
 * kind of paper. The builders start from the head that identity makes, then add priced lines with
 * totals from amounts, or unpriced lines from logistics. The pieces are merged by object spread,
 * so a key written later replaces the same key from an earlier spread, and the order matters. All
 * of it is synchronous: the customer, payment details and held amount must already be in the
 * PrintSource, and line pictures and units come from whatever item catalogue is loaded by then.
 */
import { isWhollyCredited } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isOnlyWithheld } from '#contract/accounting/held-money.ts';
import { withVatApart } from '#contract/accounting/old-debts.ts';
import type { Customer } from '#contract/accounting/party.ts';
import { printedTerms } from '#contract/accounting/payment-terms.ts';
import { shownSettlement, shownTotals } from '#contract/accounting/shown-sums.ts';
import type { DocumentData, PrintRow, SummaryRow } from '#contract/documents/document-data.ts';
import { inWords } from '#contract/wording.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { customerFacingNotes } from '#documents/text/closing-texts.ts';
import { formatCurrency, formatDate } from '#documents/text/print-formats.ts';
import { customerCard, lineWithAmounts, lineWithoutAmounts } from './print-parts.ts';

// Printed documents are in English, whatever the language of the screen.

/** A document and what its print model draws on. */
export interface PrintSource {
  /**
   * For a receipt this is the invoice that was paid, not a record of the payment.
   */
  document: AccountingDocument;
  /** The invoice that a credit note, delivery note or packing slip follows. */
  invoice?: AccountingDocument | undefined;
  /**
   * May be missing: the customer card then prints from the names and contact details stored on the
   * document.
   */
  customer?: Customer | undefined;
  /** Sanitised: the document's own instructions, or the company's. */
  paymentDetails?: string;
  /**
   * Used as the salesperson on delivery notes and packing slips when neither the document nor its
   * invoice names one.
   */
  memberName?: string;
  /** What is still held for the customer of what credit notes left beyond this invoice's debt. */
  heldAmount?: number | undefined;
}

/** Rows without a value are left out. */
function rows(values: Record<string, string | undefined>): PrintRow[] {
  // Rows print in the order the labels are written. Empty text is dropped just like undefined, so
  // a caller that must keep a row passes a fallback such as '—'.
  return Object.entries(values).flatMap(([label, value]) => (value ? { label, value } : []));
}

/** Whom it is printed for. A note goes with the goods, to the customer whom its invoice has by now. */
export function addressedDocument({
  document,
  invoice,
}: Pick<PrintSource, 'document' | 'invoice'>): AccountingDocument {
  // Only a credit note that has a customerId keeps its own party when an invoice is given. A
  // delivery note takes the invoice's party even if it stores a customer itself.
  const hasOwnParty = document.documentType === 'credit_note' && document.customerId !== '';
  return invoice && !hasOwnParty ? invoice : document;
}

function identity(source: PrintSource) {
  const { document, invoice, customer } = source;
  // Only the party may come from the invoice. Number, dates, status and notes stay those of the
  // document being printed.
  const addressed = addressedDocument(source);
  // These are starting values that a builder may replace: an invoice filters the notes, a receipt
  // blanks them and sets its own number and date, and a packing slip clears the status label.
  return {
    documentId: document.invoiceId,
    referenceNumber: document.referenceNumber,
    customerId: addressed.customerId || document.customerId,
    counterparty: customerCard(addressed, customer),
    issueDate: formatDate(document.issueDate || document.createdAt),
    statusLabel: inWords(document.status),
    salesPersonName: document.salesPersonName || invoice?.salesPersonName || '',
    notes: document.notes,
    footerText: '',
  };
}

/**
 * Formats in the document's own currency. The emphasis goes to closing figures such as the total
 * and the balance due.
 */
function summaryRow({ currencyCode }: AccountingDocument, label: string, amount: number, emphasis = false): SummaryRow {
  return { label, value: formatCurrency(amount, currencyCode), emphasis };
}

function amounts(stored: AccountingDocument, totalLabel: string) {
  // Lines, totals and summary rows below must all read this result and not the stored record, or
  // they would rest on different bases.
  const document = withVatApart(stored);
  const { currencyCode, exchangeRate, subtotalAmount, taxAmount, totalAmount, termsAndConditions = '' } = document;
  // The Subtotal and Tax rows print these figures, while the fields subtotalAmount and taxAmount
  // carry the document's own. The total row prints totalAmount directly.
  const shown = shownTotals(document, currencyCode);
  return {
    currencyCode,
    currency: currencyCode,
    exchangeRate,
    subtotalAmount,
    taxAmount,
    totalAmount,
    totalText: formatCurrency(totalAmount, currencyCode),
    termsAndConditions,
    lines: document.lines.map((line) => lineWithAmounts(line, currencyCode)),
    summaryRows: [
      summaryRow(document, 'Subtotal', shown.subtotalAmount),
      summaryRow(document, 'Tax', shown.taxAmount),
      summaryRow(document, totalLabel, totalAmount, true),
    ],
  };
}

/** What has come in for an invoice, what became of anything beyond its debt, and what is left. */
function settlementRows({ document, heldAmount }: PrintSource): SummaryRow[] {
  const shown = shownSettlement(document, document.currencyCode);
  const { paidAmount, creditedAmount, outstandingAmount } = shown;
  // A given heldAmount is capped at what the document shows as held, and without one the whole sum
  // counts as still held. With 500 shown and 200 given, the rows read 200 held and 300 used or
  // refunded. A given 0 is respected, so the full 500 then counts as used or refunded.
  const held = Math.min(heldAmount ?? shown.heldAmount, shown.heldAmount);
  // The first and last rows print even at zero; the ones between appear only when there is an
  // amount.
  return [
    summaryRow(document, isOnlyWithheld(document) ? 'Tax withheld' : 'Paid', paidAmount),
    ...(creditedAmount > 0 ? [summaryRow(document, 'Credited', creditedAmount)] : []),
    ...(held > 0 ? [summaryRow(document, 'Held for you', held)] : []),
    ...(shown.heldAmount > held ? [summaryRow(document, 'Used or refunded', shown.heldAmount - held)] : []),
    summaryRow(document, 'Balance Due', outstandingAmount, true),
  ];
}

export function invoiceModel(source: PrintSource): DocumentData {
  const { document } = source;
  // These go into the model as stored. The settlement rows get theirs through shownSettlement
  // instead.
  const { status, paidAmount, outstandingAmount } = document;
  const paymentTerms = printedTerms(document);
  const head = identity(source);
  const priced = amounts(document, 'Total');
  // An invoice without a reference number goes by its id, both in the heading and in the sentence
  // asking the payer to quote it.
  const referenceNumber = document.referenceNumber || document.invoiceId;
  const dueDate = formatDate(document.dueDate);
  // The summaryRows and notes below must follow the two spreads, because they replace keys of the
  // same name. The '—' for a missing due date stands only in the printed row, while the dueDate
  // field stays empty. The default payment sentence is escaped because paymentDetails carries
  // HTML, and a reference number could hold markup characters.
  return {
    ...head,
    ...priced,
    documentType: 'invoice',
    title: 'Invoice',
    subtitle: document.subject ?? '',
    referenceNumber,
    dueDate,
    paymentTerms,
    paidAmount,
    outstandingAmount,
    watermark: status.toLowerCase() === 'paid' && !isWhollyCredited(document) ? 'PAID' : '',
    metaRows: rows({
      'Invoice Date': head.issueDate,
      'Due Date': dueDate || '—',
      Terms: paymentTerms,
      Currency: document.currencyCode,
      Salesperson: head.salesPersonName,
      Status: inWords(status),
    }),
    linesHeading: 'Invoice Items',
    summaryTitle: 'Amount Summary',
    summaryRows: [...priced.summaryRows, ...settlementRows(source)],
    notes: customerFacingNotes(document.notes),
    paymentTitle: 'Payment Instructions',
    paymentDetails: source.paymentDetails || escapeHtml(`Please quote invoice ${referenceNumber} when making payment.`),
  };
}

export function quotationModel(source: PrintSource): DocumentData {
  const { document } = source;
  const head = identity(source);
  // A quotation keeps the end of its validity in dueDate. When that is empty, the row and the
  // notice each fall back to a wording of 30 days, but the dueDate field stays empty.
  const validUntil = formatDate(document.dueDate);
  return {
    ...head,
    ...amounts(document, 'Total Estimate'),
    documentType: 'quotation',
    title: 'Quotation',
    subtitle: document.subject ?? '',
    referenceNumber: document.referenceNumber || document.invoiceId,
    dueDate: validUntil,
    metaRows: rows({
      'Quote Date': head.issueDate,
      'Valid Until': validUntil || '30 days from issue',
      Currency: document.currencyCode,
      Salesperson: head.salesPersonName,
      Status: inWords(document.status),
    }),
    linesHeading: 'Quotation Items',
    summaryTitle: 'Quote Summary',
    notesTitle: 'Notes / Terms',
    paymentTitle: 'Payment Details',
    paymentDetails: source.paymentDetails ?? '',
    noticeTitle: 'Validity',
    notice: `This quotation is valid until ${validUntil || '30 days from the date of issue'}.`,
  };
}

/**
 * Gives '' when there is no invoice, so that invoiceReferenceOf can go on to the reference stored
 * on the document.
 */
const referenceOf = (invoice: AccountingDocument | undefined) => invoice?.referenceNumber || invoice?.invoiceId || '';

/** The document itself names its invoice too, for when that can't be read. */
const invoiceReferenceOf = ({ document, invoice }: PrintSource) =>
  referenceOf(invoice) || document.linkedReference || '';

export function creditNoteModel(source: PrintSource): DocumentData {
  const { document } = source;
  const head = identity(source);
  const invoiceReference = invoiceReferenceOf(source);
  // Amounts keep the sign they are stored with, and the watermark doesn't depend on the status.
  // The notes print as stored under the heading Credit Reason, without the filter that invoices
  // apply.
  return {
    ...head,
    ...amounts(document, 'Total Credit'),
    documentType: 'credit-note',
    title: 'Credit Note',
    invoiceReference,
    originalInvoiceNumber: invoiceReference,
    watermark: 'CREDIT',
    metaRows: rows({
      'Credit Date': head.issueDate,
      'Original Invoice': invoiceReference || '—',
      Status: inWords(document.status) || 'Issued',
    }),
    linesHeading: 'Credited Items',
    summaryTitle: 'Credit Summary',
    notesTitle: 'Credit Reason',
  };
}

function logistics(source: PrintSource, signedBy: string[]) {
  const { document, invoice, memberName = '' } = source;
  const head = identity(source);
  // The invoice's currency wins over the document's own, although the lines here carry no amounts.
  const { currencyCode } = invoice ?? document;
  // A document without lines of its own lists those of its invoice; with neither, the list is
  // empty and no error is raised.
  return {
    ...head,
    salesPersonName: head.salesPersonName || memberName,
    currencyCode,
    currency: currencyCode,
    invoiceReference: invoiceReferenceOf(source),
    lines: (document.lines.length > 0 ? document.lines : (invoice?.lines ?? [])).map(lineWithoutAmounts),
    signatureBlocks: signedBy.map((label) => ({ label, hint: 'Name and signature' })),
  };
}

export function deliveryNoteModel(source: PrintSource): DocumentData {
  const { status, shippingMethod = '', trackingNumber = '', deliveryAddress } = source.document;
  // The signature blocks print in the order of these labels.
  const note = logistics(source, ['Delivered By', 'Received By']);
  // A missing shipping method or tracking number leaves its row out, but a missing invoice
  // reference prints as '—'.
  return {
    ...note,
    documentType: 'delivery-note',
    title: 'Delivery Note',
    status,
    deliveryAddress: deliveryAddress || source.invoice?.deliveryAddress || '',
    shippingMethod,
    trackingNumber,
    metaRows: rows({
      'Delivery Date': note.issueDate,
      'Invoice Ref': note.invoiceReference || '—',
      Shipping: shippingMethod,
      'Tracking #': trackingNumber,
      Status: inWords(status) || 'Prepared',
    }),
    linesHeading: 'Delivered Items',
    notesTitle: 'Delivery Notes',
  };
}

export function packingSlipModel(source: PrintSource): DocumentData {
  // The default applies only when the count is undefined. A stored 0 prints as "0", since that
  // text is not empty and passes through rows.
  const { packageCount = 1 } = source.document;
  const slip = logistics(source, ['Packed By', 'Checked By']);
  // The undefined statusLabel cancels the one that came with the spread. Items counts lines and
  // not pieces: two lines of 10 and 5 pieces print as 2.
  return {
    ...slip,
    documentType: 'packing-slip',
    title: 'Packing Slip',
    statusLabel: undefined,
    packageCount,
    metaRows: rows({
      'Packing Date': slip.issueDate,
      'Invoice Ref': slip.invoiceReference || '—',
      Packages: String(packageCount),
      Items: String(slip.lines.length),
    }),
    linesHeading: 'Packed Items',
    notesTitle: 'Special Instructions',
    noticeTitle: 'Packing Checklist',
    notice: 'Verify quantities and package condition before dispatch.',
  };
}

/** Stands in for the tax authority's own PDF, under the fiscal receipt's number and verification code. */
export function receiptModel(
  source: PrintSource,
  fiscal: {
    /**
     * Has no fallback: when missing, it still replaces the document's number in the head with
     * undefined.
     */
    receiptNumber?: string;
    verificationCode?: string;
    /**
     * When this gives no date, the receipt bears the issue date of the invoice.
     */
    paidAt?: string | undefined;
    /** The one payment that this paper proves, where an invoice was paid in parts. */
    payment?: { amount?: number; paymentMethod?: string } | undefined;
  },
): DocumentData {
  const { document } = source;
  const head = identity(source);
  const priced = amounts(document, 'Total');
  const issueDate = formatDate(fiscal.paidAt) || head.issueDate;
  const { amount, paymentMethod = '' } = fiscal.payment ?? {};
  const invoiceReference = referenceOf(document);
  // An invoice of 1,000 paid as 400 and then 600 can show This Payment 600 above a Paid row of
  // 1,000, because the settlement rows cover the whole invoice. Without an amount, or with 0, the
  // payment row is left out.
  return {
    ...head,
    ...priced,
    issueDate,
    documentType: 'receipt',
    title: 'Receipt',
    referenceNumber: fiscal.receiptNumber,
    invoiceReference,
    paidAmount: document.paidAmount,
    notes: '',
    metaRows: rows({
      'Receipt Date': issueDate,
      'Invoice Ref': invoiceReference,
      'Payment Method': inWords(paymentMethod),
      'Verification Code': fiscal.verificationCode,
    }),
    linesHeading: 'Items',
    summaryTitle: 'Amount Summary',
    summaryRows: [
      ...priced.summaryRows,
      ...(amount ? [summaryRow(document, 'This Payment', amount, true)] : []),
      ...settlementRows(source),
    ],
  };
}
