import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentInput, PaymentInput } from '#contract/accounting/document.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { soldLines } from '#contract/accounting/sold-lines.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { getActiveBranchId, getActiveWarehouseId } from '#core/session/active-location.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { tenantId } from '#core/session/session-store.ts';
import { withStoredWalkIn } from '#features/financial-data/walk-in-name.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { accountingInQuery } from '../accounting-api.ts';
import { at, fetchDocument, fetchDocuments, readDocument } from './document-requests.ts';

/** Changes stand apart from `document-requests.ts`, which every list loads before its first paint. */
const CHANGE = 'PUT /accounting/invoices/:invoiceId';

/**
 * The invoice that was made from an order or a quotation, if there is one. A conversion that was cut short leaves one of
 * which the other document does not know, and the customer must not be billed again.
 */
export async function findInvoiceFrom(
  link: { linkedDocumentId: string } | { convertedFromQuoteId: string },
): Promise<Result<AccountingDocument | undefined>> {
  const query = { documentType: 'invoice', ...link, includeLines: 0 } as const;
  const result = await accountingInQuery.rows('GET /accounting/invoices', 'invoices?', { query });
  const isMadeFrom = (document: AccountingDocument) =>
    document.documentType === 'invoice' &&
    document.status !== 'voided' &&
    ('linkedDocumentId' in link
      ? document.linkedDocumentId === link.linkedDocumentId
      : document.convertedFromQuoteId === link.convertedFromQuoteId);
  return mapResult(result, (invoices) => invoices.map(documentFrom).find(isMadeFrom));
}

/** A document with what its credits have left of its lines, for another credit to take back. */
export async function leftToCredit(document: AccountingDocument): Promise<Result<AccountingDocument>> {
  if (document.creditedAmount <= 0) return succeed(document);
  const type = document.documentType === 'invoice' ? 'credit_note' : 'vendor_credit';
  const linked = await fetchDocuments(type, { linkedDocumentId: document.invoiceId });
  return mapResult(linked, (credits) => {
    const own = credits.filter((credit) => credit.linkedDocumentId === document.invoiceId && isInForce(credit));
    return { ...document, lines: soldLines(document, own) };
  });
}

/**
 * The document to edit, as the server now holds it: a listed copy may be old, and would be saved over what
 * another member has changed since. It serves only while no server answers.
 */
export async function fetchForEditing(listed: AccountingDocument): Promise<Result<AccountingDocument>> {
  const current = await fetchDocument(listed.invoiceId);
  return !current.ok && isNetworkFailure(current) && listed.lines.length > 0 ? succeed(listed) : current;
}

/** Opens an editor on the document as it now stands, or says why it cannot be read. */
export async function editCurrent(
  listed: AccountingDocument,
  edit: (current: AccountingDocument) => unknown,
  reading: Promise<Result<AccountingDocument> | undefined> = forDialog(fetchForEditing(listed)),
) {
  const current = await reading;
  if (!current) return;
  if (current.ok) await edit(current.data);
  else toast(failureText(current, lang('This document was not found.', 'Hati hii haikupatikana.')), 'error');
}

/** A new document is sent without the texts and days that were left empty. */
export async function createDocument(input: DocumentInput): Promise<Result<AccountingDocument>> {
  const isGiven = ([, value]: [string, unknown]) => value !== '' && value !== undefined;
  const given: DocumentInput = Object.fromEntries(Object.entries(withStoredWalkIn(input)).filter(isGiven));
  const branchId = given.branchId ?? getActiveBranchId();
  const sellsHere = given.documentType === 'invoice' && branchId === getActiveBranchId();
  const shop = sellsHere && getActiveWarehouseId();
  const body = { ...(shop && { warehouseId: shop }), ...given, branchId, tenantId: tenantId() };
  // A credit note's goods come in where its invoice took them from.
  const headers = given.warehouseId ? headersAt(given) : undefined;
  const result = await accountingInQuery.call('POST /accounting/invoices', { body, headers });
  return mapResult(result, ({ invoice, ...reply }) => readDocument({ ...given, ...(invoice ?? reply) }));
}

/** Sends only what changes. */
export function updateDocument(invoiceId: string, changes: DocumentInput) {
  const body = { ...withStoredWalkIn(changes), invoiceId, tenantId: tenantId() };
  return accountingInQuery.call(CHANGE, { ...at(invoiceId), body });
}

/** Before it is sent: a draft would reach the customer marked as one. */
export function issueDocument(invoiceId: string) {
  return accountingInQuery.call(CHANGE, { ...at(invoiceId), body: { invoiceId, status: 'sent' } });
}

/** The void of a point-of-sale sale may be answered with `pendingApproval`, and nothing changed. */
export function voidDocument(invoiceId: string) {
  return accountingInQuery.call(CHANGE, { ...at(invoiceId), body: { status: 'voided' } });
}

/** Creates the document, or updates the stored one, and answers it as the server now holds it. */
export async function saveDocument(
  stored: AccountingDocument | undefined,
  input: DocumentInput,
): Promise<Result<AccountingDocument>> {
  if (!stored) return createDocument(input);
  const result = await updateDocument(stored.invoiceId, input);
  // The reply need not hold the record, which must then not be sent to the customer whom it had before.
  const written: DocumentInput = Object.fromEntries(Object.entries(input).filter(([, value]) => value !== undefined));
  // What is left to pay follows from new lines.
  const before = { ...stored, outstandingAmount: input.lines ? undefined : stored.outstandingAmount };
  return mapResult(result, ({ invoice, ...reply }) => readDocument({ ...before, ...written, ...(invoice ?? reply) }));
}

export function payDocument(invoiceId: string, payment: PaymentInput): Promise<Result> {
  return accountingInQuery.call('POST /accounting/invoices/:invoiceId/pay', { ...at(invoiceId), body: payment });
}

export function trashDocument(invoiceId: string): Promise<Result> {
  return accountingInQuery.call('DELETE /accounting/invoices/:invoiceId', at(invoiceId));
}
