import type { DocumentQuery } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import type { LedgerSide } from '#contract/accounting/open-items.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { inOrder } from '#contract/in-order.ts';
import { ALL_TIME, inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import { mapResult, succeed, type Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { prepareNames, withPresentNames } from '#features/financial-data/present-names.ts';
import { withWalkInName } from '#features/financial-data/walk-in-name.ts';
import { accountingInQuery, booksResource, booksVersion } from '../accounting-api.ts';
import { fetchDocuments } from '../documents/document-requests.ts';
import { fetchJournalEntries } from '../journals/journal-requests.ts';
import { timeframeResource } from '../timeframe/timeframe-books.ts';

/** A server may keep a cash sale as a kind of its own. It counts as an invoice. */
function asReported(served: AccountingDocument): AccountingDocument {
  const document = withWalkInName(served);
  return String(document.documentType) === 'sales-receipt' ? { ...document, documentType: 'invoice' } : document;
}

type DocumentPart = Omit<DocumentQuery, 'tenantId'>;

/** What a server has sent that was asked for a part and knows no parts. It then serves all the reports. */
let unasked: AccountingDocument[] | undefined;
let knowsParts = true;

const allDocuments = booksResource(async () => {
  const documents = unasked ? succeed(unasked) : await fetchDocuments();
  unasked = undefined;
  return documents.ok ? succeed(await withPresentNames(documents.data.map(asReported))) : documents;
});

async function fetchPart(part: DocumentPart): Promise<Result<AccountingDocument[]>> {
  prepareNames();
  const read = await accountingInQuery.call('GET /accounting/invoices', { query: { ...part, offset: 0 } });
  if (!read.ok) return read;
  const documents = (Array.isArray(read.data) ? read.data : (read.data.invoices ?? [])).map(documentFrom);
  if (!Array.isArray(read.data) && read.data.offset !== undefined)
    return succeed(await withPresentNames(documents.map(asReported)));
  knowsParts = false;
  unasked = documents;
  return allDocuments.reload();
}

let latest: { key: string; documents: Resource<AccountingDocument[]> } | undefined;

/** Read once for all the reports that ask for the same part. */
function readPart(part: DocumentPart, period: Period | undefined): Promise<Result<AccountingDocument[]>> {
  if (!knowsParts || !period || period.start === ALL_TIME.start) return allDocuments.load();
  const key = JSON.stringify([booksVersion.peek(), part]);
  if (latest?.key !== key) latest = { key, documents: createResource(() => fetchPart(part)) };
  return latest.documents.load();
}

/** Documents that were issued in the period, of every kind unless one is asked for. A server may send others too. */
export const documentsIn = (
  period: Period | undefined,
  only: Pick<DocumentQuery, 'summed' | 'includeLines' | 'documentType'> = {},
) => readPart({ periodStart: period?.start, periodEnd: period?.end, ...only }, period);

/** Those that were paid in it, whenever they were issued. */
export const documentsPaidIn = (period: Period, only: Pick<DocumentQuery, 'includeLines'> = {}) =>
  readPart({ paidStart: period.start, paidEnd: period.end, ...only }, period);

export const timeframeDocuments = timeframeResource((period) => documentsIn(period));
export const timeframeSales = timeframeResource((period) => documentsIn(period, { summed: 'salesperson' }));

/** What `openItems` needs of a side. A refund is known by its line. */
async function fetchOpen(
  types: DocumentType[],
  part: Pick<DocumentQuery, 'open' | 'summed'> = { open: 1 },
): Promise<Result<AccountingDocument[]>> {
  prepareNames();
  const kinds = types.map((type) => fetchDocuments(type, { ...part, ...(type !== 'expense' && { includeLines: 0 }) }));
  const documents: AccountingDocument[] = [];
  for (const kind of await Promise.all(kinds)) {
    if (!kind.ok) return kind;
    documents.push(...kind.data);
  }
  return succeed(await withPresentNames(documents));
}

const KINDS: Record<LedgerSide, DocumentType[]> = {
  sales: ['invoice', 'credit_note', 'expense'],
  purchases: ['bill', 'expense', 'vendor_credit'],
};

/** What is owed, and the credits that count against it. */
export const openDocuments: Record<LedgerSide, Resource<AccountingDocument[]>> = {
  sales: booksResource(() => fetchOpen(KINDS.sales)),
  purchases: booksResource(() => fetchOpen(KINDS.purchases)),
};

/** All that was ever billed, paid and held. What is settled may come as sums. */
export const accountsOf = (side: LedgerSide) => fetchOpen([...KINDS[side], 'customer_advance'], { summed: 'settled' });

/** Oldest first. */
export async function postedEntries(period?: Period) {
  return mapResult(await fetchJournalEntries(period), (entries) =>
    entries
      .filter((entry) => entry.status === 'posted' && inPeriodOrUndated(entry.postedAt, period))
      .toReversed()
      .toSorted((first, second) => inOrder(first.postedAt, second.postedAt)),
  );
}

export const timeframeEntries = timeframeResource(postedEntries);

/** Two reads at once. The first failure is the failure of both. */
export async function both<First, Second>(
  first: Promise<Result<First>>,
  second: Promise<Result<Second>>,
): Promise<Result<[First, Second]>> {
  const [one, other] = await Promise.all([first, second]);
  if (!one.ok) return one;
  return other.ok ? succeed([one.data, other.data]) : other;
}
