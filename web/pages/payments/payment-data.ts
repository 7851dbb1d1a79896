/*
 * Reads the payment records that the screens share: transactions, payment links and open invoices.
 * The readers turn each reply into `rows` with any facts about the whole beside them. The shared
 * lists are built on these readers and on companyData, and some are tied by `follow` to the paths
 * whose changes concern them. Filtering open invoices happens here, so every caller of
 * readOpenInvoices gets the same rule.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom, type ServedDocument } from '#contract/accounting/served-document.ts';
import type { Transaction } from '#contract/payments/collection.ts';
import type { PageQuery, QueryOf } from '#contract/requests.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { createGrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import type { PageRequest } from '#ui/table/paged-source.ts';

type TransactionQuery = Partial<QueryOf<'GET /payments/transactions'>>;

/**
 * Renames `transactions` to `rows` and leaves the other facts of the reply as they are. Without a
 * query it asks for everything, with no limit of its own.
 */
export async function readTransactions(query: TransactionQuery = {}) {
  const result = await companyData.call('GET /payments/transactions', { query });
  return mapResult(result, ({ transactions: rows, ...facts }) => ({ rows, ...facts }));
}

/**
 * An empty search becomes undefined rather than an empty text to look for. The cast on the source
 * checks nothing: the filter's options must hold values that the endpoint knows.
 */
function asked({ search, filters }: PageRequest): TransactionQuery {
  return { search: search || undefined, source: filters.source as TransactionQuery['source'] };
}

/** All that match a search and a filter, or all there are. */
export async function allTransactions(request?: PageRequest): Promise<Result<Transaction[]>> {
  // Without a request the query is undefined, and readTransactions falls back to its empty
  // default.
  return mapResult(await readTransactions(request && asked(request)), ({ rows }) => rows);
}

export const transactions = follow(
  createGrowingList<Transaction>({
    // Bounded by MOST_IN_HAND, unlike `all` below, which sets no limit.
    newest: () => readTransactions({ limit: MOST_IN_HAND }),
    // Search and filter go with each page, so the offset counts within the matches and not within
    // all transactions.
    page: (request) => readTransactions({ ...asked(request), limit: request.limit, offset: request.offset }),
    all: () => allTransactions(),
  }),
  '/payments',
);

/** What came in on each day of this month. */
export const collectedDays = companyData.list('GET /payments/collected-days', 'days');

export const paymentLinks = companyData.list('GET /payments/gateways/checkout-sessions', 'sessions?');

export type OpenInvoice = AccountingDocument & Pick<ServedDocument, 'counterpartyId' | 'counterpartyType'>;

/** The issued invoices on which something is left to pay. A server may send others too. */
export async function readOpenInvoices(query: PageQuery & Pick<QueryOf<'GET /accounting/invoices'>, 'summed'>) {
  // The fixed fields follow the caller's query and so win over it: whatever is passed in, only
  // open invoices without their lines are requested.
  const result = await companyData.call('GET /accounting/invoices', {
    query: { ...query, documentType: 'invoice', open: 1, includeLines: 0 },
  });
  // The reply may be a bare array or an object with `invoices`. Only the object has a total and an
  // offset, and spreading `false` adds nothing for the array. The total is the server's and the
  // filter runs after it: of 10 invoices sent, with 2 already paid, 8 rows remain while the total
  // is unchanged.
  return mapResult(result, (reply) => ({
    ...(!Array.isArray(reply) && { total: reply.total, offset: reply.offset }),
    rows: (Array.isArray(reply) ? reply : (reply.invoices ?? []))
      .map((served): OpenInvoice => ({ ...served, ...documentFrom(served) }))
      .filter((invoice) => isInForce(invoice) && invoice.outstandingAmount > 0),
  }));
}

/** One for each status and currency, with the sum of what is left to pay. */
export const owedSums = follow(
  createResource(async () => mapResult(await readOpenInvoices({ summed: 'status' }), ({ rows }) => rows)),
  '/payments',
  '/accounting/invoices',
);
