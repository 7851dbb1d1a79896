/*
 * Lets the shell's search find payments. A query runs through a searched transaction list, and
 * each hit gets a badge, the texts it is matched on and an action that opens it.
 */
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { createResource } from '#core/requests/resource.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { searchedList } from '#shell/search/searched-list.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { readTransactions } from './payment-data.ts';

const find = searchedList(readTransactions, (read) => follow(createResource(read), '/payments'));

export function searchRecords(query: string): Promise<SearchRecord[]> {
  return searchList(query, {
    list: { load: () => find(query) },
    badge: () => lang('Payment', 'Malipo'),
    texts: ({ ref, payer, phone, documentNumber }) => [ref, payer, phone, documentNumber],
    // The dialog module loads when a hit is opened; if forDialog gives nothing, the optional call
    // is skipped.
    open: async (payment) =>
      void (await forDialog(import('./transactions/transaction-detail.tsx')))?.viewTransactionDetail(payment),
  });
}
