import type { DocumentQuery } from '#contract/accounting/document-requests.ts';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentInput, DocumentType, PaymentInput } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { soldLines } from '#contract/accounting/sold-lines.ts';
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, mapResult, type Result, succeed } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { getActiveBranchId, getActiveWarehouseId } from '#core/session/active-location.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { tenantId } from '#core/session/session-store.ts';
import { withStoredWalkIn, withWalkInName } from '#features/financial-data/walk-in-name.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { accountingInQuery, booksResource } from '../accounting-api.ts';

const READ_ONE = 'GET /accounting/invoices/:invoiceId';
const CHANGE = 'PUT /accounting/invoices/:invoiceId';

const places = new Map<string, ReturnType<typeof headersAt>>();

function readDocument(served: Parameters<typeof documentFrom>[0]): AccountingDocument {
  const document = withWalkInName(documentFrom(served));
  places.set(document.invoiceId, headersAt(document));
  return document;
}

/** A document's goods move where it was made, whichever shop is chosen by now. */
const at = (invoiceId: string) => ({ params: { invoiceId }, headers: places.get(invoiceId) });

/**
 * All of them, or those of one type, sifted again for a server that ignores the filter. It may ignore whatever else
 * `only` asks for, too, and one that refuses it is asked without.
 */
export async function fetchDocuments(
  documentType?: DocumentType,
  only: Pick<DocumentQuery, 'customerId' | 'linkedDocumentId' | 'open' | 'summed' | 'includeLines'> = {},
): Promise<Result<AccountingDocument[]>> {
  const ask = (query: Omit<DocumentQuery, 'tenantId'>) =>
    accountingInQuery.rows('GET /accounting/invoices', 'invoices?', { query });
  const narrowed = await ask({ documentType, ...only });
  const isRefused = !narrowed.ok && narrowed.status === 400 && Object.keys(only).length > 0;
  return mapResult(isRefused ? await ask({ documentType }) : narrowed, (invoices) =>
    invoices.map(readDocument).filter((document) => !documentType || document.documentType === documentType),
  );
}

/** As the server pages them, and without their lines unless said. */
export async function fetchDocumentPage(documentType: DocumentType, page: Omit<DocumentQuery, 'tenantId'>) {
  const query = { includeLines: 0, ...page, documentType } as const;
  const result = await accountingInQuery.call('GET /accounting/invoices', { query });
  return mapResult(result, (reply) => ({
    rows: (Array.isArray(reply) ? reply : (reply.invoices ?? [])).map(readDocument),
    ...(!Array.isArray(reply) && { total: reply.total, offset: reply.offset, outside: reply.outside }),
  }));
}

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

export async function fetchDocument(invoiceId: string): Promise<Result<AccountingDocument>> {
  const result = await accountingInQuery.call(READ_ONE, { params: { invoiceId } });
  const found = mapResult(result, (reply) => readDocument('invoice' in reply ? reply.invoice : reply));
  // An empty reply must not open as a blank document.
  return found.ok && !found.data.invoiceId ? { ok: false, status: 404, data: {} } : found;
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

const single = new Map<string, Resource<AccountingDocument>>();

/** One document with its lines, shared by whatever on the page follows it. */
export function documentWithId(invoiceId: string): Resource<AccountingDocument> {
  const document = single.get(invoiceId) ?? booksResource(() => fetchDocument(invoiceId));
  single.set(invoiceId, document);
  return document;
}

/** A listed document as it can be shown, printed or copied. A confidential one keeps its lines, and cannot be read alone. */
export async function withLines(listed: AccountingDocument): Promise<Result<AccountingDocument>> {
  return listed.lines.length > 0 || listed.isConfidential ? succeed(listed) : fetchDocument(listed.invoiceId);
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
export async function editCurrent(listed: AccountingDocument, edit: (current: AccountingDocument) => unknown) {
  const current = await fetchForEditing(listed);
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

export function newestFirst(documents: AccountingDocument[]): AccountingDocument[] {
  return documents.toSorted((first, second) => inOrder(second.issueDate, first.issueDate));
}

/** Each type is asked for alone: all documents together weigh many times more. */
async function fetchTypes(types: DocumentType[]): Promise<Result<AccountingDocument[]>> {
  const documents: AccountingDocument[] = [];
  for (const result of await Promise.all(types.map((type) => fetchDocuments(type)))) {
    if (!result.ok) return result;
    // Money given back to a customer is no expense.
    documents.push(...result.data.filter((document) => !isRefund(document)));
  }
  return succeed(newestFirst(documents));
}

const withoutLines = new Map<DocumentType, Resource<{ rows: AccountingDocument[] }>>();

/** All of a type without their lines, for a server that neither searches nor tells what another one does. */
export function listedDocuments(documentType: DocumentType): Resource<{ rows: AccountingDocument[] }> {
  const list = withoutLines.get(documentType) ?? booksResource(() => fetchDocumentPage(documentType, {}));
  withoutLines.set(documentType, list);
  return list;
}

const lists = new Map<string, Resource<AccountingDocument[]>>();

/** The documents of these types, the latest first: one shared list for the whole page. */
export function documentsOfType(...types: DocumentType[]): Resource<AccountingDocument[]> {
  const list = lists.get(types.join()) ?? booksResource(() => fetchTypes(types));
  lists.set(types.join(), list);
  return list;
}
