/*
 * Shows the bills as a searchable list with actions on each row. The rows come from a list of its
 * own, while the search is given the shared book of bills. Both leave out the bills that mirror an
 * expense, so a search cannot turn up what the list hides. Editing and deleting go through the
 * shared document and purchase helpers, to which this screen adds its own wording and its editor.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { editCurrent } from '../documents/document-changes.ts';
import {
  dueDateColumn,
  issueDateColumn,
  moneyColumn,
  partyColumn,
  referenceColumn,
  statusColumn,
} from '../documents/document-columns.ts';
import { DocumentList } from '../documents/document-list.tsx';
import { listOfDocuments } from '../documents/listed-documents.ts';
import { createAction } from '../frame/create-action.ts';
import { bookActions } from '../import-export/book-actions.ts';
import { purchaseActions, showDetail } from '../purchases/purchase-actions.ts';
import { bills, isExpenseMirrorBill } from './bill-book.ts';

/**
 * Made once for the module, so the list outlives a single rendering of the screen. The filter has
 * to match the one in the book of bills, or an expense would show up here a second time as a bill.
 */
const listedBills = listOfDocuments(['bill'], { leavesOut: isExpenseMirrorBill });

function rowActions(bill: AccountingDocument) {
  // The editor gets the document that editCurrent hands over and not the row as listed, which may
  // be out of date. The editor's module is loaded at the first edit.
  const edit = () =>
    editCurrent(bill, async (current) => (await forDialog(import('./bill-editor.tsx')))?.editBill(current));
  return purchaseActions(bill, edit, {
    question: lang('Delete this bill?', 'Futa bili hii?'),
    success: lang('Bill deleted.', 'Bili imefutwa.'),
    failure: lang('Failed to delete bill.', 'Imeshindwa kufuta bili.'),
  });
}

/**
 * Gives the second line of the amount column. A bill of 100,000 with 40,000 outstanding reads
 * "40,000 left" in its currency, but only while its status is partially paid; for any other status
 * there is no second line.
 */
function leftToPay({ status, outstandingAmount, currencyCode }: AccountingDocument): string | undefined {
  const left = formatMoney(outstandingAmount, currencyCode);
  return status === 'partially_paid' ? lang(`${left} left`, `Imebaki ${left}`) : undefined;
}

export function View() {
  const title = lang('Bills', 'Bili');
  return (
    <Screen
      id="tab-bills"
      title={title}
      mainAction={createAction('openNewBillModal')}
      moreActions={bookActions('bills')}
    >
      <DocumentList
        label={title}
        source={listedBills}
        searched={bills}
        nouns={[lang('bill', 'bili'), lang('bills', 'bili')]}
        search={lang('Search bills…', 'Tafuta bili…')}
        searchId="billSearchFilter"
        statuses={['draft', 'received', 'partially_paid', 'paid', 'credited', 'overdue', 'voided']}
        columns={[
          referenceColumn(lang('Bill #', 'Namba')),
          partyColumn(WORDS.supplier()),
          issueDateColumn(),
          dueDateColumn(),
          { ...moneyColumn(), detail: leftToPay },
          statusColumn(),
        ]}
        onRowClick={showDetail}
        rowActions={rowActions}
        unreachable={lang('Network error loading bills.', 'Hitilafu ya mtandao katika kupakia bili.')}
        failed={lang('Could not load bills.', 'Imeshindwa kupakia bili.')}
        empty={lang('No bills yet. Record your first bill.', 'Bado hakuna bili. Rekodi bili yako ya kwanza.')}
      />
    </Screen>
  );
}
