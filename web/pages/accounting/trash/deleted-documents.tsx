import { useSignal } from '@preact/signals';
import { isQuotation } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/resource.ts';
import { FilterSelect } from '#ui/filter-select.tsx';
import { dateColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { accountingApi } from '../accounting-api.ts';
import { issueDateColumn, moneyColumn, partyColumn, referenceColumn } from '../documents/document-columns.ts';
import { documentTypeLabel } from '../documents/document-labels.ts';
import { documentPath, fetchDocuments } from '../documents/document-requests.ts';
import { trashActions } from './trash-actions.ts';

function typeOptions() {
  return [
    { value: '', label: lang('All types', 'Aina zote') },
    { value: 'expense', label: lang('Expenses', 'Matumizi') },
    { value: 'invoice', label: lang('Invoices', 'Ankara') },
    { value: 'bill', label: lang('Bills', 'Bili') },
    { value: 'quotation', label: lang('Quotations', 'Nukuu') },
    { value: 'credit_note', label: lang('Credit Notes', 'Hati za Krediti') },
    { value: 'vendor_credit', label: lang('Supplier Credits', 'Krediti za Wasambazaji') },
    { value: 'purchase_order', label: lang('Purchase Orders', 'Oda za Manunuzi') },
  ];
}

export function DeletedDocuments() {
  const deleted = useResource(() => fetchDocuments({}, '/trash'));
  const type = useSignal('');
  const isOfType = ({ documentType }: AccountingDocument) =>
    ['', isQuotation(documentType) ? 'quotation' : documentType].includes(type.value);

  const actions = ({ invoiceId }: AccountingDocument) =>
    trashActions({
      restore: {
        request: () => accountingApi.post(documentPath(invoiceId, '/restore'), {}),
        success: lang('Restored.', 'Imerejeshwa.'),
        failure: lang('Could not restore this document.', 'Imeshindikana kurejesha hati hii.'),
      },
      forget: {
        request: () => accountingApi.delete(documentPath(invoiceId), undefined, { query: { permanent: true } }),
        question: lang(
          'Delete this document forever? This one really cannot be undone.',
          'Futa hati hii kabisa? Hili haliwezi kutenduliwa.',
        ),
        failure: lang('Could not delete this document.', 'Imeshindikana kufuta hati hii.'),
      },
      reload: [deleted],
    });

  return (
    <RecordList<AccountingDocument>
      label={lang('Deleted documents', 'Hati zilizofutwa')}
      source={deleted}
      rowKey={(document) => document.invoiceId}
      search={lang('Search trash…', 'Tafuta kwenye Trash…')}
      searchId="trashSearchFilter"
      controls={
        <FilterSelect
          id="trashTypeFilter"
          label={lang('Type', 'Aina')}
          options={typeOptions()}
          value={type.value}
          onChange={(next) => (type.value = next)}
        />
      }
      filter={isOfType}
      filterKey={type.value}
      columns={[
        {
          ...referenceColumn(lang('Document', 'Hati')),
          detail: (document) => documentTypeLabel(document.documentType),
        },
        partyColumn(),
        issueDateColumn(),
        moneyColumn(),
        dateColumn(lang('Deleted', 'Ilifutwa'), (document) => document.deletedAt),
      ]}
      rowActions={actions}
      failed={lang('Could not load the trash.', 'Imeshindwa kupakia Trash.')}
      empty={lang('Trash is empty.', 'Trash haina kitu.')}
    />
  );
}
