/*
 * Supplies the rows of the purchase invoice list. Accounting's documents are read side by side
 * with procurement's invoices and orders, and the two are then joined into rows. The list is
 * served in three ways: the newest documents in one go, page by page with the server sorting, or
 * everything without a limit. A change under the procurement path makes the source follow along.
 */
import { type DocumentOrder, type DocumentQuery, LISTED_BUT_VOIDED } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { inOrder } from '#contract/in-order.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import { createGrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import { pageQuery } from '#ui/table/page-query.ts';
import type { RowPage } from '#ui/table/paged-source.ts';
import { type InvoiceRow, invoiceRows } from './invoice-rows.ts';

/** Procurement's own invoices, which are among accounting's bills. */
const orderInvoices = companyData.list('GET /procurement/purchase-invoices', 'purchaseInvoices');

/**
 * The columns the server is asked to sort by. The list's sort keys must be among them.
 */
const ORDERS: DocumentOrder[] = ['referenceNumber', 'customerName', 'totalAmount'];

async function readDocuments(query: Omit<DocumentQuery, 'tenantId'>) {
  const reply = await companyData.call('GET /accounting/invoices', { query });
  return mapResult(reply, (listed) => {
    // The reply is either a bare array or an object with a total and an offset. For an array both
    // stay undefined, and callers must cope with that.
    const { invoices = [], total, offset } = Array.isArray(listed) ? { invoices: listed } : listed;
    const documents = invoices.map(documentFrom).filter((document) => !isRefund(document));
    // Counted before refunds are taken out, because it is compared with the limit of the request.
    // The filtered length would make a full reply look like the last one.
    return { documents, count: invoices.length, total, offset };
  });
}

const loadOrders = () => Promise.all([orderInvoices.load(), purchaseOrders.load()]);

type Orders = Awaited<ReturnType<typeof loadOrders>>;

/**
 * Without procurement's invoices there are no rows and the failure is passed on. Without the
 * orders the rows are still built, only with less to fill them.
 */
function rowsOf(documents: AccountingDocument[], [invoices, orders]: Orders): Result<InvoiceRow[]> {
  return mapResult(invoices, (all) => invoiceRows({ documents, invoices: all }, orders.ok ? orders.data : []));
}

/** They come with their lines, which tell pay from purchases. */
async function readBoth(limit?: number): Promise<Result<RowPage<InvoiceRow>>> {
  const types: DocumentType[] = ['bill', 'expense'];
  // Bills and expenses are asked for separately, so the limit holds for each type and not for both
  // together.
  const reads = types.map((documentType) => readDocuments({ limit, documentType }));
  const [orders, ...results] = await Promise.all([loadOrders(), ...reads]);
  const documents: AccountingDocument[] = [];
  let isWhole = true;
  for (const result of results) {
    if (!result.ok) return result;
    const { count, total } = result.data;
    documents.push(...result.data.documents);
    // Without a total, a reply that fills the limit may have more behind it: 500 of 500 is not
    // whole, 499 is. With no limit it counts as whole. With a total of 620 and 500 received, it is
    // not.
    isWhole &&= total === undefined ? count !== limit : total <= count;
  }
  // The two types arrive one after the other, so they are merged by date here, newest first.
  documents.sort((first, second) => inOrder(second.issueDate, first.issueDate));
  // Rows are fewer than documents once pay and voided ones are dropped, so a whole list counts its
  // rows. Infinity stands for an unknown number still to come.
  return mapResult(rowsOf(documents, orders), (rows) => ({ rows, total: isWhole ? rows.length : Infinity }));
}

/** Accounting's bills and expenses, without pay. */
export const purchases = follow(
  createGrowingList<InvoiceRow>({
    newest: () => readBoth(MOST_IN_HAND),
    async page(request) {
      // Spread last into the query, so these settings win over those of the page request. No lines
      // are asked for, so pay is judged here by the document's own fields.
      const bought = { purchases: 1, refunds: 0, status: LISTED_BUT_VOIDED, includeLines: 0 } as const;
      const [orders, result] = await Promise.all([
        loadOrders(),
        readDocuments({ ...pageQuery(request, ORDERS), ...bought }),
      ]);
      if (!result.ok) return result;
      const { documents, total, offset } = result.data;
      return mapResult(rowsOf(documents, orders), (rows) => ({ rows, total, offset }));
    },
    all: async () => mapResult(await readBoth(), ({ rows }) => rows),
  }),
  '/procurement',
);
