/*
 * Renders the rows of work and of land inside the entity drawer, with a progress bar for the work.
 * A click on a row normally calls the jump that was handed in, which moves the drawer to that
 * record. A work log entry without an activity has no view in the drawer, so it opens the work log
 * dashboard instead. The flow components use just the rows they are given, while the land table
 * also reads the farm index for parents, plants and ledgers.
 */
import { type Entity, type FlowRow, progressOf } from '#contract/farming/manage/activity-flow.ts';
import type { Plot, SubPlot } from '#contract/farming/manage/farm-records.ts';
import { ledgerOf, plantOn } from '#contract/farming/manage/roll-ups.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Progress } from '#ui/feedback/progress.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { farmIndex } from '../../store/farm-view.ts';
import { whenText } from '../activities/flow-list.tsx';
import { practiceText } from '../practice-text.ts';
import { activityStatuses, FARM_WORDS, placeLabel } from '../terms.ts';

/** Shows another record in the same drawer. */
export type Jump = (entity: Entity) => void;

/**
 * Renders nothing when there is nothing to count, so the bar never gets a maximum of 0. With 3
 * done out of 8 it reads "3 of 8 done".
 */
export function FlowProgress({ rows }: { rows: readonly FlowRow[] }) {
  const { done, total } = progressOf(rows);
  if (total === 0) return null;
  const detail = lang(`${done} of ${total} done`, `${done} kati ya ${total} zimekamilika`);
  return <Progress label={FARM_WORDS.progress()} value={done} max={total} tone="success" detail={detail} />;
}

/**
 * When a row has both an activity and an entry, the activity wins the click. A row with neither
 * ignores it.
 */
export function FlowTable({ rows, jump }: { rows: readonly FlowRow[]; jump: Jump }) {
  return (
    <RecordList<FlowRow>
      source={rows}
      rowKey={(row) => row.key}
      search={false}
      empty={lang('No activities yet.', 'Bado hakuna shughuli.')}
      emptyAction={false}
      columns={[
        textColumn(FARM_WORDS.activity(), (row) => practiceText(row.title), {
          strong: true,
          detail: (row) => dotted(placeLabel(row.place), row.who),
        }),
        textColumn(WORDS.date(), whenText, { nowrap: true }),
        amountColumn(FARM_WORDS.cost(), (row) => row.cost, { total: true }),
        badgeColumn(WORDS.status(), (row) => activityStatuses.look(row.status)),
      ]}
      onRowClick={({ activity, entry }) =>
        activity ? jump({ kind: 'activity', id: activity.id }) : entry && openDashboard('work_log', entry.logId)
      }
    />
  );
}

/**
 * Accepts plots and sub-plots in one list and tells them apart by the presence of plotId, both for
 * the parent's name and for the kind to jump to.
 */
export function LandTable({ lands, empty, jump }: { lands: readonly (Plot | SubPlot)[]; empty: string; jump: Jump }) {
  const index = farmIndex();
  // A sub-plot's parent is its plot and a plot's is its farm. If the index has no such parent, the
  // name simply stands without a detail.
  const parentOf = (land: Plot | SubPlot) =>
    'plotId' in land ? index.plots.get(land.plotId) : index.farms.get(land.farmId);
  return (
    <RecordList<Plot | SubPlot>
      source={lands}
      rowKey={(land) => land.id}
      search={false}
      empty={empty}
      emptyAction={false}
      columns={[
        textColumn(WORDS.name(), (land) => land.name, { strong: true, detail: (land) => parentOf(land)?.name }),
        textColumn(FARM_WORDS.plant(), (land) => plantOn(index, land)?.name),
        numberColumn(FARM_WORDS.acres(), (land) => land.sizeAcres, { format: formatQuantity }),
        amountColumn(FARM_WORDS.invested(), (land) => ledgerOf(index, land.id).invested),
      ]}
      onRowClick={(land) => jump({ kind: 'plotId' in land ? 'subplot' : 'plot', id: land.id })}
    />
  );
}
