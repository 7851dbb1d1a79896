/*
 * Lays out the fiscal receipts screen: a retry notice above a table whose rows stand for a fiscal
 * record or for a capture task that has none. The rows come from listedReceipts, and
 * receiptActions works out from a row's record, task and status what can be done with it. The
 * actions hand over to the detail, capture, file and resubmission modules, which do the work and
 * tell the user the outcome.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, codeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { openReceiptCaptureModal } from '../capture/capture-dialog.tsx';
import { shortMoneyColumn } from '../money-column.tsx';
import { issueAction, syncAction } from '../page-buttons.tsx';
import { listedReceipts } from './receipt-data.ts';
import { openReceiptDetail } from './receipt-detail.tsx';
import { openTaskReceipt } from './receipt-files.ts';
import { receiptLook } from './receipt-look.ts';
import type { ReceiptRow } from './receipt-rows.ts';
import { reconcileReceipt, retryReceipt, submitReceipt } from './resubmit.ts';
import { RetryAlert } from './retry-alert.tsx';

/**
 * An entry whose condition fails is left as a falsy value, so the order of the actions stays the
 * same from row to row. A failed record without a task, for instance, gets Retry, View and
 * Reconcile.
 */
function receiptActions(row: ReceiptRow) {
  const { record, task, status } = row;
  // Whatever is neither completed nor cancelled counts as open, including a status of its own that
  // a task row brings along.
  const isOpen = status !== 'completed' && status !== 'cancelled';
  // Asks only for some attachment, not for a PDF. Whether one of them is a PDF comes out in
  // openTaskReceipt, after the click.
  const withFile = task?.attachments?.length ? task : undefined;
  return [
    record && status === 'failed' && { label: WORDS.retry(), run: () => retryReceipt(record) },
    record && status === 'pending' && { label: lang('Submit', 'Wasilisha'), run: () => submitReceipt(record) },
    record && { label: WORDS.view(), run: () => void openReceiptDetail(row, record) },
    record && isOpen && { label: lang('Reconcile', 'Linganisha'), run: () => reconcileReceipt(record) },
    task && isOpen && { label: lang('Add receipt', 'Ongeza risiti'), run: () => void openReceiptCaptureModal(task) },
    withFile && { label: lang('View PDF', 'Angalia PDF'), run: () => openTaskReceipt(withFile, 'view') },
    withFile && { label: lang('Download PDF', 'Pakua PDF'), run: () => openTaskReceipt(withFile, 'save') },
  ];
}

/**
 * Both money columns use this, so the VAT and the total of a row are shown in one currency. A row
 * without amounts gives undefined.
 */
const currencyOf = (row: ReceiptRow) => row.amounts?.currencyCode;

/**
 * The filter takes its labels from receiptLook, as the badge column does, so a choice and its rows
 * read alike: "completed" is Filed in both. A click on a row opens the detail only where there is
 * a record.
 */
export function View() {
  return (
    <Screen
      id="tab-receipts"
      title={lang('Fiscal Receipts', 'Risiti za Kodi')}
      mainAction={issueAction()}
      moreActions={[syncAction()]}
    >
      <RetryAlert />
      <RecordList<ReceiptRow>
        source={listedReceipts}
        rowKey={(row) => row.key}
        filters={[
          {
            ...statusFilter(
              ['completed', 'pending', 'failed'].map((value) => ({ value, label: receiptLook(value).label })),
            ),
            name: 'status',
          },
        ]}
        columns={[
          codeColumn(lang('Receipt #', 'Risiti #'), (row) => row.number),
          dateColumn(WORDS.date(), (row) => row.when, { withTime: true }),
          textColumn(WORDS.invoice(), (row) => row.reference, { strong: true, nowrap: true, phone: 'title' }),
          textColumn(WORDS.customer(), (row) => row.customer),
          shortMoneyColumn('VAT', (row) => row.amounts?.vat, currencyOf),
          shortMoneyColumn(WORDS.total(), (row) => row.amounts?.total, currencyOf),
          badgeColumn(WORDS.status(), (row) => receiptLook(row.status), {
            // Compared with undefined because 0 is a real value here: an invoice that was filed
            // and then credited in full comes to 0, and a plain truth test would hide that change.
            detail: (row) =>
              row.changedTo === undefined ? undefined : lang('Invoice changed since', 'Ankara imebadilika baadaye'),
          }),
        ]}
        onRowClick={(row) => row.record && openReceiptDetail(row, row.record)}
        rowActions={receiptActions}
        failed={lang('Failed to load receipts.', 'Imeshindwa kupakia risiti.')}
        empty={lang('No fiscal receipts yet.', 'Bado hakuna risiti za kodi.')}
      />
    </Screen>
  );
}
