/*
 * Opens one expense in a drawer with its facts and the actions that suit its state. The opener
 * gives the drawer a source that finds the expense in the farm store by its id, and `expenseLook`
 * turns what is found into name, place, badge, actions and tab. Whether the expense is paid
 * decides most of the actions.
 */
import { namesOf, placeOfNamed, placePath } from '#contract/farming/manage/farm-index.ts';
import { type FarmExpense, isExpensePaid, live } from '#contract/farming/manage/farm-records.ts';
import { expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { costKindLabel } from '#features/financial-data/cost-kinds.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { editAction, payAction, postAction } from '../manage/actions.ts';
import { openExpenseForm } from '../manage/open.ts';
import { FARM_WORDS, paymentStates } from '../manage/terms.ts';
import { openAuditDrawer } from '../oversight/audit-drawer.tsx';
import { mayPay } from '../oversight/rights.ts';
import { paymentMethods } from '../scheme/scheme-terms.ts';
import { farmStore } from '../store/farm-store.ts';
import { farmIndex } from '../store/farm-view.ts';

/**
 * Called by the drawer with the expense it has found, so paid state and rights are worked out anew
 * for each description rather than kept from when the drawer was opened.
 */
function expenseLook(expense: FarmExpense): RecordLook {
  const { id, description, category, date, paidBy } = expense;
  const isPaid = isExpensePaid(expense);
  const facts = [
    { label: WORDS.amount(), value: formatMoney(expenseAmount(expense)), strong: true },
    { label: WORDS.category(), value: costKindLabel(category) },
    { label: WORDS.date(), value: formatCalendarDate(date) },
    { label: WORDS.method(), value: paidBy && paymentMethods.label(paidBy) },
  ];
  // A `false` among the actions stands for one that is not offered. A paid expense can be posted
  // by those who may pay and can't be edited here; an unpaid one has the payment action and the
  // edit form. History is there in both states.
  return {
    name: description || (category && costKindLabel(category)) || FARM_WORDS.expense(),
    description: placePath(namesOf(placeOfNamed(farmIndex(), expense))),
    badge: paymentStates.look(isPaid ? 'paid' : 'unpaid'),
    actions: [
      isPaid ? mayPay() && postAction('expenses', expense) : payAction('expense', id, false),
      !isPaid && editAction(() => openExpenseForm({ expenseId: id })),
      { label: lang('History', 'Historia'), run: () => openAuditDrawer('expense', id) },
    ],
    tabs: [{ id: 'details', label: lang('Details', 'Maelezo'), content: <Facts facts={facts} /> }],
  };
}

export function openExpenseDrawer(expenseId: string): void {
  // Passing a source instead of the record lets the drawer follow the store, for instance when the
  // expense is paid while it is open. An id that is not among the live expenses finds nothing,
  // which is what the `missing` text is for.
  const source = partOf(farmStore, ({ expenses }) => live(expenses).find(({ id }) => id === expenseId));
  void openDialog(() => (
    <RecordDrawer
      size="medium"
      source={source}
      kind={FARM_WORDS.expense()}
      missing={lang('Not found.', 'Haikupatikana.')}
      describe={expenseLook}
    />
  ));
}
