import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { WORDS } from '#ui/common-words.ts';
import { receiptRows } from './fiscal-data.ts';

export function searchRecords(query: string): Promise<SearchRecord[]> {
  return searchList(query, {
    list: receiptRows,
    badge: () => WORDS.receipt(),
    texts: ({ number, reference, customer }) => [number, reference, customer],
    open: async (row) =>
      row.record && (await import('./receipts/receipt-detail.tsx')).openReceiptDetail(row, row.record),
  });
}
