import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import type { LedgerSide } from '#contract/accounting/open-items.ts';
import { inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import { mapResult, succeed, type Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { withPresentNames } from '#features/financial-data/present-names.ts';
import { booksResource } from '../accounting-api.ts';
import { fetchDocuments } from '../documents/document-requests.ts';
import { fetchJournalEntries } from '../journals/journal-requests.ts';
import { timeframeResource } from '../timeframe/timeframe-books.ts';

/** A server may keep a cash sale as a kind of its own. It counts as an invoice. */
function asReported(document: AccountingDocument): AccountingDocument {
  return String(document.documentType) === 'sales-receipt' ? { ...document, documentType: 'invoice' } : document;
}

/** Documents of every kind, read once for all the reports. */
export const allDocuments = booksResource(async () => {
  const documents = await fetchDocuments();
  return documents.ok ? succeed(await withPresentNames(documents.data.map(asReported))) : documents;
});

/** What `openItems` needs of a side. A refund is known by its line. */
async function fetchOpen(types: DocumentType[]): Promise<Result<AccountingDocument[]>> {
  const kinds = types.map((type) => fetchDocuments(type, { open: 1, ...(type !== 'expense' && { includeLines: 0 }) }));
  const documents: AccountingDocument[] = [];
  for (const kind of await Promise.all(kinds)) {
    if (!kind.ok) return kind;
    documents.push(...kind.data);
  }
  return succeed(await withPresentNames(documents));
}

/** What is owed, and the credits that count against it. */
export const openDocuments: Record<LedgerSide, Resource<AccountingDocument[]>> = {
  sales: booksResource(() => fetchOpen(['invoice', 'credit_note', 'expense'])),
  purchases: booksResource(() => fetchOpen(['bill', 'expense', 'vendor_credit'])),
};

/** Oldest first. */
export async function postedEntries(period?: Period) {
  return mapResult(await fetchJournalEntries(period), (entries) =>
    entries
      .filter((entry) => entry.status === 'posted' && inPeriodOrUndated(entry.postedAt, period))
      .toReversed()
      .toSorted((first, second) => first.postedAt.localeCompare(second.postedAt)),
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
