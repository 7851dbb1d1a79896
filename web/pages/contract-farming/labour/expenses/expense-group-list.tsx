/*
 * Renders the expense group screen, with two summary figures above a list that can be searched and
 * filtered. Figures and list share the expenseGroups resource, and figuresOf picks out the groups
 * that each figure counts. Clicking a row opens that group's dashboard. A draft can also be posted
 * to accounting from its row, provided the user has the right and confirms the step.
 */
import type { ExpenseGroup } from '#contract/farming/labour/pay.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { addAction } from '../../manage/actions.ts';
import { may } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { expenseGroups } from '../labour-data.ts';
import { expenseCategories, FAILED, postingStatuses } from '../labour-terms.ts';
import { openNewExpenseGroup } from '../open.ts';

/**
 * The path needs just expenseGroupId, which is picked from the group passed whole as params. The
 * body is empty because the items and totals are not sent again at this step.
 */
function post(group: ExpenseGroup) {
  return runRequest({
    confirm: lang(
      'Post to accounting? This creates one rolled-up supplier bill while keeping item detail in Farming.',
      'Ingiza kwenye uhasibu? Itaunda bili moja ya msambazaji, na vipengele vitabaki kwenye Kilimo.',
    ),
    request: () =>
      manageData.call('POST /contract-farming/expense-groups/:expenseGroupId/post', { params: group, body: {} }),
    success: lang('Posted to accounting', 'Imeingizwa kwenye uhasibu'),
    failure: FAILED.action(),
  });
}

/**
 * Works in two stages: the statuses and the caption are fixed here, and the returned function is
 * given the groups later by LoadedKpi. With 'posted' and 'paid', groups of 1,000 posted, 500 paid
 * and 200 draft give a value of 1,500 and a caption for 2. A group without a status is compared as
 * an empty string and so matches neither figure's statuses.
 */
function figuresOf(statuses: string[], caption: (count: number) => string) {
  return (all: ExpenseGroup[]) => {
    // The caption must count the same filtered groups that are summed, so both are taken from this
    // one array.
    const some = all.filter(({ status = '' }) => statuses.includes(status));
    return { value: formatMoney(sumBy(some, ({ totalAmountTzs }) => totalAmountTzs)), caption: caption(some.length) };
  };
}

/**
 * Shared by the row click and the Open action, so both lead to the same dashboard.
 */
const open = ({ expenseGroupId }: ExpenseGroup) => openDashboard('expense_group', expenseGroupId);

/**
 * The status filter offers draft, posted and paid. The shared vocabulary also holds approved and
 * cancelled, which are removed from the choices but not from the rows. For a group that is not a
 * draft, or a user without 'settlement.post', the first row action is false in place of an action,
 * while Open is there for everyone. A missing total counts as 0 in the amount column.
 */
export function View() {
  return (
    <Screen
      id="cf-tab-expense-groups"
      title={lang('Itemized Expenses', 'Matumizi Yenye Vipande')}
      description={lang(
        'Item detail stays in Farming, one subject posts to accounting',
        'Vipengele hubaki kwenye Kilimo, na mada moja huingia uhasibu',
      )}
      mainAction={addAction(lang('Expense Group', 'Kundi la Matumizi'), openNewExpenseGroup)}
    >
      <KpiStrip>
        <LoadedKpi
          label={lang('Posted to accounting', 'Yaliyoingia uhasibu')}
          resource={expenseGroups}
          figures={figuresOf(['posted', 'paid'], (count) =>
            lang(counted(count, 'group'), `${count === 1 ? 'kundi' : 'makundi'} ${count}`),
          )}
        />
        <LoadedKpi
          label={lang('Drafts awaiting post', 'Rasimu zinazosubiri')}
          resource={expenseGroups}
          figures={figuresOf(['draft'], (count) => lang(counted(count, 'draft'), `rasimu ${count}`))}
        />
      </KpiStrip>
      <RecordList<ExpenseGroup>
        source={expenseGroups}
        rowKey={({ expenseGroupId }) => expenseGroupId}
        searchText={({ subject, vendorName, expenseGroupNumber }) => [subject, vendorName, expenseGroupNumber]}
        filters={[
          statusFilter(postingStatuses.options().filter(({ value }) => !['approved', 'cancelled'].includes(value))),
        ]}
        columns={[
          textColumn(lang('Subject', 'Mada'), (group) => group.subject, {
            strong: true,
            // The group number and the supplier shown under the subject are also covered by the
            // search text, so what can be read in this cell can be searched for.
            detail: (group) => dotted(group.expenseGroupNumber, group.vendorName),
          }),
          dateColumn(WORDS.date(), (group) => group.expenseDate),
          textColumn(WORDS.category(), (group) => expenseCategories.label(group.category)),
          amountColumn(WORDS.total(), (group) => group.totalAmountTzs ?? 0, { total: true }),
          badgeColumn(WORDS.status(), ({ status = 'draft' }) => postingStatuses.look(status)),
        ]}
        onRowClick={open}
        rowActions={(group) => [
          group.status === 'draft' &&
            may('settlement.post') && { label: lang('Post', 'Ingiza'), run: () => post(group) },
          { label: WORDS.open(), run: () => open(group) },
        ]}
        empty={lang('No expense groups yet', 'Bado hakuna makundi ya matumizi')}
      />
    </Screen>
  );
}
