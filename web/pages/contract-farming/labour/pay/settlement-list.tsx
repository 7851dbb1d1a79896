/*
 * Shows the weekly settlements as a screen, with what awaits payment and what has been paid above
 * a searchable table. Both figures and the table draw on the same weeklySettlements resource.
 * Approving, paying and cancelling are not defined here but come from the drawer module, so the
 * row menu and the drawer agree. The main button opens the weekly run, which creates new
 * settlements, for users who may approve work logs.
 */
import type { WeeklySettlement } from '#contract/farming/labour/pay.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { addAction } from '../../manage/actions.ts';
import { may } from '../../oversight/rights.ts';
import { subjectName, weeklySettlements } from '../labour-data.ts';
import { LABOUR_WORDS, postingStatuses, spanText } from '../labour-terms.ts';
import { openWeeklyRun } from '../open.ts';
import { cancelStep, nextStep, openSettlement } from './settlement-drawer.tsx';

/**
 * Compares the status exactly, so a cancelled settlement falls into none of the groups asked for
 * on this screen.
 */
const having = (all: WeeklySettlement[], wanted: string) => all.filter(({ status }) => status === wanted);
/**
 * Adds the net, what is to be handed over after advances are deducted, so money already advanced
 * is not counted again.
 */
const netOf = (some: WeeklySettlement[]) => formatMoney(sumBy(some, ({ netPayableTzs }) => netPayableTzs));

/**
 * Drafts count as awaiting payment along with approved settlements, since both still have to be
 * paid.
 */
function awaitingFigures(all: WeeklySettlement[]) {
  const [approved, drafts] = [having(all, 'approved'), having(all, 'draft')];
  // With approved settlements of 30,000 and 20,000 and one draft of 10,000, the value is 60,000
  // and the caption counts 2 approved and 1 draft.
  return {
    value: netOf([...approved, ...drafts]),
    caption: lang(
      `${approved.length} approved · ${counted(drafts.length, 'legacy draft')}`,
      `${approved.length} yameidhinishwa · rasimu ${drafts.length}`,
    ),
  };
}

/** A cancelled settlement counts in no total. */
const inForce = ({ status }: WeeklySettlement, amount = 0) => (status === 'cancelled' ? null : amount);

/**
 * The three amount columns go through inForce, which gives null for a cancelled settlement and 0
 * where an amount is missing, so the row stays visible without adding to the totals. The status
 * filter leaves out 'posted', although postingStatuses has it as an option. A row without a status
 * gets the draft badge.
 */
export function View() {
  return (
    <Screen
      id="cf-tab-weekly-settlements"
      title={lang('Weekly Settlements', 'Malipo ya Wiki')}
      description={lang(
        'Open a settlement to inspect gross earnings, advance recovery, net pay, and accounting/payment state.',
        'Fungua malipo uone mapato, mikopo iliyokatwa na kiasi halisi cha kulipwa.',
      )}
      mainAction={may('worklog.approve') && addAction(lang('Weekly Run', 'Hesabu ya Wiki'), openWeeklyRun)}
    >
      <KpiStrip>
        <LoadedKpi
          label={lang('Awaiting payment', 'Yanasubiri kulipwa')}
          resource={weeklySettlements}
          figures={awaitingFigures}
        />
        <LoadedKpi
          label={lang('Paid all-time', 'Yaliyolipwa muda wote')}
          caption={lang('Accounting posts on payment', 'Huingia uhasibu yakilipwa')}
          resource={weeklySettlements}
          figures={(all) => ({ value: netOf(having(all, 'paid')) })}
        />
      </KpiStrip>
      <RecordList<WeeklySettlement>
        source={weeklySettlements}
        rowKey={({ settlementId }) => settlementId}
        searchText={(row) => [subjectName(row), row.settlementNumber]}
        filters={[statusFilter(postingStatuses.options().filter(({ value }) => value !== 'posted'))]}
        columns={[
          textColumn<WeeklySettlement>(LABOUR_WORDS.subject(), subjectName, {
            strong: true,
            // The settlement number is shown here and is also part of the search text, so a number
            // read off the screen can be searched for.
            detail: (row) => row.settlementNumber,
          }),
          textColumn(WORDS.period(), (row) => spanText(row.periodStartDate, row.periodEndDate), { phone: 'wide' }),
          amountColumn(LABOUR_WORDS.gross(), (row) => inForce(row, row.grossEarningsTzs), { total: true }),
          amountColumn(LABOUR_WORDS.advances(), (row) => inForce(row, row.advancesRecoveredTzs), { total: true }),
          amountColumn(LABOUR_WORDS.net(), (row) => inForce(row, row.netPayableTzs), { total: true, strong: true }),
          badgeColumn(WORDS.status(), ({ status = 'draft' }) => postingStatuses.look(status)),
        ]}
        onRowClick={openSettlement}
        rowActions={(row) => [
          nextStep(row),
          { label: lang('Detail', 'Maelezo'), run: () => openSettlement(row) },
          cancelStep(row),
        ]}
        empty={lang('No weekly settlements yet', 'Bado hakuna malipo ya wiki')}
      />
    </Screen>
  );
}
