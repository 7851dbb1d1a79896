import type { FlowRow } from '#contract/farming/manage/activity-flow.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { weeklySettlements } from '../../labour/labour-data.ts';
import { activityActions } from '../actions.ts';
import { openEntity } from '../open.ts';
import { practiceText } from '../practice-text.ts';
import { activityStatuses, dayLabel, FARM_WORDS, paymentStates, placeLabel } from '../terms.ts';

const payments = joined(
  [weeklySettlements],
  () =>
    new Map(
      weeklySettlements.data?.map(({ settlementId, status }) => [settlementId, status === 'paid' ? 'paid' : 'unpaid']),
    ),
);

/** Logged work belongs to a settlement from its draft on, and is paid with it. Empty while that is not known. */
function paymentOf({ entry, isPaid }: FlowRow): string {
  if (isPaid && entry?.settlementId) return payments.data?.get(entry.settlementId) ?? '';
  return isPaid ? 'paid' : 'unpaid';
}

export function quantityText({ quantity, unit }: FlowRow): string {
  return quantity ? `${formatQuantity(quantity)} ${unit}`.trim() : '';
}

export function whenText({ date, day, activity }: FlowRow): string {
  if (date) return formatCalendarDate(date);
  return activity?.day === undefined ? '' : dayLabel(day);
}

interface FlowListProps {
  source: Loadable<readonly FlowRow[]> | readonly FlowRow[];
  /** All the work was done in the one place that the screen names. */
  isOnePlace?: boolean;
}

/** Activities and work-log entries, with each activity's next step. */
export function FlowList({ source, isOnePlace }: FlowListProps) {
  return (
    <RecordList<FlowRow>
      label={FARM_WORDS.activities()}
      source={source}
      rowKey={(row) => row.key}
      search={lang('Search activities...', 'Tafuta shughuli...')}
      searchText={({ title, kind, who, activity, place }) => [
        title,
        practiceText(title),
        kind,
        who,
        activity?.input,
        place.farm?.name,
        place.plot?.name,
        place.subPlot?.name,
      ]}
      filters={[
        statusFilter(activityStatuses.options()),
        {
          label: FARM_WORDS.payment(),
          all: lang('Paid and unpaid', 'Zote'),
          options: paymentStates.options(),
          value: paymentOf,
        },
      ]}
      empty={lang(
        'No activities yet. Add one, or auto-plan a plot from its plant.',
        'Bado hakuna shughuli. Ongeza moja, au panga kitalu kutokana na zao lake.',
      )}
      columns={[
        textColumn(FARM_WORDS.activity(), (row) => practiceText(row.title), {
          strong: true,
          detail: (row) => dotted(!row.entry && practiceText(row.activity?.input), quantityText(row), row.who),
        }),
        !isOnePlace && textColumn(FARM_WORDS.place(), (row) => placeLabel(row.place), { phone: 'wide' }),
        { header: WORDS.date(), cell: whenText, value: (row) => row.date, nowrap: true, isStateless: true },
        amountColumn(FARM_WORDS.cost(), (row) => row.cost, { total: true }),
        badgeColumn(FARM_WORDS.payment(), (row) => paymentStates.look(paymentOf(row))),
        badgeColumn(WORDS.status(), (row) => activityStatuses.look(row.status)),
      ]}
      onRowClick={({ activity, entry }) =>
        activity ? openEntity('activity', activity.id) : entry && openDashboard('work_log', entry.logId)
      }
      rowActions={({ activity, entry }) => (activity && !entry ? activityActions(activity, { fromList: true }) : [])}
    />
  );
}
