/*
 * Lists the schedules that repeat bills or expenses, each joined to the document it repeats. The
 * resource reloads the shared schedules, keeps those of the purchase types and fetches their
 * documents side by side before the table gets a row. The columns take the name, supplier and
 * amount from the joined document, while cycle, next date and status come from the schedule.
 * Opening a row hands both halves to the editor.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { booksResource } from '../accounting-api.ts';
import { fetchDocument } from '../documents/document-requests.ts';
import { createAction } from '../frame/create-action.ts';
import { schedules } from '../recurring/running-schedules.ts';
import { scheduleActions } from '../recurring/schedule-actions.ts';
import { cycleText, nextBillingColumn, scheduleStatusColumn } from '../recurring/schedule-columns.ts';

/** A schedule has no name, supplier or amount but those of the document it repeats. */
interface RecurringBill extends RecurringSchedule {
  /**
   * Undefined after a 404 or 403, so whatever reads it has to allow for its absence.
   */
  source: AccountingDocument | undefined;
}

/**
 * A schedule without a source type is not in this set and stays out of the list; the list of
 * recurring invoices takes it instead.
 */
const BILL_SOURCES = new Set(['bill', 'expense', 'recurring_bill']);

/** None where it has been deleted, or is not for this member to read. */
async function withSource(schedule: RecurringSchedule): Promise<Result<RecurringBill>> {
  const read = await fetchDocument(schedule.sourceInvoiceId);
  // Only these two statuses count as an answer that there is no document to show. Another failure,
  // such as a lost connection, is passed on as a failure, so that a bill is not shown as gone when
  // it merely could not be read.
  const isGone = !read.ok && (read.status === 404 || read.status === 403);
  return isGone ? succeed({ ...schedule, source: undefined }) : mapResult(read, (source) => ({ ...schedule, source }));
}

const recurringBills = booksResource(async (): Promise<Result<RecurringBill[]>> => {
  // Reads the schedules anew through the shared list, which the recurring invoices are drawn from
  // too.
  const all = await schedules.reload();
  if (!all.ok) return all;
  const own = all.data.filter(({ sourceDocumentType }) => BILL_SOURCES.has(sourceDocumentType));
  const bills: RecurringBill[] = [];
  // Promise.all keeps the order of `own`, so the rows follow the order of the schedules whichever
  // document arrives first.
  for (const bill of await Promise.all(own.map(withSource))) {
    // One failed read fails the whole list: of 12 schedules with one timeout, no rows are returned
    // rather than 11.
    if (!bill.ok) return bill;
    bills.push(bill.data);
  }
  return succeed(bills);
});

function profileName({ source }: RecurringBill) {
  // `||` passes over an empty subject as well as a missing one: '' with a first line named 'Office
  // rent' gives 'Office rent'. A document without lines falls through to its number, and a missing
  // document gives undefined.
  return source?.subject || source?.lines[0]?.itemName || source?.referenceNumber;
}

async function edit(bill: RecurringBill) {
  // The joined document goes along as the editor's fallback for when it cannot read the bill
  // afresh.
  await (await forDialog(import('./recurring-bill-editor.tsx')))?.editRecurringBill(bill, bill.source);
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
  // A cancelled schedule loses Edit here, but a click on its row still reaches `edit`, where the
  // editor answers with a message. Putting the endings last keeps Delete at the bottom.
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
            // Taken from the row's own document, as bills in one list may be in different
            // currencies.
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
