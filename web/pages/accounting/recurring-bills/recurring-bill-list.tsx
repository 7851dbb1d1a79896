import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { booksResource } from '../accounting-api.ts';
import { fetchDocuments } from '../documents/document-requests.ts';
import { createAction } from '../frame/create-action.ts';
import { scheduleActions } from '../recurring/schedule-actions.ts';
import { cycleText, nextBillingColumn, scheduleStatusColumn } from '../recurring/schedule-columns.ts';
import { schedules } from '../recurring/schedule-requests.ts';

/** A schedule has no name, supplier or amount but those of the document it repeats. */
interface RecurringBill extends RecurringSchedule {
  source: AccountingDocument | undefined;
}

const BILL_SOURCES = new Set(['bill', 'expense', 'recurring_bill']);

const recurringBills = booksResource(async () => {
  const [all, documents] = await Promise.all([schedules.reload(), fetchDocuments()]);
  if (!documents.ok) return documents;
  const sources = new Map(documents.data.map((document) => [document.invoiceId, document]));
  return mapResult(all, (listed): RecurringBill[] =>
    listed
      .filter(({ sourceDocumentType }) => BILL_SOURCES.has(sourceDocumentType))
      .map((schedule) => ({ ...schedule, source: sources.get(schedule.sourceInvoiceId) })),
  );
});

function profileName({ source }: RecurringBill) {
  return source?.subject || source?.lines[0]?.itemName || source?.referenceNumber;
}

async function edit(bill: RecurringBill) {
  await (await import('./recurring-bill-editor.tsx')).editRecurringBill(bill, bill.source);
}

function rowActions(bill: RecurringBill) {
  const { toggles, endings } = scheduleActions(bill, {
    name: lang('Recurring bill', 'Bili ya kujirudia'),
    cancelQuestion: lang(
      'Cancel this recurring bill? It cannot be resumed.',
      'Ghairi bili hii ya kujirudia? Haitaweza kuendelezwa.',
    ),
    updateFailure: lang('Failed to update status.', 'Imeshindwa kubadilisha hali.'),
    deleteQuestion: lang('Delete this recurring bill?', 'Futa bili hii ya kujirudia?'),
    deleted: lang('Recurring bill deleted.', 'Bili ya kujirudia imefutwa.'),
  });
  return [bill.status !== 'cancelled' && { label: WORDS.edit(), run: () => edit(bill) }, ...toggles, ...endings];
}

export function View() {
  const title = lang('Recurring Bills', 'Bili za Kujirudia');
  return (
    <Screen id="tab-recurring-bills" title={title} mainAction={createAction('openNewRecurringBillModal')}>
      <RecordList<RecurringBill>
        label={title}
        source={recurringBills}
        rowKey={(bill) => bill.recurringId}
        search={lang('Search by profile, supplier, frequency…', 'Tafuta kwa jina, msambazaji, mzunguko…')}
        searchId="rbSearchFilter"
        paged={false}
        columns={[
          textColumn(lang('Profile Name', 'Jina la Ratiba'), profileName, { strong: true }),
          textColumn(WORDS.supplier(), ({ source }) => source?.customerName),
          textColumn(lang('Frequency', 'Mzunguko'), cycleText, { nowrap: true }),
          amountColumn(WORDS.amount(), ({ source }) => source?.totalAmount, {
            currency: ({ source }) => source?.currencyCode,
          }),
          nextBillingColumn(lang('Next Date', 'Tarehe Inayofuata')),
          scheduleStatusColumn(),
        ]}
        onRowClick={edit}
        rowActions={rowActions}
        failed={lang('Could not load recurring bills.', 'Imeshindwa kupakia bili za kujirudia.')}
        empty={lang(
          'No recurring bills yet. Set up your first recurring bill.',
          'Bado hakuna bili za kujirudia. Weka bili yako ya kwanza ya kujirudia.',
        )}
      />
    </Screen>
  );
}
