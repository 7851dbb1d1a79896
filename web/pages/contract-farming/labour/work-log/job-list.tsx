/*
 * Draws the screen of piece-rate jobs: two figures at the top and a searchable table below. Both
 * parts read the same pieceRateJobs resource. Adding a job and editing a row open the same dialog,
 * told apart by whether a job is passed to it.
 */
import type { PieceRateJob } from '#contract/farming/labour/labour-records.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { addAction, editAction } from '../../manage/actions.ts';
import { FARM_WORDS } from '../../manage/terms.ts';
import { pieceRateJobs } from '../labour-data.ts';
import { LABOUR_WORDS, qualityText } from '../labour-terms.ts';
import { openJobDialog } from './job-dialog.tsx';

/**
 * Serves both figures, so the count and the average rest on the same set of jobs.
 */
const activeOf = (jobs: PieceRateJob[]) => jobs.filter(({ isActive }) => isActive);

function rateFigures(jobs: PieceRateJob[]) {
  // Jobs without a rate are dropped before sorting, so there is no top job when none has a rate,
  // and the caption falls back to its general text. The sort makes a new array, which leaves the
  // shared list in its order.
  const [top] = jobs.filter(({ rateTzs }) => rateTzs).toSorted((one, other) => other.rateTzs - one.rateTzs);
  // The average covers active jobs only, while the top job is picked from the whole list. Active
  // rates of 1000 and 2000 with an inactive 5000 show 1500, and the caption names the job at 5000.
  // Dividing by 1 when no job is active gives 0 instead of NaN.
  return {
    value: formatMoney(Math.round(sumBy(activeOf(jobs), ({ rateTzs }) => rateTzs) / (activeOf(jobs).length || 1))),
    caption: top
      ? `${lang('top', 'juu')}: ${top.jobName}/${top.unit}`
      : lang('across active jobs', 'kwa kazi zilizo hai'),
  };
}

/**
 * The search covers both names and the unit, so a job is found by its Swahili name as well.
 * Inactive jobs stay in the table with their own badge, which is where they can be opened and made
 * active again.
 */
export function View() {
  return (
    <Screen
      id="cf-tab-piece-rate-jobs"
      title={lang('Piece-Rate Jobs', 'Kazi za Vipande')}
      description={lang(
        'Used by Work Log and weekly settlements',
        'Hutumika kwenye Kumbukumbu za Kazi na malipo ya wiki',
      )}
      mainAction={addAction(lang('Piece-rate Job', 'Kazi ya Kipande'), () => openJobDialog())}
    >
      <KpiStrip>
        <LoadedKpi
          label={lang('Active jobs', 'Kazi hai')}
          resource={pieceRateJobs}
          figures={(jobs) => ({
            value: activeOf(jobs).length,
            caption: lang(`${jobs.length} defined total`, `${jobs.length} kwa jumla`),
          })}
        />
        <LoadedKpi label={lang('Average rate', 'Wastani wa kiwango')} resource={pieceRateJobs} figures={rateFigures} />
      </KpiStrip>
      <RecordList<PieceRateJob>
        source={pieceRateJobs}
        rowKey={({ jobId }) => jobId}
        searchText={({ jobName, jobNameSw, unit }) => [jobName, jobNameSw, unit]}
        columns={[
          textColumn(LABOUR_WORDS.job(), (job) => job.jobName, { strong: true, detail: (job) => job.jobNameSw }),
          textColumn(FARM_WORDS.unit(), (job) => job.unit),
          amountColumn(LABOUR_WORDS.rate(), (job) => job.rateTzs),
          textColumn(LABOUR_WORDS.quality(), (job) => qualityText(job.qualityThresholdPct)),
          badgeColumn(WORDS.status(), ({ isActive }) =>
            isActive ? { label: lang('Active', 'Hai'), tone: 'success' } : { label: lang('Inactive', 'Haitumiki') },
          ),
        ]}
        onRowClick={({ jobId }) => openDashboard('piece_rate_job', jobId)}
        rowActions={(job) => [editAction(() => openJobDialog(job))]}
        empty={lang('No piece-rate jobs defined yet', 'Bado hakuna kazi za vipande')}
      />
    </Screen>
  );
}
