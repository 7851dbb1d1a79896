import type { DocumentQuery } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { inOrder } from '#contract/in-order.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { withWalkInName } from '#features/financial-data/walk-in-name.ts';
import { accountingInQuery, booksResource } from '../accounting-api.ts';

const READ_ONE = 'GET /accounting/invoices/:invoiceId';

const places = new Map<string, ReturnType<typeof headersAt>>();

export function readDocument(served: Parameters<typeof documentFrom>[0]): AccountingDocument {
  const document = withWalkInName(documentFrom(served));
  places.set(document.invoiceId, headersAt(document));
  return document;
}

/** A document's goods move where it was made, whichever shop is chosen by now. */
export const at = (invoiceId: string) => ({ params: { invoiceId }, headers: places.get(invoiceId) });

/**
 * All of them, or those of one type, sifted again for a server that ignores the filter. It may ignore whatever else
 * `only` asks for, too, and one that refuses it is asked without.
 */
export async function fetchDocuments(
  documentType?: DocumentType,
  only: Pick<DocumentQuery, 'customerId' | 'linkedDocumentId' | 'open' | 'summed' | 'includeLines'> = {},
  headers?: Record<string, string>,
): Promise<Result<AccountingDocument[]>> {
  const ask = (query: Omit<DocumentQuery, 'tenantId'>) =>
    accountingInQuery.rows('GET /accounting/invoices', 'invoices?', { query, headers });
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

export async function fetchDocument(invoiceId: string): Promise<Result<AccountingDocument>> {
  const result = await accountingInQuery.call(READ_ONE, { params: { invoiceId } });
  const found = mapResult(result, (reply) => readDocument('invoice' in reply ? reply.invoice : reply));
  // An empty reply must not open as a blank document.
  return found.ok && !found.data.invoiceId ? { ok: false, status: 404, data: {} } : found;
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

export function newestFirst(documents: AccountingDocument[]): AccountingDocument[] {
  return documents.toSorted((first, second) => inOrder(second.issueDate, first.issueDate));
}

/** Each type is asked for alone: all documents together weigh many times more. */
export async function fetchTypes(
  types: DocumentType[],
  headers?: Record<string, string>,
): Promise<Result<AccountingDocument[]>> {
  const documents: AccountingDocument[] = [];
  for (const result of await Promise.all(types.map((type) => fetchDocuments(type, {}, headers)))) {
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
