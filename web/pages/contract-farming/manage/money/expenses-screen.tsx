/*
 * Shows the farm expenses in a table, newest first, with a filter by payment state and a button
 * that opens the expense form. Rows come from the farm blob through `expenses`, and
 * `isExpensePaid` decides nearly everything that differs between them: the payment badge, the
 * accounting badge and the set of row actions. Clicking a row opens the expense itself, while the
 * form serves for recording a new one and for editing one that is still unpaid.
 */
import { type FarmExpense, isExpensePaid } from '#contract/farming/manage/farm-records.ts';
import { expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { costKindLabel } from '#features/financial-data/cost-kinds.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { mayPay } from '../../oversight/rights.ts';
import { farmBlob, farmStore } from '../../store/farm-store.ts';
import { addAction, editAction, payAction, postAction, trashAction } from '../actions.ts';
import { openExpense, openExpenseForm } from '../open.ts';
import { FARM_WORDS, paymentStates } from '../terms.ts';
import { latestFirst, placeColumn, postingLook } from './money-columns.ts';

/**
 * The blob is read inside the callback and not once at module load, so a new run of it sees the
 * records as they then are.
 */
const expenses = joined([farmStore], () => latestFirst(farmBlob().expenses));

/**
 * The filter and the payment badge both take their value from here, so a row cannot show one state
 * and be filtered under the other.
 */
const paymentOf = (expense: FarmExpense) => (isExpensePaid(expense) ? 'paid' : 'unpaid');

/**
 * Editing is offered while an expense is unpaid. Once it is paid, `paidActions` leaves editing
 * out, and gives no actions at all to a member who may not pay.
 */
function unpaidActions({ id }: FarmExpense) {
  return [
    payAction('expense', id, true),
    editAction(() => openExpenseForm({ expenseId: id })),
    trashAction('expenses', id),
  ];
}

/** One that was typed wrong goes to the trash, and is entered again. */
const paidActions = (expense: FarmExpense) =>
  mayPay() ? [postAction('expenses', expense), trashAction('expenses', expense.id)] : [];

export function View() {
  return (
    <Screen
      title={FARM_WORDS.expenses()}
      mainAction={addAction(lang('Record Expense', 'Rekodi Matumizi'), () => openExpenseForm())}
    >
      <RecordList<FarmExpense>
        source={expenses}
        rowKey={(expense) => expense.id}
        empty={lang('No expenses recorded yet.', 'Bado hakuna matumizi yaliyorekodiwa.')}
        filters={[
          {
            label: FARM_WORDS.payment(),
            all: lang('Paid and unpaid', 'Zote'),
            options: paymentStates.options(),
            value: paymentOf,
          },
        ]}
        columns={[
          textColumn(WORDS.description(), (expense) => expense.description, {
            strong: true,
            // An expense without a category gets no detail line, and the label lookup is skipped.
            detail: ({ category }) => category && costKindLabel(category),
          }),
          placeColumn(),
          dateColumn(WORDS.date(), (expense) => expense.date),
          amountColumn(WORDS.amount(), expenseAmount, { total: true }),
          badgeColumn(FARM_WORDS.accounting(), (expense) => (isExpensePaid(expense) ? postingLook(expense) : null), {
            phone: 'double',
          }),
          badgeColumn(FARM_WORDS.payment(), (expense) => paymentStates.look(paymentOf(expense))),
        ]}
        onRowClick={({ id }) => openExpense(id)}
        rowActions={(expense) => (isExpensePaid(expense) ? paidActions(expense) : unpaidActions(expense))}
      />
    </Screen>
  );
}
