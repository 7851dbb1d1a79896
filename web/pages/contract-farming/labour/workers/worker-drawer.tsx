/*
 * Shows one worker in a drawer with tabs for the profile, the logged work and the performance
 * figures. The worker is looked up by id in the shared workers list, so the drawer follows that
 * list and closes itself once the worker is no longer in it. Custom field definitions and
 * performance figures are separate resources, used by the tabs that need them.
 */
import { useEffect } from 'preact/hooks';
import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { FARM_WORDS } from '../../manage/terms.ts';
import { manageData } from '../../store/farm-requests.ts';
import { customFacts, useFieldDefs } from '../custom-fields/custom-values.tsx';
import { workers } from '../labour-data.ts';
import {
  frequencyOf,
  LABOUR_WORDS,
  payFrequencies,
  payLabel,
  qualityText,
  quantityIn,
  workerStatuses,
} from '../labour-terms.ts';
import { workerKind } from '../pickers.tsx';
import { EntriesOf } from '../work-log/entry-list.tsx';
import { workerActions } from './worker-actions.ts';

function Profile({ worker }: { worker: FarmWorker }) {
  // The definitions arrive separately from the worker. Their data is passed on without waiting, so
  // the fixed facts do not depend on them.
  const defs = useFieldDefs('worker');
  return (
    <>
      <Avatar size="large" name={worker.fullName || '?'} src={worker.photoUrl} />
      <Facts
        facts={[
          { label: LABOUR_WORDS.role(), value: worker.role },
          { label: LABOUR_WORDS.pay(), value: payLabel(worker) },
          { label: LABOUR_WORDS.schedule(), value: payFrequencies.label(frequencyOf(worker)) },
          { label: WORDS.phone(), value: dotted(formatPhone(worker.phoneNumber), formatPhone(worker.altPhone)) },
          {
            label: lang('Mobile money', 'Pesa kwa simu'),
            value: dotted(worker.mobileMoneyProvider, worker.mobileMoneyNumber),
          },
          { label: lang('Identity', 'Kitambulisho'), value: dotted(worker.nationalIdType, worker.nationalIdNumber) },
          { label: lang('Date of birth', 'Tarehe ya kuzaliwa'), value: formatCalendarDate(worker.dateOfBirth) },
          { label: WORDS.address(), value: dotted(worker.village, worker.ward, worker.district, worker.region) },
          { label: lang('Next of kin', 'Ndugu wa karibu'), value: dotted(worker.nextOfKinName, worker.nextOfKinPhone) },
          { label: lang('Skills', 'Ujuzi'), value: worker.skillTags?.join(', ') },
          ...customFacts(defs.data, worker.customFields),
          worker.notes && { label: WORDS.notes(), value: worker.notes, wide: true },
        ]}
      />
    </>
  );
}

/**
 * Shows sums and averages as the server reports them; nothing is added up here. The request has
 * only the worker's id as a parameter.
 */
function Performance({ workerId }: { workerId: string }) {
  const performance = manageData.useResource('GET /contract-farming/workers/:workerId/performance', {
    params: { workerId },
  });
  // The label is shared by the card with the total number of logs and by the column that splits it
  // over the jobs.
  const logs = lang('Logs', 'Rekodi');
  // Missing counts are shown as 0, and a missing breakdown becomes an empty table with its own
  // message. The two amounts have no default here and reach formatMoney as they came.
  return (
    <Loaded resource={performance} failed={lang('Could not load performance', 'Imeshindwa kupakia utendaji')}>
      {({ totalAmountTzs, distinctDays = 0, avgPerDay, totalLogs = 0, breakdown = [] }) => (
        <>
          <KpiStrip compact>
            <KpiCard label={lang('Total earned', 'Jumla aliyopata')} value={formatMoney(totalAmountTzs)} />
            <KpiCard label={lang('Days worked', 'Siku za kazi')} value={distinctDays} />
            <KpiCard label={lang('Avg/day', 'Wastani/siku')} value={formatMoney(avgPerDay)} />
            <KpiCard label={logs} value={totalLogs} />
          </KpiStrip>
          <Table<(typeof breakdown)[number]>
            label={lang('Work breakdown', 'Mchanganuo wa kazi')}
            rows={breakdown}
            columns={[
              textColumn(LABOUR_WORDS.job(), (row) => row.jobName || LABOUR_WORDS.workLog(), {
                // The quantity is combined with the unit of its own row, since different jobs may
                // be counted in different units.
                detail: (row) => quantityIn(row.qty, row.unit),
              }),
              numberColumn(logs, (row) => row.logs),
              textColumn(LABOUR_WORDS.quality(), (row) => qualityText(row.avgRating)),
              amountColumn(WORDS.amount(), (row) => row.amount),
            ]}
            empty={lang('No work logged in this period.', 'Hakuna kazi iliyorekodiwa kipindi hiki.')}
          />
        </>
      )}
    </Loaded>
  );
}

/**
 * Takes close as a prop because the drawer may have to end itself, without the user asking for it.
 * The lookup by id is shared by the check for a vanished worker and by the drawer's source.
 */
function WorkerDrawer({ workerId, close }: { workerId: string; close: () => void }) {
  const find = (all: FarmWorker[]) => all.find((worker) => worker.workerId === workerId);
  // While the list has not loaded there is no data, so the worker does not yet count as gone. Once
  // it has loaded, an id that is not in it closes the drawer, also when it was never there.
  const isGone = workers.data && !find(workers.data);
  // Closing changes the overlay outside this component, so it happens in an effect and not during
  // rendering. The effect depends on isGone alone and runs again only when that value changes.
  useEffect(() => {
    if (isGone) close();
  }, [isGone]);

  // partOf narrows the workers resource to this one worker, so no request for a single worker is
  // made here. A missing status is shown as 'active', the same fallback the edit form uses. The
  // dashboard action is passed as an extra and so lands before the move to Trash.
  return (
    <RecordDrawer
      kind={FARM_WORDS.worker()}
      source={partOf(workers, find)}
      describe={(worker) => ({
        name: worker.fullName || FARM_WORDS.worker(),
        description: dotted(workerKind(worker), worker.workerNumber),
        badge: workerStatuses.look(worker.status ?? 'active'),
        actions: workerActions(worker, { label: WORDS.dashboard(), run: () => openDashboard('worker', workerId) }),
        tabs: [
          { id: 'profile', label: lang('Profile', 'Wasifu'), content: <Profile worker={worker} /> },
          { id: 'work', label: LABOUR_WORDS.workLog(), content: <EntriesOf field="workerId" id={workerId} /> },
          { id: 'performance', label: lang('Performance', 'Utendaji'), content: <Performance workerId={workerId} /> },
        ],
      })}
    />
  );
}

export function openWorkerDrawer(workerId: string): void {
  // openDialog supplies the close function, which is passed down so that the drawer can use it
  // when the worker disappears.
  void openDialog((close) => <WorkerDrawer workerId={workerId} close={close} />);
}
