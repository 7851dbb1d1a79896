/*
 * Shows logged farm work on one screen, with unit totals on top and the list of entries below.
 * Both parts read the same workLogs source, but the totals count every log while the list keeps
 * only entries within the chosen period. View holds the period choice and hands it to the list as
 * a test and as a key built from its two ends.
 */
import { useMemo, useState } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import type { WorkLogEntry } from '#contract/farming/labour/labour-records.ts';
import { indexFarms, placeOfEntry } from '#contract/farming/manage/farm-index.ts';
import { unitStatistics } from '#contract/farming/manage/unit-quantities.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { chosenPeriod, initialPeriod, PERIODS } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { type ListFilter, statusFilter } from '#ui/table/list-filters.ts';
import { openUnit } from '../../manage/open.ts';
import { placeOptions } from '../../manage/places/place-field.tsx';
import { practiceText } from '../../manage/practice-text.ts';
import { FARM_WORDS } from '../../manage/terms.ts';
import { recentQuantities } from '../../manage/units/unit-cards.tsx';
import { may } from '../../oversight/rights.ts';
import { farmBlob } from '../../store/farm-store.ts';
import { farmIndex, workLogs } from '../../store/farm-view.ts';
import { entryStatuses, LABOUR_WORDS } from '../labour-terms.ts';
import { logWorkAction } from '../open.ts';
import { groupOptions, projectOptions, workerOptions } from '../pickers.tsx';
import { approveAll } from './entry-actions.ts';
import { dayOfEntry, EntryList } from './entry-list.tsx';

const MOST_UNITS = 6;
const PERIOD_OPTIONS = [PERIODS.all(), PERIODS.thisWeek(), PERIODS.thisMonth(), PERIODS.lastMonth(), PERIODS.custom()];

function LoggedUnits() {
  const logs = workLogs.data;
  // Emptying activities in a copy of the blob keeps their quantities out of the totals, which then
  // come from the logs. Until the logs arrive, an empty list stands in for them.
  const units = useMemo(
    () => unitStatistics(indexFarms({ ...farmBlob(), activities: [] }, { logs: logs ?? [] }), today()),
    [logs],
  );
  // This return has to stay below useMemo, so that the hook runs on every render.
  if (units.length === 0) return null;
  return (
    <KpiStrip>
      {units.slice(0, MOST_UNITS).map((unit) => (
        <KpiCard
          key={unit.unit}
          label={unit.label}
          value={formatQuantity(unit.total)}
          caption={recentQuantities(unit)}
          onClick={() => openUnit(unit.unit)}
        />
      ))}
    </KpiStrip>
  );
}

function entryFilters(): (ListFilter<WorkLogEntry> | false)[] {
  const index = farmIndex();
  // Only activities that some entry links to become options: with ten activities and entries
  // linked to two of them, two are offered.
  const linked = new Set(index.labour.logs.map((entry) => entry.linkedActivityId));
  const activities = index.blob.activities
    .filter(({ id }) => linked.has(id))
    .map(({ id, action }) => ({ value: id, label: practiceText(action) || id }));
  const filters: ListFilter<WorkLogEntry>[] = [
    statusFilter(entryStatuses.options()),
    {
      label: LABOUR_WORDS.subject(),
      all: lang('Everyone', 'Wote'),
      options: [...workerOptions(), ...groupOptions()],
      // The worker id wins over the group id, so an entry carrying both is found under the worker
      // and not under the group.
      value: (entry) => entry.workerId || entry.groupId,
    },
    {
      label: FARM_WORDS.place(),
      all: lang('All places', 'Mahali pote'),
      options: placeOptions(),
      // An entry matches when one of its places has the chosen id, whatever level that place is
      // on; a missing level is passed over.
      matches: (entry, id) => Object.values(placeOfEntry(index, entry)).some((place) => place?.id === id),
    },
    {
      label: LABOUR_WORDS.project(),
      all: lang('All projects', 'Miradi yote'),
      options: projectOptions(),
      value: (entry) => entry.projectId,
    },
    {
      label: FARM_WORDS.activity(),
      all: lang('All activities', 'Shughuli zote'),
      options: activities,
      value: (entry) => entry.linkedActivityId,
    },
  ];
  // A filter without options becomes false, so a farm without projects gets no project filter.
  return filters.map((filter) => filter.options.length > 0 && filter);
}

export function View() {
  const [choice, setChoice] = useState(initialPeriod('all'));
  // Without a period every entry passes. With one, both ends are included, so entries on its first
  // and last day stay.
  const period = chosenPeriod(PERIOD_OPTIONS, choice);
  return (
    <Screen id="cf-tab-work-log" title={LABOUR_WORDS.workLog()} mainAction={logWorkAction()}>
      <LoggedUnits />
      <EntryList
        source={workLogs}
        filters={entryFilters()}
        controls={<PeriodPicker options={PERIOD_OPTIONS} value={choice} onChange={setChoice} />}
        isNarrowed={Boolean(period)}
        filter={(entry) => !period || (dayOfEntry(entry) >= period.start && dayOfEntry(entry) <= period.end)}
        filterKey={period ? `${period.start}|${period.end}` : ''}
        moreActions={(rows) => [
          may('worklog.approve') &&
            rows.some(({ status }) => status === 'logged') && {
              label: lang('Approve all pending', 'Idhinisha zote zinazosubiri'),
              // approveAll receives all the rows, whatever their status; the check above asks only
              // that at least one is 'logged'.
              run: () => approveAll(rows),
            },
        ]}
      />
    </Screen>
  );
}
