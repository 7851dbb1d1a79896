/*
 * Shows the invoices that concern the tax authority, with figures above a table that can be
 * filtered by fiscal state. The rows come from `listedInvoices`, while the shared `openTasks` help
 * decide which actions a row offers. An invoice's fiscal state drives its badge, its filter value
 * and its menu, and the work behind an action is done in the modules for receipts, capture and
 * submission.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { type FiscalState, fiscalState, isFromEarlierBooks } from '#contract/accounting/fiscal-state.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { openReceiptCaptureForInvoice } from '../capture/capture-dialog.tsx';
import { openTasks } from '../fiscal-data.ts';
import { shortMoneyColumn } from '../money-column.tsx';
import { syncAction } from '../page-buttons.tsx';
import { openInvoiceReceipt } from '../receipts/invoice-receipt.ts';
import { taskOfInvoice, vatOf } from '../receipts/receipt-rows.ts';
import { listedInvoices } from './invoice-data.ts';
import { InvoiceFigures } from './invoice-figures.tsx';
import { prepareInvoice, submitInvoiceToTRA } from './submit-invoice.ts';

/**
 * The record type demands a look for every `FiscalState`, so a new state does not compile until it
 * has one here. The keys also serve as the values of the filter, and the labels as its options.
 */
const stateLooks = (): Record<FiscalState, BadgeLook> => ({
  submitted: { label: lang('Fiscalized', 'Ina risiti'), tone: 'success' },
  prepared: { label: lang('Prepared', 'Imeandaliwa'), tone: 'info' },
  not_prepared: { label: lang('Not prepared', 'Haijaandaliwa'), tone: 'warning' },
  failed: { label: lang('Failed', 'Imeshindwa'), tone: 'danger' },
});

/**
 * Earlier books are checked first, because `fiscalState` would still put such an invoice into one
 * of the ordinary states.
 */
function lookOf(invoice: AccountingDocument): BadgeLook {
  return isFromEarlierBooks(invoice)
    ? { label: lang('From earlier books', 'Ya vitabu vya awali'), tone: 'neutral' }
    : stateLooks()[fiscalState(invoice)];
}

/**
 * Once submitted, an invoice offers only its receipt, to view or to download. Before that the menu
 * depends on whether a receipt record exists, whether the last try failed and whether a task is
 * waiting.
 */
function invoiceActions(invoice: AccountingDocument): OptionalItems<Action> {
  const state = fiscalState(invoice);
  if (state === 'submitted') {
    return [
      { label: lang('View receipt', 'Angalia risiti'), run: () => openInvoiceReceipt(invoice, 'view') },
      { label: lang('Download receipt', 'Pakua risiti'), run: () => openInvoiceReceipt(invoice, 'save') },
    ];
  }
  // Until the open tasks have loaded this searches an empty list, so adding a receipt by hand is
  // then offered only for a failed invoice.
  const hasTask = taskOfInvoice(openTasks.data ?? [], invoice.invoiceId, invoice.referenceNumber);
  const submitLabel = state === 'failed' ? WORDS.retry() : lang('Submit to TRA', 'Wasilisha TRA');
  // Submitting needs a receipt record, so without one the entry is Prepare receipt, whatever the
  // state. A failed invoice with a record gets Retry and Add receipt by hand; an unprepared one
  // with neither record nor task gets only Prepare receipt.
  return [
    invoice.fiscalReceiptRecordId
      ? { label: submitLabel, run: () => submitInvoiceToTRA(invoice) }
      : { label: lang('Prepare receipt', 'Andaa risiti'), run: () => prepareInvoice(invoice) },
    (state === 'failed' || hasTask) && {
      label: lang('Add receipt by hand', 'Ongeza risiti kwa mkono'),
      run: () => openReceiptCaptureForInvoice(invoice),
    },
  ];
}

export function View() {
  const looks = stateLooks();
  // What was filed is in shillings.
  const currencyOf = (invoice: AccountingDocument) => (invoice.filedAs ? BASE_CURRENCY : invoice.currencyCode);
  // The VAT and total columns prefer the sums in `filedAs` to the invoice's own, and `currencyOf`
  // makes the same choice. The two must stay in step: an invoice in dollars that was filed in
  // shillings would otherwise show its shilling sum as dollars.
  return (
    <Screen
      id="tab-invoices"
      title={lang('Fiscal Invoices', 'Ankara za Kodi')}
      description={lang(
        'Paid invoices, and where their receipts stand.',
        'Ankara zilizolipwa, na hali ya risiti zake.',
      )}
      moreActions={[syncAction()]}
    >
      <InvoiceFigures />
      <RecordList<AccountingDocument>
        source={listedInvoices}
        rowKey={(invoice) => invoice.invoiceId}
        filters={[
          {
            ...statusFilter(Object.entries(looks).map(([value, { label }]) => ({ value, label }))),
            // The empty text is none of the four states, so an invoice from earlier books does not
            // turn up under any of them. The name `fiscal` must stay the same as the key that
            // `listedInvoices` reads from the request's filters.
            value: (invoice) => (isFromEarlierBooks(invoice) ? '' : fiscalState(invoice)),
            name: 'fiscal',
          },
        ]}
        columns={[
          textColumn(WORDS.invoice(), (invoice) => invoice.referenceNumber, {
            strong: true,
            nowrap: true,
            sortKey: 'referenceNumber',
          }),
          dateColumn(WORDS.date(), (invoice) => invoice.issueDate || invoice.createdAt, { sortKey: 'issueDate' }),
          textColumn(WORDS.customer(), (invoice) => invoice.customerName, { sortKey: 'customerName' }),
          shortMoneyColumn('VAT', (invoice) => invoice.filedAs?.vatAmount ?? vatOf(invoice), currencyOf),
          shortMoneyColumn(
            WORDS.total(),
            ({ filedAs, totalAmount }) => (filedAs ?? { totalAmount }).totalAmount,
            currencyOf,
          ),
          badgeColumn(WORDS.status(), lookOf),
        ]}
        rowActions={invoiceActions}
        failed={lang('Failed to load invoices.', 'Imeshindwa kupakia ankara.')}
        empty={lang('Invoices appear here once they are paid.', 'Ankara huonekana hapa zikishalipwa.')}
      />
    </Screen>
  );
}
