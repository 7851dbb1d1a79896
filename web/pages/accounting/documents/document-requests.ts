import type { AccountingDocument, DocumentInput, DocumentType } from '#contract/accounting/document.ts';
import { DOCUMENT_STATUSES } from '#contract/accounting/status-names.ts';
import { currencyCode } from '#contract/money.ts';
import { mapResult, type Query, type Result } from '#core/request.ts';
import type { Resource } from '#core/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { accountingApi, booksResource } from '../accounting-api.ts';

const DOCUMENTS = '/accounting/invoices';

/** Older records go by other names, and may lack what a newer one always has. */
interface Received extends AccountingDocument {
  id?: string;
  invoiceNumber?: string;
  terms?: string;
  validUntil?: string;
  expiryDate?: string;
}

type Reply = Received & { invoice?: Received };

function readDocument(received: Received): AccountingDocument {
  return {
    ...received,
    invoiceId: received.invoiceId ?? received.id,
    referenceNumber: received.referenceNumber ?? received.invoiceNumber ?? '',
    status: DOCUMENT_STATUSES.find((known) => known === received.status?.toLowerCase()) ?? received.status ?? 'draft',
    dueDate: received.dueDate || received.validUntil || received.expiryDate,
    termsAndConditions: received.termsAndConditions ?? received.terms,
    currencyCode: currencyCode(received.currencyCode),
    paidAmount: received.paidAmount ?? 0,
    outstandingAmount: received.outstandingAmount ?? (received.totalAmount ?? 0) - (received.paidAmount ?? 0),
    lines: received.lines ?? [],
    payments: received.payments ?? [],
  };
}

const readOne = (result: Result<Reply>) => mapResult(result, (reply) => readDocument(reply.invoice ?? reply));

export function documentPath(invoiceId: string, below = ''): string {
  return `${DOCUMENTS}/${encodeURIComponent(invoiceId)}${below}`;
}

export async function fetchDocuments(query: Query = {}, below = ''): Promise<Result<AccountingDocument[]>> {
  const result = await accountingApi.get<{ invoices?: Received[] }>(DOCUMENTS + below, { query });
  return mapResult(result, ({ invoices = [] }) => invoices.map(readDocument));
}

export async function fetchDocument(invoiceId: string): Promise<Result<AccountingDocument>> {
  return readOne(await accountingApi.get<Reply>(documentPath(invoiceId)));
}

export async function createDocument(input: DocumentInput): Promise<Result<AccountingDocument>> {
  return readOne(await accountingApi.post<Reply>(DOCUMENTS, { ...input, tenantId: tenantId() }));
}

/** Sends only what changes. A point-of-sale void may be answered with `pendingApproval` and nothing changed. */
export function updateDocument(invoiceId: string, changes: DocumentInput) {
  const body = { ...changes, invoiceId, tenantId: tenantId() };
  return accountingApi.put<{ pendingApproval?: boolean }>(documentPath(invoiceId), body);
}

/** Creates the document, or updates the stored one, and answers it as the server now holds it. */
export async function saveDocument(
  stored: AccountingDocument | undefined,
  input: DocumentInput,
): Promise<Result<AccountingDocument>> {
  if (!stored) return createDocument(input);
  const result = await accountingApi.put<Partial<Reply>>(documentPath(stored.invoiceId), {
    ...input,
    invoiceId: stored.invoiceId,
    tenantId: tenantId(),
  });
  return mapResult(result, (reply) => readDocument({ ...stored, ...(reply.invoice ?? reply) }));
}

export function trashDocument(invoiceId: string): Promise<Result> {
  return accountingApi.delete(documentPath(invoiceId));
}

const lists = new Map<string, Resource<AccountingDocument[]>>();

/** The documents of these types, one shared list for the whole page. They are sifted again, for a server that ignores the filter. */
export function documentsOfType(...types: DocumentType[]): Resource<AccountingDocument[]> {
  const read = async () => {
    const result = await fetchDocuments({ documentType: types.length === 1 ? types[0] : undefined });
    return mapResult(result, (all) => all.filter(({ documentType }) => types.includes(documentType)));
  };
  const list = lists.get(types.join()) ?? booksResource(read);
  lists.set(types.join(), list);
  return list;
}
