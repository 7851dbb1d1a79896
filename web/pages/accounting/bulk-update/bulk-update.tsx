import { useSignal } from '@preact/signals';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { PaidFromField } from '../cash-accounts/payment-source-fields.tsx';
import { moneyColumn, partyColumn, statusColumn } from '../documents/document-columns.ts';
import { documentTypeLabel, statusBadge } from '../documents/document-labels.ts';
import { documentsOfType } from '../documents/document-requests.ts';
import { applyBulkUpdate, PAID_FROM_ONLY, type BulkChange } from './bulk-change.ts';

const typeOptions = (): { value: DocumentType | ''; label: string }[] => [
  { value: '', label: lang('All Types', 'Aina Zote') },
  { value: 'invoice', label: lang('Invoices', 'Ankara') },
  { value: 'bill', label: lang('Bills', 'Bili') },
  { value: 'expense', label: lang('Expenses', 'Matumizi') },
  { value: 'sales_order', label: lang('Sales Orders', 'Oda za Mauzo') },
  { value: 'credit_note', label: lang('Credit Notes', 'Hati za Krediti') },
];

const statusOptions = (): { value: BulkChange['status']; label: string }[] => [
  ...(['draft', 'sent', 'paid', 'voided'] as const).map((value) => ({ value, label: statusBadge(value).label })),
  {
    value: PAID_FROM_ONLY,
    label: lang('Keep status — change Paid From only', 'Acha hali — badilisha Imelipwa Kutoka tu'),
  },
];

const SHORT_ID = 12;

export function View() {
  const type = useSignal<DocumentType | ''>('');
  const status = useSignal<BulkChange['status']>('draft');
  const paidFrom = useSignal('cash');
  const selection = useSignal<ReadonlySet<string>>(new Set());
  const documents = type.value ? documentsOfType(type.value) : undefined;

  async function apply() {
    // Waits for a reload that is under way: what is owed must not be read from the list before the last run.
    const loaded = await documents?.load();
    if (loaded?.ok === false) return toast(failureText(loaded), 'error');
    const ticked = loaded?.data.filter(({ invoiceId }) => selection.value.has(invoiceId)) ?? [];
    const left = await applyBulkUpdate(ticked, { status: status.value, paymentMethod: paidFrom.value || 'cash' });
    selection.value = new Set(left.map(({ invoiceId }) => invoiceId));
  }

  return (
    <Screen id="tab-bulk-update" title={lang('Bulk Update Transactions', 'Sasisha Miamala kwa Wingi')}>
      <Card>
        <FormGrid columns={3}>
          <SelectField<DocumentType | ''>
            id="bulk_docType"
            label={lang('Document Type', 'Aina ya Hati')}
            field={type}
            options={typeOptions()}
            onChange={() => (selection.value = new Set())}
          />
          <SelectField<BulkChange['status']>
            id="bulk_newStatus"
            label={lang('New Status', 'Hali Mpya')}
            field={status}
            options={statusOptions()}
          />
          <PaidFromField id="bulk_paymentMethod" field={paidFrom} />
        </FormGrid>
      </Card>
      <RecordList<AccountingDocument>
        key={type.value}
        label={lang('Transactions', 'Miamala')}
        source={documents ?? []}
        rowKey={(document) => document.invoiceId}
        selection={selection}
        paged={false}
        search={lang(
          'Search loaded rows by ref, customer/supplier, amount…',
          'Tafuta kwa kumbukumbu, mteja/msambazaji, kiasi…',
        )}
        searchId="bulkSearchFilter"
        columns={[
          textColumn(
            lang('Ref #', 'Kumb. #'),
            ({ referenceNumber, invoiceId }) => referenceNumber || invoiceId.slice(0, SHORT_ID),
            { strong: true, nowrap: true },
          ),
          textColumn(WORDS.type(), (document) => documentTypeLabel(document.documentType)),
          partyColumn(lang('Customer/Supplier', 'Mteja/Msambazaji')),
          moneyColumn(),
          statusColumn(),
        ]}
        actions={
          <Button variant="primary" onClick={apply}>
            {lang('Apply to Selected', 'Tumia kwa Miamala Iliyochaguliwa')}
          </Button>
        }
        empty={
          type.value
            ? lang(`No ${type.value} records found.`, 'Hakuna rekodi za aina hii.')
            : lang(
                'Select a document type above to load transactions.',
                'Chagua aina ya hati hapo juu ili kupakia miamala.',
              )
        }
      />
    </Screen>
  );
}
