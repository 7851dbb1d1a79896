/*
 * Shows the expenses of the selected event as a table, with their total in the screen's
 * description and actions to add, edit, delete and copy them. One reply, held in `spending`, feeds
 * both the rows and the total, so the two agree with each other. Editing goes through a dialog
 * that is loaded on demand, deleting through a confirmed request, and copying through a plain text
 * message built from the same rows. `View` hands `spending` to `eventView`, which starts its load
 * when the tab mounts.
 */
import { Copy, History } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import type { Expense } from '#contract/solvane/event.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { eventData, perEvent } from '../event-data.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { copyMessage } from '../sharing/copy-message.ts';
import { EVENT_WORDS, TAB_NAMES, toGuests } from '../words.ts';
import { expenseCategories } from './categories.ts';

const spending = perEvent((params) => eventData.call('GET /solvane/events/:eventId/expenses', { params }));
const expenses = partOf(spending, (reply) => reply.expenses);

/**
 * Where `forDialog` yields nothing, the `?.` ends the call quietly and no dialog opens.
 */
const editExpense = async (expense: Expense) => (await forDialog(import('./expense-dialog.tsx')))?.showExpense(expense);

function ExpenseList({ workspace: { event, params } }: InEvent) {
  const [showsMessage, setShowsMessage] = useState(false);
  const messageBox = useRef<HTMLPreElement>(null);
  const spent = spending.data;
  // Undefined until a reply is there, which also leaves the screen without a description instead
  // of showing a wrong total.
  const total = spent && formatMoney(spent.totalTzs);
  // `place` counts from 0, hence the `+ 1`: a first expense titled Tent starts its line with "1.
  // Tent". Without a reply the list is empty, and that disables the copy action.
  const lines =
    spent?.expenses.map(({ title, amountTzs }, place) => `${place + 1}. ${title} - ${formatMoney(amountTzs)}`) ?? [];
  const heading = `*${toGuests('Expenses', 'Matumizi')}: ${event.title}*`;
  // The empty strings become blank lines that set the rows apart from heading and total. Before a
  // reply the total would read "undefined", but with no lines there is nothing to copy yet.
  const message = [heading, '', ...lines, '', `*${toGuests('Total', 'Jumla')}: ${total}*`].join('\n');

  function copyList() {
    // The box is drawn only after this state change, so the first copy passes null for it and
    // later copies pass the element.
    setShowsMessage(true);
    return copyMessage(message, messageBox.current);
  }

  const deleteExpense = ({ id, title }: Expense) =>
    runRequest({
      confirm: { message: `${WORDS.delete()}?`, title, danger: true },
      request: () =>
        eventData.call('DELETE /solvane/events/:eventId/expenses/:expenseId', { params: { ...params, expenseId: id } }),
      success: EVENT_WORDS.saved(),
    });

  return (
    <Screen
      title={TAB_NAMES.expenses()}
      description={total && `${WORDS.total()}: ${total}`}
      mainAction={{ label: lang('Add expense', 'Ongeza matumizi'), run: () => runPageAction('new-expense') }}
      moreActions={[
        { label: lang('Copy the list', 'Nakili orodha'), icon: Copy, disabled: lines.length === 0, run: copyList },
        {
          label: EVENT_WORDS.activity(),
          icon: History,
          run: async () => (await import('../activity/activity-trail.ts')).openActivityDrawer(),
        },
      ]}
    >
      <RecordList<Expense>
        source={expenses}
        rowKey={(expense) => expense.id}
        empty={lang('Nothing here yet', 'Hakuna taarifa bado')}
        columns={[
          textColumn(lang('Item', 'Maelezo'), (expense) => expense.title, {
            strong: true,
            detail: (expense) => expense.notes,
          }),
          textColumn(WORDS.category(), (expense) => expenseCategories.label(expense.category)),
          amountColumn(WORDS.amount(), (expense) => expense.amountTzs),
          dateColumn(WORDS.date(), (expense) => expense.paidAt),
        ]}
        onRowClick={editExpense}
        rowActions={(expense) => [
          { label: WORDS.edit(), run: () => editExpense(expense) },
          { label: WORDS.delete(), danger: true, run: () => deleteExpense(expense) },
        ]}
      />
      {showsMessage && (
        <pre ref={messageBox} id="matumiziBox" class="message-box">
          {message}
        </pre>
      )}
    </Screen>
  );
}

export const View = eventView(ExpenseList, [spending]);
