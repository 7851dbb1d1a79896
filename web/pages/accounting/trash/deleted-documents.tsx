/*
 * Lists deleted documents with a search and a type filter, and lets each be restored or deleted
 * for good. The rows are fetched by loadTrash and turned into AccountingDocument values, which the
 * columns, the filter and both handlers then share. Both handlers name the same trash resource for
 * reload.
 */
import { isQuotation } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { TrashList } from '#widgets/trash-list.tsx';
import { accountingInQuery } from '../accounting-api.ts';
import { issueDateColumn, moneyColumn, partyColumn, referenceColumn } from '../documents/document-columns.ts';
import { documentTypeLabel } from '../documents/document-labels.ts';

/**
 * Builds the options on each call, so that lang words them afresh. Each value must match what the
 * filter's value function returns below, or choosing it would find nothing.
 */
function typeOptions() {
  return [
    { value: 'expense', label: lang('Expenses', 'Matumizi') },
    { value: 'invoice', label: lang('Invoices', 'Ankara') },
    { value: 'bill', label: lang('Bills', 'Bili') },
    { value: 'quotation', label: lang('Quotations', 'Nukuu') },
    { value: 'credit_note', label: lang('Credit Notes', 'Hati za Krediti') },
    { value: 'vendor_credit', label: lang('Supplier Credits', 'Krediti za Wasambazaji') },
    { value: 'purchase_order', label: lang('Purchase Orders', 'Oda za Manunuzi') },
  ];
}

/**
 * The rows are converted inside the Result, so useResource still gets a Result while the list gets
 * documents.
 */
async function loadTrash() {
  const result = await accountingInQuery.rows('GET /accounting/invoices/trash', 'invoices?');
  return mapResult(result, (invoices) => invoices.map(documentFrom));
}

export function DeletedDocuments() {
  const deleted = useResource(loadTrash);

  const restore = (document: AccountingDocument) =>
    runRequest({
      // The whole document is passed, since the path takes its invoiceId and headersAt builds the
      // headers from it as well.
      request: () =>
        accountingInQuery.call('POST /accounting/invoices/:invoiceId/restore', {
          params: document,
          headers: headersAt(document),
          body: {},
        }),
      success: lang('Restored.', 'Imerejeshwa.'),
      failure: lang('Could not restore this document.', 'Imeshindwa kurejesha hati hii.'),
      reload: deleted,
    });

  const purge = ({ invoiceId }: AccountingDocument) =>
    runRequest({
      // Goes to the invoice's own path, with permanent: true to mark the deletion as final;
      // payments and customers are purged under their trash paths instead.
      request: () =>
        accountingInQuery.call('DELETE /accounting/invoices/:invoiceId', {
          params: { invoiceId },
          query: { permanent: true },
        }),
      success: lang('Deleted forever.', 'Imefutwa kabisa.'),
      failure: lang('Could not delete this document.', 'Imeshindwa kufuta hati hii.'),
      reload: deleted,
    });

  return (
    <TrashList<AccountingDocument>
      label={lang('Deleted documents', 'Hati zilizofutwa')}
      source={deleted}
      rowKey={(document) => document.invoiceId}
      search={lang('Search trash…', 'Tafuta Tupioni…')}
      searchId="trashSearchFilter"
      filters={[
        {
          id: 'trashTypeFilter',
          label: WORDS.type(),
          all: lang('All types', 'Aina zote'),
          options: typeOptions(),
          // Folds every type that isQuotation accepts into the one quotation option; other types
          // are compared as they are, so an invoice stays invoice.
          value: ({ documentType }) => (isQuotation(documentType) ? 'quotation' : documentType),
        },
      ]}
      columns={[
        {
          ...referenceColumn(lang('Document', 'Hati')),
          // Set after the spread, so this detail wins over one that referenceColumn may bring.
          detail: (document) => documentTypeLabel(document.documentType),
        },
        partyColumn(),
        issueDateColumn(),
        moneyColumn(),
      ]}
      deletedAt={(entry) => entry.deletedAt}
      restore={restore}
      purge={purge}
      words={{
        purgeQuestion: lang(
          'Delete this document forever? This one really cannot be undone.',
          'Futa hati hii kabisa? Hili haliwezi kutenduliwa.',
        ),
      }}
    />
  );
}
