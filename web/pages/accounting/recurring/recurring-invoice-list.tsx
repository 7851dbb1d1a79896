/*
 * Lists the schedules that repeat invoices, taken as a part of the shared list that also holds
 * those of bills and expenses. The rows need no further request for their documents, because the
 * source column is worded from the schedule and from invoices already loaded. A click on a row
 * opens the editor, and the row actions combine this list's own with the shared ones for pausing,
 * cancelling and deleting.
 */
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { messageOr } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { schedules } from './running-schedules.ts';
import { scheduleActions } from './schedule-actions.ts';
import { cycleColumns, recurringSourceText, scheduleStatusColumn } from './schedule-columns.ts';
import { scheduleValues } from './schedule-values.ts';

/**
 * A schedule with no source type counts as an invoice's: undefined becomes 'invoice' and is kept,
 * while 'bill' is left out. The list of recurring bills leaves the untyped ones out in turn, so
 * they appear in one place.
 */
const invoiceSchedules = partOf(schedules, (all) =>
  all.filter(({ sourceDocumentType }) => (sourceDocumentType ?? 'invoice') === 'invoice'),
);

function copySummary(schedule: RecurringSchedule): string {
  // Goes through scheduleValues, the same conversion that fills the edit form, so the list and the
  // form show the copies alike.
  const { cc, bcc } = scheduleValues(schedule);
  return dotted(cc && `CC: ${cc}`, bcc && `BCC: ${bcc}`);
}

async function edit(schedule: RecurringSchedule) {
  // The schedule is enough here, as the editor fetches the source invoice itself.
  await (await forDialog(import('./recurring-invoice-editor.tsx')))?.editRecurringInvoice(schedule);
}

function rowActions(schedule: RecurringSchedule) {
  // A paused schedule is still live, so it can be edited and have its email copies changed.
  const isLive = schedule.status !== 'cancelled';
  const { toggles, endings } = scheduleActions(schedule, {
    name: lang('Recurring invoice', 'Ankara ya kujirudia'),
    cancelQuestion: lang(
      'Cancel this recurring invoice? It cannot be resumed.',
      'Ghairi ankara hii ya kujirudia? Haitaweza kuendelezwa.',
    ),
    updateFailure: messageOr(lang('Failed to update.', 'Imeshindwa kusasisha.')),
    deleteQuestion: lang('Delete this recurring invoice?', 'Futa ankara hii ya kujirudia?'),
    deleted: lang('Recurring invoice deleted', 'Ankara ya kujirudia imefutwa'),
  });
  // The order is the order of the menu: edit, pause or resume, email copies, then cancel and
  // delete. For a cancelled schedule the entries that no longer apply are `false`, which leaves
  // Delete.
  return [
    isLive && { label: WORDS.edit(), run: () => edit(schedule) },
    ...toggles,
    isLive && {
      label: lang('Email copies', 'Nakala za barua pepe'),
      // `void` drops what the dialog returns, so the action is over once the dialog has been asked
      // to open, not when it closes.
      run: async () => void (await forDialog(import('./schedule-dialogs.tsx')))?.editRecurringCopies(schedule),
    },
    ...endings,
  ];
}

export function View() {
  return (
    <Screen
      id="tab-recurring-invoices"
      title={lang('Recurring Invoices', 'Ankara za Kujirudia')}
      mainAction={{
        label: lang('New Recurring Invoice', 'Ankara Mpya ya Kujirudia'),
        // Runs the page action by the name under which the navigation registers it, so the button
        // and that action open the same editor.
        run: () => runPageAction('openNewRecurringInvoiceModal'),
      }}
    >
      <RecordList<RecurringSchedule>
        source={invoiceSchedules}
        rowKey={(schedule) => schedule.recurringId}
        search={lang('Search by source invoice, customer, cycle…', 'Tafuta kwa ankara, mteja, mzunguko…')}
        searchId="riSearchFilter"
        columns={[
          textColumn(lang('Source Invoice', 'Ankara Chanzo'), recurringSourceText, {
            strong: true,
            detail: copySummary,
          }),
          ...cycleColumns(),
          textColumn(lang('Auto-Send', 'Hutumwa Yenyewe'), ({ autoSend }) => (autoSend ? WORDS.yes() : WORDS.no())),
          scheduleStatusColumn(),
        ]}
        onRowClick={edit}
        rowActions={rowActions}
        failed={lang('Could not load recurring invoices.', 'Imeshindwa kupakia ankara za kujirudia.')}
        empty={lang(
          'No recurring invoices yet. Click “+ New Recurring Invoice” or convert any invoice from the invoice detail view.',
          'Bado hakuna ankara za kujirudia. Bofya “+ Ankara Mpya ya Kujirudia” au geuza ankara yoyote ukiwa umeifungua.',
        )}
      />
    </Screen>
  );
}
