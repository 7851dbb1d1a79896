/*
 * Answers the page-wide search with accounting records. The query goes to one finder per document
 * type, and to the journal as well when it holds a digit. The hits of all of them are awaited
 * together and joined into one list. Choosing a hit first moves to the section it belongs to and
 * then opens the record there.
 */
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { searchedList } from '#shell/search/searched-list.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { booksResource } from './accounting-api.ts';
import { editCurrent } from './documents/document-changes.ts';
import { documentTypeLabel } from './documents/document-labels.ts';
import { fetchDocumentPage } from './documents/document-requests.ts';
import { isCashierHere } from './frame/cashier-view.ts';
import { fetchEntryPage } from './journals/journal-requests.ts';

/**
 * The result is unknown because the views return different things and none of it is used here.
 */
type View = (document: AccountingDocument) => unknown;

/**
 * The view's code is loaded when a hit is opened, not when the search runs.
 */
const viewQuotation: View = async (quotation) =>
  (await forDialog(import('./quotations/quotation-detail.ts')))?.showQuotation(quotation);

const viewPurchase: View = async (document) =>
  (await forDialog(import('./purchases/purchase-detail.tsx')))?.showPurchase(document);

/**
 * Ties a type to its section, its view and its finder. The finder is created here, once per type
 * at load, and not anew for each query.
 */
const searched = (documentType: DocumentType, section: string, view: View) => ({
  documentType,
  section,
  view,
  find: searchedList((page) => fetchDocumentPage(documentType, page), booksResource),
});

/** The documents that have a view of their own, besides invoices, which the search finds from every page. */
const SEARCHED = [
  searched('estimate', 'quotes', viewQuotation),
  searched('quotation', 'quotes', viewQuotation),
  searched('sales_order', 'sales-orders', async (order) =>
    (await forDialog(import('./sales-orders/sales-order-editor.tsx')))?.editSalesOrder(order),
  ),
  searched('credit_note', 'credit-notes', async (note) =>
    (await forDialog(import('./credit-notes/credit-note-list.tsx')))?.viewCreditNote(note),
  ),
  searched('bill', 'bills', viewPurchase),
  searched('expense', 'expenses', viewPurchase),
];

const findEntries = searchedList(fetchEntryPage, booksResource);

/**
 * Called only for a query with a digit in it: "Juma" leaves the journal alone, while "Juma 12"
 * asks it too. An entry is matched on its number and its narration.
 */
function searchJournal(query: string): Promise<SearchRecord[]> {
  return searchList(query, {
    list: { load: () => findEntries(query) },
    badge: () => lang('Journal entry', 'Ingizo la jarida'),
    texts: ({ journalEntryNumber, narration }) => [journalEntryNumber, narration],
    async open(entry) {
      showSection('journals');
      void (await forDialog(import('./journals/journal-detail.tsx')))?.viewJournalEntry(entry);
    },
  });
}

/**
 * A cashier gets an empty answer before any request is made. Hits keep the order of SEARCHED, with
 * journal entries last, and nothing is returned until the slowest request has answered.
 */
export async function searchRecords(query: string): Promise<SearchRecord[]> {
  if (isCashierHere()) return [];
  const hits = SEARCHED.map(({ documentType, section, view, find }) => {
    // A server may answer with other types as well. Money given back to a customer is no expense.
    const isOwn = (document: AccountingDocument) => document.documentType === documentType && !isRefund(document);
    // Filtering by type also prevents doubles. Estimates and quotations are asked for separately,
    // so if a server answered both requests with both types, each document would turn up twice.
    // The filter works inside mapResult because find gives a result that may be a failure.
    return searchList(query, {
      list: { load: async () => mapResult(await find(query), (documents) => documents.filter(isOwn)) },
      badge: () => documentTypeLabel(documentType),
      texts: ({ referenceNumber, customerName, subject }) => [referenceNumber, customerName, subject],
      // The section is shown first so that the record opens over its own list. The document goes
      // through editCurrent, which decides what the view receives.
      open(document) {
        showSection(section);
        return editCurrent(document, view);
      },
    });
  });
  // An entry is asked for by its number: a customer's name does not wait for the journal.
  return (await Promise.all([...hits, /\d/.test(query) ? searchJournal(query) : []])).flat();
}
