/*
 * Builds the invoices screen: the table, its filters and the actions of each row. Rows come from
 * `listedInvoices`, which `load` fills, while `searched` is given the invoice documents as a
 * separate source. Clicking a row and choosing View open the same detail, whose code is imported
 * on first use.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import {
  dueDateColumn,
  issueDateColumn,
  moneyColumn,
  partyColumn,
  referenceColumn,
  statusColumn,
} from '../documents/document-columns.ts';
import { DocumentList } from '../documents/document-list.tsx';
import { documentsOfType } from '../documents/document-requests.ts';
import { bookActions } from '../import-export/book-actions.ts';
import { invoiceActions } from './invoice-actions.ts';
import { listedInvoices } from './listed-invoices.ts';

async function view(invoice: AccountingDocument) {
  (await forDialog(import('./invoice-detail.tsx')))?.showInvoice(invoice);
}

function rowActions(invoice: AccountingDocument) {
  // No `leave` is passed, since a row has no dialog behind it to close; the actions then use the
  // default that does nothing.
  const { pay, edit, print, send, others } = invoiceActions(invoice);
  const open = { label: WORDS.view(), run: () => view(invoice) };
  // The first stands beside the row. A draft is still being written, though paying it issues it.
  const [first, second] = invoice.status === 'draft' ? [edit, pay] : [pay, edit];
  // Position matters, so entries that do not apply stay in place as `false`. For a paid invoice
  // with nothing outstanding `first` is `false`, and Edit keeps its place after View instead of
  // moving up beside the row.
  return [first, open, second, print, send, ...others];
}

/**
 * Loads the same source that the table draws from, so the screen and its loading cannot drift
 * apart.
 */
export const load = () => listedInvoices.load();

export function View() {
  // The main action is run by name through `runPageAction`, which spares this screen an import of
  // the editor. The Paid column is the ordinary money column reading `paidAmount`, hidden on
  // phones, where the outstanding amount remains.
  return (
    <Screen
      id="tab-invoices"
      title={lang('Invoices', 'Ankara')}
      mainAction={{ label: lang('New Invoice', 'Ankara Mpya'), run: () => runPageAction('openNewInvoiceModal') }}
      moreActions={bookActions('invoices')}
    >
      <DocumentList
        id="invoiceTable"
        label={lang('Invoices', 'Ankara')}
        source={listedInvoices}
        searched={documentsOfType('invoice')}
        nouns={[lang('invoice', 'ankara'), lang('invoices', 'ankara')]}
        search={lang('Search invoices…', 'Tafuta ankara…')}
        searchId="invSearchFilter"
        statusTabs
        statuses={[
          'draft',
          'sent',
          'paid',
          { value: 'partially_paid', label: lang('Partially Paid', 'Imelipwa Sehemu') },
          'overdue',
          'credited',
          'voided',
        ]}
        columns={[
          referenceColumn(lang('Invoice #', 'Namba')),
          partyColumn(),
          issueDateColumn(lang('Issue Date', 'Tarehe')),
          dueDateColumn(),
          moneyColumn(),
          { ...moneyColumn(lang('Paid', 'Imelipwa'), 'paidAmount'), phone: 'hidden' },
          moneyColumn(lang('Outstanding', 'Deni'), 'outstandingAmount'),
          statusColumn(),
        ]}
        onRowClick={view}
        rowActions={rowActions}
        empty={lang('No records yet — create your first one above.', 'Bado hakuna ankara — unda ya kwanza hapo juu.')}
      />
    </Screen>
  );
}
