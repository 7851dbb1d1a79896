import { lang } from '#core/language.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { transactions } from './payment-data.ts';

export function searchRecords(query: string): Promise<SearchRecord[]> {
  return searchList(query, {
    list: transactions,
    badge: () => lang('Payment', 'Malipo'),
    texts: ({ ref, payer, phone, documentNumber }) => [ref, payer, phone, documentNumber],
    open: async (payment) =>
      void (await import('./transactions/transaction-detail.tsx')).viewTransactionDetail(payment),
  });
}
