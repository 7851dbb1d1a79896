/*
 * Shows the recorded expenses as a searchable table with a status filter and actions on each row.
 * `View` works out each category from the chart of accounts and hands the shared `DocumentList`
 * its columns, search text and messages. Row actions come from the same helper as other purchases,
 * and the editor's code is loaded only when somebody edits.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { getDocumentPrimaryCategory } from '#features/financial-data/cost-category.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { chartAccounts, paymentMethodLabel } from '../cash-accounts/cash-accounts.ts';
import { editCurrent } from '../documents/document-changes.ts';
import {
  issueDateColumn,
  moneyColumn,
  partyColumn,
  referenceColumn,
  statusColumn,
} from '../documents/document-columns.ts';
import { DocumentList, documentSearchText } from '../documents/document-list.tsx';
import { listOfDocuments } from '../documents/listed-documents.ts';
import { createAction } from '../frame/create-action.ts';
import { bookActions } from '../import-export/book-actions.ts';
import { purchaseActions, showDetail } from '../purchases/purchase-actions.ts';

/**
 * Created once for the module, so the list outlives a single visit to the screen.
 */
const expenses = listOfDocuments(['expense']);

function rowActions(expense: AccountingDocument) {
  // The editor opens on the document that `editCurrent` hands over, not on the row as listed. If
  // `forDialog` yields nothing for the import, `?.` ends the action without opening a form.
  const edit = () =>
    editCurrent(expense, async (current) =>
      (await forDialog(import('./expense-editor.tsx')))?.openNewExpenseModal(current),
    );
  return purchaseActions(expense, edit, {
    question: lang('Delete this expense?', 'Futa matumizi haya?'),
    success: lang('Expense deleted.', 'Matumizi yamefutwa.'),
    failure: lang('Failed to delete expense.', 'Imeshindwa kufuta matumizi.'),
  });
}

/**
 * Names each account once, in the order of first payment: two payments from cash and one from a
 * bank give two names. An expense without payments gives an empty string.
 */
function paidFrom({ payments }: AccountingDocument): string {
  return [...new Set(payments.map((payment) => paymentMethodLabel(payment.paymentMethod)))].join(', ');
}

export function View() {
  const title = lang('Expenses', 'Matumizi');
  // Until the chart is there, categories are worked out against an empty one instead of holding
  // back the list.
  const chart = chartAccounts.data ?? [];
  // The search text and the column both use this function, so searching for a category finds what
  // the column shows.
  const category = (expense: AccountingDocument) => getDocumentPrimaryCategory(expense, chart);
  return (
    <Screen
      id="tab-expenses"
      title={title}
      mainAction={createAction('openNewExpenseModal')}
      moreActions={bookActions('expenses')}
    >
      <DocumentList
        label={title}
        source={expenses}
        nouns={[lang('expense', 'matumizi'), lang('expenses', 'matumizi')]}
        search={lang('Search expenses…', 'Tafuta matumizi…')}
        searchId="expSearchFilter"
        searchText={(expense) => [documentSearchText(expense), category(expense)]}
        statuses={['draft', 'approved', 'paid', 'voided']}
        columns={[
          referenceColumn(lang('Ref #', 'Namba')),
          issueDateColumn(),
          textColumn(lang('Category', 'Aina'), category, { detail: ({ lines }) => lines[0]?.itemName, phone: 'title' }),
          partyColumn(WORDS.supplier()),
          moneyColumn(),
          textColumn(WORDS.account(), paidFrom, { nowrap: true, phone: 'hidden' }),
          statusColumn(),
        ]}
        onRowClick={showDetail}
        rowActions={rowActions}
        unreachable={lang('Network error loading expenses.', 'Hitilafu ya mtandao katika kupakia matumizi.')}
        failed={lang('Could not load expenses.', 'Imeshindwa kupakia matumizi.')}
        empty={lang(
          'No expenses yet. Record your first expense.',
          'Bado hakuna matumizi. Rekodi matumizi yako ya kwanza.',
        )}
      />
    </Screen>
  );
}
