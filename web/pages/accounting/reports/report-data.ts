import { type DocumentQuery, IN_FORCE } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { taxSideOf, WITHHELD_ACCOUNTS } from '#contract/accounting/held-money.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import type { LedgerSide } from '#contract/accounting/open-items.ts';
import { otherTaxRates } from '#contract/accounting/other-tax.ts';
import type { ListedPayment } from '#contract/accounting/payment-requests.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { inOrder } from '#contract/in-order.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { ALL_TIME, inPeriodOrUndated, type Period, periodBounds } from '#contract/ledger/report-period.ts';
import type { QueryOf } from '#contract/requests.ts';
import { mapResult, succeed, type Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { prepareNames, withPresentNames } from '#features/financial-data/present-names.ts';
import { withWalkInName } from '#features/financial-data/walk-in-name.ts';
import { getTaxTypes } from '#features/taxes/tax-types.ts';
import { accountingData, accountingInQuery, booksResource, booksVersion } from '../accounting-api.ts';
import { fetchDocuments } from '../documents/document-requests.ts';
import { fetchEntryPage } from '../journals/journal-requests.ts';
import { timeframeResource } from '../timeframe/timeframe-books.ts';
import type { VatBooks } from './builders/tax-reports.ts';

/** A server may keep a cash sale as a kind of its own. It counts as an invoice. */
function asReported(served: AccountingDocument): AccountingDocument {
  const document = withWalkInName(served);
  return String(document.documentType) === 'sales-receipt' ? { ...document, documentType: 'invoice' } : document;
}

type DocumentPart = Omit<DocumentQuery, 'tenantId'>;

/** Some records, and how many there are where a server has left others out. */
export interface Listed<Row> {
  rows: Row[];
  total?: number | undefined;
}

export type ReadPage<Row> = (offset: number, limit: number) => Promise<Result<Listed<Row>>>;

let knowsParts = true;

/** The documents of the chosen branch, or of all. */
interface Source {
  headers: Record<string, string> | undefined;
  all: Resource<AccountingDocument[]>;
  /** What a server has sent that was asked for a part and knows no parts. It then serves all the reports. */
  unasked?: AccountingDocument[] | undefined;
}

function createSource(headers?: Source['headers']): Source {
  const source: Source = {
    headers,
    all: booksResource(async () => {
      const documents = source.unasked ? succeed(source.unasked) : await fetchDocuments(undefined, {}, headers);
      source.unasked = undefined;
      return documents.ok ? succeed(await withPresentNames(documents.data.map(asReported))) : documents;
    }),
  };
  return source;
}

const inView = createSource();

const everyBranch = createSource(EVERY_BRANCH);

/** For what an authority is told, whichever branch is chosen. */
export const ofCompany = () => (getActiveBranchId() ? everyBranch : inView);

/** A server may refuse what it does not know. */
const isUnknown = (read: Result<unknown>) => !read.ok && read.status === 400;

async function fetchPart(part: DocumentPart, source: Source): Promise<Result<Listed<AccountingDocument>>> {
  prepareNames();
  const { headers } = source;
  const read = await accountingInQuery.call('GET /accounting/invoices', { query: { offset: 0, ...part }, headers });
  if (read.ok) {
    const served = Array.isArray(read.data) ? { invoices: read.data } : read.data;
    const documents = (served.invoices ?? []).map(documentFrom);
    if ('offset' in served && served.offset !== undefined)
      return succeed({ rows: await withPresentNames(documents.map(asReported)), total: served.total });
    source.unasked = documents;
  } else if (!isUnknown(read)) return read;
  knowsParts = false;
  return mapResult(await source.all.reload(), (rows) => ({ rows }));
}

let latest: { key: string; documents: Resource<Listed<AccountingDocument>> } | undefined;

/** Read once for all the reports that ask for the same part. */
async function readPart(
  part: DocumentPart,
  period: Period | undefined,
  source: Source,
): Promise<Result<Listed<AccountingDocument>>> {
  const isAll = !part.summed && !part.limit && (!period || period.start === ALL_TIME.start);
  if (!knowsParts || isAll) return mapResult(await source.all.load(), (rows) => ({ rows }));
  const key = JSON.stringify([booksVersion.peek(), part, source.headers]);
  if (latest?.key !== key) latest = { key, documents: createResource(() => fetchPart(part, source)) };
  return latest.documents.load();
}

const rowsOf = <Row>(listed: Result<Listed<Row>>) => mapResult(listed, ({ rows }) => rows);

/** Documents that were issued in the period, of every kind unless one is asked for. A server may send others too. */
export const documentsIn = async (
  period: Period | undefined,
  only: Pick<DocumentQuery, 'summed' | 'includeLines' | 'documentType' | 'accountCode'> = {},
  source = inView,
) => rowsOf(await readPart({ periodStart: period?.start, periodEnd: period?.end, ...only }, period, source));

/** Latest first, with their lines unless said. */
export const documentPages =
  (period: Period, only: Omit<DocumentPart, 'offset' | 'limit'>): ReadPage<AccountingDocument> =>
  (offset, limit) =>
    readPart(
      { periodStart: period.start, periodEnd: period.end, status: IN_FORCE, ...only, offset, limit },
      period,
      inView,
    );

/** Those that were paid in it, whenever they were issued. */
export const documentsPaidIn =
  (
    period: Period,
    only: Pick<DocumentQuery, 'includeLines' | 'side' | 'withheld'>,
    source = inView,
  ): ReadPage<AccountingDocument> =>
  (offset, limit) =>
    readPart({ paidStart: period.start, paidEnd: period.end, ...only, offset, limit }, period, source);

/** What another one names, where it can be read. */
async function linkedTo(
  { linkedDocumentId: invoiceId }: AccountingDocument,
  { headers }: Source,
): Promise<AccountingDocument[]> {
  if (!invoiceId) return [];
  const read = await accountingInQuery.call('GET /accounting/invoices/:invoiceId', { params: { invoiceId }, headers });
  return read.ok ? [documentFrom('invoice' in read.data ? read.data.invoice : read.data)] : [];
}

/** Refunds that took back withheld tax, with the credits that they are of and what these have credited. */
export async function taxRefundsIn(period: Period): Promise<Result<AccountingDocument[]>> {
  const source = ofCompany();
  const on = (accountCode: string) => documentsIn(period, { documentType: 'expense', accountCode }, source);
  const reads = await both(on(ACCOUNT.receivables), on(WITHHELD_ACCOUNTS.purchases));
  if (!reads.ok) return reads;
  const refunds = reads.data.flat().filter((document) => isRefund(document) && taxSideOf(document));
  const credits = (await Promise.all(refunds.map((refund) => linkedTo(refund, source)))).flat();
  const credited = await Promise.all(credits.map((credit) => linkedTo(credit, source)));
  return succeed([...refunds, ...credits, ...credited.flat()]);
}

type PaymentQuery = Partial<QueryOf<'GET /accounting/payments'>>;

const fetchPayments = async (side: LedgerSide, period: Period, only: PaymentQuery, { headers }: Source) => {
  prepareNames();
  const query = { direction: side === 'sales' ? 'in' : 'out', side, ...periodBounds(period), ...only } as const;
  const read = await accountingData.call('GET /accounting/payments', { query, headers });
  if (!read.ok) return read;
  return succeed({ total: read.data.total, rows: await withPresentNames(read.data.payments ?? []) });
};

/** Latest first. Only a server that gives documents in pages is asked for them. */
export const paymentPages =
  (
    side: LedgerSide,
    period: Period,
    only: Pick<PaymentQuery, 'withheld'> = {},
    source = inView,
  ): ReadPage<ListedPayment> =>
  (offset, limit) =>
    fetchPayments(side, period, { ...only, offset, limit }, source);

export const paymentSums = async (
  side: LedgerSide,
  period: Period,
  only: Pick<PaymentQuery, 'withheld'> = {},
  source = inView,
) => rowsOf(await fetchPayments(side, period, { ...only, summed: 'rate' }, source));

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

const isPostedIn = (period: Period | undefined) => (entry: JournalEntry) =>
  entry.status === 'posted' && inPeriodOrUndated(entry.postedAt, period);

function oldestFirst(entries: JournalEntry[]): JournalEntry[] {
  return entries.toReversed().toSorted((first, second) => inOrder(first.postedAt, second.postedAt));
}

/** Without what `only` asks for, where a server refuses that. */
async function fetchEntries(
  period: Period | undefined,
  only: Partial<QueryOf<'GET /accounting/journal-entries'>>,
  { headers } = inView,
) {
  const bounds = period && periodBounds(period);
  const read = await fetchEntryPage({ ...bounds, ...only }, headers);
  return isUnknown(read) ? fetchEntryPage({ ...bounds }, headers) : read;
}

/** One entry for each account, with what was posted to it and in how many lines. */
export const entriesByAccount = async (period: Period) =>
  mapResult(await fetchEntries(period, { summed: 'account' }), ({ rows }) => rows);

/** What the VAT reports are made of. A server that doesn't add up sends the entries. */
export async function vatBooks(period: Period | undefined): Promise<Result<VatBooks>> {
  const reads = await both(
    documentsIn(period, { summed: 'month' }, ofCompany()),
    fetchEntries(period, { summed: 'vat' }, ofCompany()),
  );
  return mapResult(reads, ([documents, { vat, rows }]) => {
    const posted = vat ? { posted: vat } : { entries: rows.filter(isPostedIn(period)) };
    return { documents, otherRates: otherTaxRates(getTaxTypes()), ...posted };
  });
}

export const timeframeVat = timeframeResource(vatBooks);

/** Oldest first, though the server counts from the latest. */
export function entryPages(period: Period): ReadPage<JournalEntry> {
  let known: number | undefined;
  return async (offset, limit) => {
    const end = known === undefined ? limit : known - offset;
    const start = Math.max(end - limit, 0);
    const part = { status: 'posted', offset: start, limit: end - start };
    return mapResult(await fetchEntries(period, part), ({ rows, total, ...page }) => {
      known = page.offset === undefined ? undefined : total;
      return { rows: oldestFirst(rows.filter(isPostedIn(period))), total: known };
    });
  };
}

export const countEntries = async (period: Period) =>
  mapResult(await fetchEntries(period, { status: 'posted', offset: 0, limit: 1 }), ({ rows, total, offset }) =>
    offset === undefined ? rows.filter(isPostedIn(period)).length : (total ?? 0),
  );

/** What was posted to one account, oldest first, and what the lines before these come to. */
export const fetchPostings = (period: Period, accountId: string, offset: number, limit: number) =>
  fetchEntryPage({ ...periodBounds(period), accountId, offset, limit });

/** Two reads at once. The first failure is the failure of both. */
export async function both<First, Second>(
  first: Promise<Result<First>>,
  second: Promise<Result<Second>>,
): Promise<Result<[First, Second]>> {
  const [one, other] = await Promise.all([first, second]);
  if (!one.ok) return one;
  return other.ok ? succeed([one.data, other.data]) : other;
}
