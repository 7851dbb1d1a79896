/*
 * Offers receipts to the shell's search. A query is read through readRows, in a resource that
 * follows the fiscal areas, and searchList is given the number, reference and customer as the
 * texts of a row.
 */
import { follow } from '#core/requests/changes.ts';
import { createResource } from '#core/requests/resource.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { searchedList } from '#shell/search/searched-list.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FISCAL_AREAS } from './fiscal-data.ts';
import { readRows } from './receipts/receipt-data.ts';

const find = searchedList(readRows, (read) => follow(createResource(read), ...FISCAL_AREAS));

export function searchRecords(query: string): Promise<SearchRecord[]> {
  return searchList(query, {
    list: { load: () => find(query) },
    badge: () => WORDS.receipt(),
    texts: ({ number, reference, customer }) => [number, reference, customer],
    // The detail dialog is imported only when a result is opened. A row without a record opens
    // nothing.
    open: async (row) =>
      row.record && (await forDialog(import('./receipts/receipt-detail.tsx')))?.openReceiptDetail(row, row.record),
  });
}
