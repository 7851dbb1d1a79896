import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import { sumBy } from '#contract/money.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { addAction } from '../../manage/actions.ts';
import { FARM_WORDS } from '../../manage/terms.ts';
import { workers } from '../labour-data.ts';
import { frequencyOf, LABOUR_WORDS, payFrequencies, payLabel, workerStatuses } from '../labour-terms.ts';
import { openWorker, openWorkerForm } from '../open.ts';
import { workerActions } from './worker-actions.ts';

const permanent = joined([workers], () => (workers.data ?? []).filter(({ workerType }) => workerType === 'permanent'));

function salaryFigures(all: FarmWorker[]) {
  const salaried = all.filter(({ baseSalaryTzs }) => baseSalaryTzs);
  const photos = all.filter(({ photoUrl }) => photoUrl).length;
  return {
    value: formatMoney(Math.round(sumBy(salaried, ({ baseSalaryTzs }) => baseSalaryTzs) / (salaried.length || 1))),
    caption: lang(counted(photos, 'profile photo'), `picha ${photos} za wasifu`),
  };
}

export function View() {
  return (
    <Screen
      id="cf-tab-workers"
      title={lang('Workers', 'Wafanyakazi')}
      description={lang(
        'Open a worker to inspect role, pay basis, contact, and follow-up actions in the side drawer.',
        'Fungua mfanyakazi uone jukumu, malipo na mawasiliano yake.',
      )}
      mainAction={addAction(FARM_WORDS.worker(), () => openWorkerForm({ workerType: 'permanent' }))}
    >
      <KpiStrip>
        <LoadedKpi
          label={lang('Active workers', 'Wafanyakazi walio kazini')}
          resource={permanent}
          figures={(all) => ({
            value: all.filter(({ status }) => status === 'active').length,
            caption: lang(`${all.length} permanent total`, `${all.length} wa kudumu`),
          })}
        />
        <LoadedKpi
          label={lang('Avg monthly salary', 'Wastani wa mshahara')}
          resource={permanent}
          figures={salaryFigures}
        />
      </KpiStrip>
      <RecordList<FarmWorker>
        label={lang('Permanent workers', 'Wafanyakazi wa kudumu')}
        source={permanent}
        rowKey={({ workerId }) => workerId}
        search={lang('Search name/phone/ID...', 'Tafuta jina/simu/namba...')}
        searchText={({ fullName, phoneNumber, workerNumber }) => [fullName, phoneNumber, workerNumber]}
        filters={[statusFilter(workerStatuses.options())]}
        columns={[
          textColumn(WORDS.name(), (worker) => worker.fullName, {
            strong: true,
            detail: (worker) => dotted(worker.workerNumber, formatPhone(worker.phoneNumber)),
          }),
          textColumn(LABOUR_WORDS.role(), (worker) => worker.role),
          textColumn(LABOUR_WORDS.pay(), payLabel, { phone: 'double' }),
          textColumn(LABOUR_WORDS.schedule(), (worker) => payFrequencies.label(frequencyOf(worker)), {
            phone: 'hidden',
          }),
          badgeColumn(WORDS.status(), ({ status = 'active' }) => workerStatuses.look(status)),
        ]}
        onRowClick={({ workerId }) => openWorker(workerId)}
        rowActions={(worker) => workerActions(worker)}
        empty={lang('No permanent workers yet', 'Bado hakuna wafanyakazi wa kudumu')}
      />
    </Screen>
  );
}
