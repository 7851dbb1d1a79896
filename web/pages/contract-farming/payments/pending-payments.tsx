/*
 * Lists finished activities and expenses that are not paid yet, and lets a member pay them or ask
 * for payment. Both kinds are brought into one row shape, so that the totals, the list and the
 * actions can treat them alike. Rows are worked out from the farm index and the pending requests.
 * The member's rights then decide whether a button pays, requests or is left out.
 */
import { CheckCheck } from 'lucide-preact';
import { type FarmIndex, namesOf, type Place, placeOf, placeOfNamed } from '#contract/farming/manage/farm-index.ts';
import { activityCost, awaitingPayment, expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { costKindLabel } from '#features/financial-data/cost-kinds.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openEntity, openExpense, withFarms } from '../manage/open.ts';
import { practiceText } from '../manage/practice-text.ts';
import { pendingRequests } from '../oversight/approvals.ts';
import { may, mayPay } from '../oversight/rights.ts';
import { farmStore } from '../store/farm-store.ts';
import { farmIndex } from '../store/farm-view.ts';

/**
 * The common shape of both kinds. `isExpense` is what later tells which record an id belongs to,
 * for opening it and for paying it.
 */
interface Unpaid {
  id: string;
  isExpense: boolean;
  title: string;
  place: string;
  category: string;
  date: string | undefined;
  amount: number;
  isRequested: boolean;
}

/**
 * Empty names are skipped, so a record with only a farm shows just that. With no names at all it
 * gets a general label instead of a blank.
 */
const pathOf = (place: Place) =>
  Object.values(namesOf(place)).filter(Boolean).join(' · ') || lang('Farm Manage', 'Simamia Shamba');

function unpaidIn(index: FarmIndex): Unpaid[] {
  const { activities, expenses } = awaitingPayment(index.blob);
  // An edit to a paid activity is no request for payment, so it gives an empty list, which
  // `flatMap` drops. Ids of activities and expenses share this set, and also the row keys below,
  // so the two kinds must not have an id in common.
  const requested = new Set(
    pendingRequests().flatMap(({ type, entityId }) => (type === 'paid_activity_edit' ? [] : entityId)),
  );
  return [
    ...activities.map((activity) => ({
      id: activity.id,
      isExpense: false,
      title: practiceText(activity.action) || lang('Activity', 'Shughuli'),
      place: pathOf(placeOf(index, activity)),
      category: activity.kind ?? '',
      date: activity.activityDate,
      amount: activityCost(activity),
    })),
    ...expenses.map((expense) => ({
      id: expense.id,
      isExpense: true,
      title:
        expense.description ||
        (expense.category && costKindLabel(expense.category)) ||
        lang('Manual expense', 'Matumizi'),
      place: pathOf(placeOfNamed(index, expense)),
      category: expense.category || 'other',
      date: expense.date,
      amount: expenseAmount(expense),
    })),
  ].map((row) => ({ ...row, isRequested: requested.has(row.id) }));
}

/**
 * Rows are plain copies made from the store, so they must be derived again when it changes. Naming
 * `farmStore` as the source ties them to it.
 */
const unpaid = joined([farmStore], () => unpaidIn(farmIndex()));

/**
 * Imported only when a payment is started, so the page opens without this code.
 */
const payments = () => import('../manage/payments/mark-paid.ts');

const showDetails = ({ id, isExpense }: Unpaid) => (isExpense ? openExpense(id) : openEntity('activity', id));

/**
 * Pay and Request run the same call; only label and hint differ here. The kind of row chooses
 * between the two marking functions.
 */
function payAction({ id, isExpense, isRequested }: Unpaid) {
  const run = () =>
    withFarms(payments(), (marks) =>
      (isExpense ? marks.markExpensePaid : marks.markActivityPaid)(id, { fromList: true }),
    );
  // Without the right to pay, a row offers a request only if none is pending and the member may
  // ask; otherwise the result is `false` and there is no button. Somebody who may pay gets past
  // this and can pay a requested row too.
  if (!mayPay())
    return (
      !isRequested &&
      may('payment.request') && {
        label: lang('Request', 'Omba'),
        hint: lang('Request payment approval', 'Omba idhini ya malipo'),
        run,
      }
    );
  const hint = lang(
    `Mark this ${isExpense ? 'expense' : 'activity'} Paid and post to Accounting`,
    'Weka kuwa imelipwa na uingize kwenye Uhasibu',
  );
  return { label: lang('Pay', 'Lipa'), hint, run };
}

/**
 * Undefined rows mean there is no data yet, and the card then has no value. An empty list is
 * different: it shows a sum of zero and `0 unpaid`.
 */
function Total({ label, rows }: { label: string; rows: Unpaid[] | undefined }) {
  return (
    <KpiCard
      label={label}
      value={rows && formatMoney(sumBy(rows, ({ amount }) => amount))}
      caption={rows && lang(`${rows.length} unpaid`, `${rows.length} hayajalipwa`)}
    />
  );
}

/**
 * The third total overlaps the first two: a requested expense of 20,000 counts under Expenses and
 * again under Requested, so the three must not be added up.
 */
export function View() {
  useFresh(farmStore);
  // Undefined until there is data. The main button needs at least one row, so it is absent then
  // and also when nothing is unpaid.
  const rows = unpaid.data;
  return (
    <Screen
      title={lang('Pending Payments', 'Malipo Yanayosubiri')}
      description={lang(
        'Finished work and expenses that are not paid yet.',
        'Kazi zilizokamilika na matumizi ambayo hayajalipwa.',
      )}
      mainAction={
        Boolean(rows?.length) &&
        (mayPay() || may('payment.request')) && {
          label: mayPay() ? lang('Pay All Ready', 'Lipa Yote Yaliyo Tayari') : lang('Request All', 'Omba Malipo Yote'),
          icon: CheckCheck,
          // No rows are handed over, so what the member has typed in the list's search does not
          // narrow this call.
          run: () => withFarms(payments(), (marks) => marks.markAllReadyPaid()),
        }
      }
    >
      <KpiStrip>
        <Total label={lang('Farm work', 'Kazi za shamba')} rows={rows?.filter(({ isExpense }) => !isExpense)} />
        <Total label={lang('Expenses', 'Matumizi')} rows={rows?.filter(({ isExpense }) => isExpense)} />
        <Total label={lang('Requested', 'Yaliyoombwa')} rows={rows?.filter(({ isRequested }) => isRequested)} />
      </KpiStrip>
      <RecordList<Unpaid>
        source={unpaid}
        rowKey={({ id }) => id}
        searchText={({ title, place, category }) => [title, place, category, costKindLabel(category)]}
        columns={[
          textColumn(WORDS.description(), (row) => row.title, { strong: true, detail: (row) => row.place }),
          textColumn(WORDS.category(), (row) => costKindLabel(row.category)),
          dateColumn(WORDS.date(), (row) => row.date),
          amountColumn(WORDS.amount(), (row) => row.amount, { total: true, tone: () => 'danger' }),
          badgeColumn(WORDS.status(), ({ isRequested }) =>
            isRequested
              ? { label: lang('Awaiting accountant', 'Inasubiri mhasibu'), tone: 'info' }
              : { label: lang('Unpaid', 'Haijalipwa'), tone: 'warning' },
          ),
        ]}
        onRowClick={showDetails}
        rowActions={(row) => [payAction(row), { label: lang('Details', 'Maelezo'), run: () => showDetails(row) }]}
        empty={
          <EmptyState title={lang('Nothing to pay', 'Hakuna cha kulipa')}>
            {lang('Work shows here once it is done.', 'Kazi huonekana hapa ikikamilika.')}
          </EmptyState>
        }
      />
    </Screen>
  );
}
