/*
 * Shows a bill or an expense in the shared detail view, with a card for its receipt if it has one.
 * `showPurchase` takes a whole document, while `viewPurchase` first fetches one by its id and then
 * follows the same path. The two describe functions supply only the modal's id, title and facts;
 * the actions and the receipt card are added around them.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { getDocumentPrimaryCategory } from '#features/financial-data/cost-category.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { chartAccounts } from '../cash-accounts/cash-accounts.ts';
import { type DetailDescription, openDocumentDetail } from '../documents/document-detail.tsx';
import { fetchDocument } from '../documents/document-requests.ts';
import { receiptActions } from './purchase-actions.ts';

function commonFacts({ customerName, issueDate }: AccountingDocument) {
  return [
    { label: WORDS.supplier(), value: customerName },
    { label: WORDS.date(), value: formatCalendarDate(issueDate) },
  ];
}

/**
 * A bill without a reference number is titled by its `invoiceId`, so the title still tells which
 * bill is open. Only the status 'overdue' colours the due date; the date itself is not compared
 * with today.
 */
function describeBill(bill: AccountingDocument): DetailDescription {
  return {
    id: 'billDetailModal',
    title: lang('Bill: ', 'Bili: ') + (bill.referenceNumber || bill.invoiceId),
    facts: [
      ...commonFacts(bill),
      {
        label: lang('Due Date', 'Tarehe ya Mwisho'),
        value: formatCalendarDate(bill.dueDate),
        tone: bill.status === 'overdue' ? 'danger' : undefined,
      },
      { label: WORDS.currency(), value: bill.currencyCode },
    ],
  };
}

/**
 * While the chart of accounts has no data, the category is worked out against an empty list
 * instead of holding up the view.
 */
function describeExpense(expense: AccountingDocument): DetailDescription {
  return {
    id: 'expenseDetailModal',
    title: lang('Expense Details', 'Maelezo ya Matumizi'),
    facts: [
      { label: lang('Ref #', 'Namba'), value: expense.referenceNumber },
      { label: lang('Category', 'Aina'), value: getDocumentPrimaryCategory(expense, chartAccounts.data ?? []) },
      ...commonFacts(expense),
      { label: WORDS.currency(), value: expense.currencyCode },
    ],
  };
}

/** The detail view of a bill or an expense. Nothing in it changes the document. */
export function showPurchase(opened: AccountingDocument): void {
  void openDocumentDetail(opened, (document, close) => {
    const receipt = receiptActions(document);
    // Any type other than 'expense' is described as a bill.
    return {
      ...(document.documentType === 'expense' ? describeExpense(document) : describeBill(document)),
      actions: [{ label: WORDS.close(), run: close }],
      more: receipt.length > 0 && (
        <Card title={lang('Receipt Attachment', 'Kiambatisho cha Risiti')}>
          <ActionButtons actions={receipt} />
        </Card>
      ),
    };
  });
}

/** For a list that has only the id. */
export async function viewPurchase(invoiceId: string): Promise<void> {
  // Nothing is shown or reported here when `forDialog` yields no result. A result that came back
  // as a failure is told in a toast.
  const found = await forDialog(fetchDocument(invoiceId));
  if (!found) return;
  if (found.ok) showPurchase(found.data);
  else toast(failureText(found), 'error');
}
