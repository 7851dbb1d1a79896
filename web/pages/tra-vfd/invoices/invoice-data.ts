/*
 * Holds the two shared sources behind the invoice page: summed counts for the figures, and the
 * list that fills the table. Both follow the same fiscal areas, and where the server has no pages
 * the list uses the rows loaded for the counts.
 */
import type { DocumentOrder } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { FiscalState } from '#contract/accounting/fiscal-state.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { createGrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import { pageQuery } from '#ui/table/page-query.ts';
import { FISCAL_AREAS, readInvoices } from '../fiscal-data.ts';

const ORDERS: DocumentOrder[] = ['referenceNumber', 'issueDate', 'customerName'];

/** One invoice for each state and month, with its `summedCount`. A server that adds nothing up gives all of them. */
export const fiscalCounts = follow(
  createResource(async () => {
    const summed = await readInvoices({ summed: 'fiscal' });
    // A 400 is taken to mean that the server does not accept `summed`, and the invoices are then
    // read one by one. Other failures are passed on unchanged.
    const isRefused = !summed.ok && summed.status === 400;
    return mapResult(isRefused ? await readInvoices() : summed, ({ rows }) => rows);
  }),
  ...FISCAL_AREAS,
);

export const listedInvoices = follow(
  createGrowingList<AccountingDocument>({
    newest: async () =>
      mapResult(await readInvoices({ limit: MOST_IN_HAND }), ({ rows, count, total }) => {
        // `count` is what the server sent, while `rows` has already lost the invoices that are not
        // fiscal, so only `count` can show whether more exist. With a total of 40, 40 sent and 35
        // kept, the list is whole and its total is 35. Without a total, a full batch means there
        // may be more.
        const isWhole = total === undefined ? count !== MOST_IN_HAND : total <= count;
        return { rows, total: isWhole ? rows.length : Infinity };
      }),
    page(request) {
      const state = request.filters.fiscal as FiscalState | undefined;
      return readInvoices({ ...pageQuery(request, ORDERS), fiscal: state ?? 'any' });
    },
    // Where there are no pages, there are no sums either.
    all: () => fiscalCounts.load(),
  }),
  ...FISCAL_AREAS,
);
