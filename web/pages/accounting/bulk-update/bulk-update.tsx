/*
 * Lets the user pick a type of document, tick rows and apply one status or payment source to them.
 * The selection holds only ids. On applying, those documents are read anew, passed to the bulk
 * change, and the selection is set to whatever that returns, so a second press retries just the
 * unfinished ones. Lists are kept for each type outside the component, and short and long lists
 * are read in different ways.
 */
import { useSignal } from '@preact/signals';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import type { GrowingList } from '#ui/table/growing-list.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { PaidFromField } from '../cash-accounts/payment-source-fields.tsx';
import { moneyColumn, partyColumn, statusColumn } from '../documents/document-columns.ts';
import { documentTypeLabel, statusBadge } from '../documents/document-labels.ts';
import { fetchDocument } from '../documents/document-requests.ts';
import { listOfDocuments } from '../documents/listed-documents.ts';
import { runPaced } from '../documents/run-paced.ts';
import { applyBulkUpdate, PAID_FROM_ONLY, type BulkChange } from './bulk-change.ts';

/**
 * The empty value means that no type has been chosen: the table then stays empty, instead of
 * listing all types.
 */
const typeOptions = (): { value: DocumentType | ''; label: string }[] => [
  { value: '', label: lang('All Types', 'Aina Zote') },
  { value: 'invoice', label: lang('Invoices', 'Ankara') },
  { value: 'bill', label: lang('Bills', 'Bili') },
  { value: 'expense', label: lang('Expenses', 'Matumizi') },
  { value: 'sales_order', label: lang('Sales Orders', 'Oda za Mauzo') },
  { value: 'credit_note', label: lang('Credit Notes', 'Hati za Krediti') },
];

/**
 * The last option is not a status. It travels in the same field and tells the bulk change to leave
 * the status alone.
 */
const statusOptions = (): { value: BulkChange['status']; label: string }[] => [
  ...(['draft', 'sent', 'paid', 'voided'] as const).map((value) => ({ value, label: statusBadge(value).label })),
  {
    value: PAID_FROM_ONLY,
    label: lang('Keep status — change Paid From only', 'Acha hali — badilisha Imelipwa Kutoka tu'),
  },
];

/**
 * Number of characters of the id shown for a document that has no reference number.
 */
const SHORT_ID = 12;

/**
 * Kept at module level so that rendering again, or going back to an earlier type, finds the same
 * list and not a new one that has to load.
 */
const lists = new Map<DocumentType, GrowingList<AccountingDocument>>();

function listOf(type: DocumentType): GrowingList<AccountingDocument> {
  // Voided documents are asked for as well, since they too can be given another status here.
  const list = lists.get(type) ?? listOfDocuments([type], { withVoided: true });
  lists.set(type, list);
  return list;
}

/**
 * As they now stand: what is owed must not be what was listed before the last run. Those of a long list may stand on pages
 * that are no longer shown, and are read one by one.
 */
async function readTicked(
  { current }: GrowingList<AccountingDocument>,
  ids: ReadonlySet<string>,
): Promise<Result<AccountingDocument[]>> {
  // Waits for a reload that is under way.
  if (!('show' in current))
    return mapResult(await current.load(), (all) => all.filter(({ invoiceId }) => ids.has(invoiceId)));
  // From here on the list is a long one, so the ticked ids are fetched separately. Any failure
  // other than a missing document gives up the whole reading, so no change is applied to only part
  // of the selection.
  const documents: AccountingDocument[] = [];
  for (const read of await runPaced([...ids], fetchDocument)) {
    if (read.ok) documents.push(read.data);
    // One that was deleted meanwhile has nothing to change.
    else if (read.status !== 404) return read;
  }
  return succeed(documents);
}

export function View() {
  const type = useSignal<DocumentType | ''>('');
  const status = useSignal<BulkChange['status']>('draft');
  const paidFrom = useSignal('cash');
  // Ids outlast a reload, whereas the document objects are replaced by it.
  const selection = useSignal<ReadonlySet<string>>(new Set());
  const documents = type.value ? listOf(type.value) : undefined;
  // A list that has grown long is known by its "show" member. The table is then paged, and
  // readTicked makes the same test to choose how to read.
  const isLong = documents !== undefined && 'show' in documents.current;

  async function apply() {
    // Without a type there is nothing to read. The empty set still goes on, so the bulk change can
    // ask for a selection.
    const ticked = documents ? await readTicked(documents, selection.value) : succeed([]);
    // The selection is left untouched, so the user can try again after a failed read.
    if (!ticked.ok) return toast(failureText(ticked), 'error');
    // A cleared source falls back to cash, so a payment is never sent with an empty method.
    const left = await applyBulkUpdate(ticked.data, { status: status.value, paymentMethod: paidFrom.value || 'cash' });
    // Documents that were changed, or that no longer exist, drop out. Those that failed or were
    // declined stay ticked.
    selection.value = new Set(left.map(({ invoiceId }) => invoiceId));
  }

  // The key of the table joins the type and the length, so the table is built anew when either
  // changes and keeps no state from the previous one. Choosing another type also empties the
  // selection, as its ids belong to the old list.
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
        key={type.value + String(isLong)}
        label={lang('Transactions', 'Miamala')}
        source={documents ?? []}
        rowKey={(document) => document.invoiceId}
        selection={selection}
        canSelect={(document) => !document.isConfidential}
        paged={isLong}
        search={lang(
          'Search loaded rows by ref, customer/supplier, amount…',
          'Tafuta kwa kumbukumbu, mteja/msambazaji, kiasi…',
        )}
        searchId="bulkSearchFilter"
        columns={[
          textColumn(
            lang('Ref #', 'Kumb. #'),
            ({ referenceNumber, invoiceId }) => referenceNumber || invoiceId.slice(0, SHORT_ID),
            { strong: true, nowrap: true, sortKey: 'referenceNumber' },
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
