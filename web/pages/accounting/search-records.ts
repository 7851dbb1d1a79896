import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { documentTypeLabel } from './documents/document-labels.ts';
import { documentsOfType } from './documents/document-requests.ts';
import { journalEntries } from './journals/journal-requests.ts';

const viewPurchase = async (document: AccountingDocument) =>
  (await import('./purchases/purchase-detail.tsx')).showPurchase(document);

/** The documents that have a view of their own, besides invoices, which the search finds from every page. */
const SEARCHED: [types: DocumentType[], section: string, view: (document: AccountingDocument) => unknown][] = [
  [
    ['estimate', 'quotation'],
    'quotes',
    async (quotation) => (await import('./quotations/quotation-detail.ts')).showQuotation(quotation),
  ],
  [
    ['sales_order'],
    'sales-orders',
    async (order) => void (await import('./sales-orders/sales-order-editor.tsx')).editSalesOrder(order),
  ],
  [
    ['credit_note'],
    'credit-notes',
    async (note) => (await import('./credit-notes/credit-note-list.tsx')).viewCreditNote(note),
  ],
  [['bill'], 'bills', viewPurchase],
  [['expense'], 'expenses', viewPurchase],
];

function searchJournal(query: string): Promise<SearchRecord[]> {
  return searchList(query, {
    list: journalEntries,
    badge: () => lang('Journal entry', 'Ingizo la jarida'),
    texts: ({ journalEntryNumber, narration }) => [journalEntryNumber, narration],
    async open(entry) {
      showSection('journals');
      void (await import('./journals/journal-detail.tsx')).viewJournalEntry(entry);
    },
  });
}

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  const hits = SEARCHED.map(([types, section, view]) =>
    searchList(query, {
      list: documentsOfType(...types),
      badge: ({ documentType }) => documentTypeLabel(documentType),
      texts: ({ referenceNumber, customerName, subject }) => [referenceNumber, customerName, subject],
      open(document) {
        showSection(section);
        return view(document);
      },
    }),
  );
  // The journal is long, and an entry is asked for by its number: a customer's name does not wait for it.
  return (await Promise.all([...hits, /\d/.test(query) ? searchJournal(query) : []])).flat();
}
