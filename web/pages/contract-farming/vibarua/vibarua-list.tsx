/*
 * Shows the farm's vibarua as a table, with two summary cards above it and the group list below.
 * The workers and the payment figures come from the one farm store: its live vibarua are the rows,
 * and its live labour activities that are paid give the paid total and the number of paid records
 * per worker. A row click opens the worker's dashboard. Logging work, giving an advance and
 * opening the profile are offered only for a record that has a backendWorkerId, because they use
 * that id and not the farm record's own.
 */
import { DAY_RATE, type Kibarua, live } from '#contract/farming/manage/farm-records.ts';
import { activityCost } from '#contract/farming/manage/roll-ups.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openDashboard } from '../dashboards/open-dashboard.ts';
import { logWorkAction, openWorker } from '../labour/open.ts';
import { GroupList } from '../labour/workers/groups.tsx';
import { advanceAction } from '../labour/workers/worker-actions.ts';
import { openEditKibarua, openPayKibarua, openVibarua } from '../manage/open.ts';
import { kept, may, mayPay, payLabel } from '../oversight/rights.ts';
import { farmBlob, farmStore } from '../store/farm-store.ts';

/**
 * Table and count card both read this joined source, so the number on the card is the length of
 * the same live list that the table gets.
 */
const vibarua = joined([farmStore], () => live(farmBlob().vibarua));

export function View() {
  // Stays undefined until the store has data, which leaves the paid card without a figure instead
  // of showing a total of zero.
  const activities = farmStore.data && live(farmStore.data.activities);
  // The kind is compared in lower case, so 'Labour' and 'labour' both count; an activity without a
  // kind is left out.
  const payments = activities?.filter(({ kind, paid }) => kind?.toLowerCase() === 'labour' && paid);
  // A payment may carry its worker id with a 'vibarua:' prefix, while a row has the bare id.
  // Stripping it turns 'vibarua:k7' into 'k7', so both forms land in the group that the row with
  // id 'k7' looks up.
  const byWorker = Map.groupBy(payments ?? [], ({ workerId }) => workerId?.replace('vibarua:', ''));
  const open = ({ id }: Kibarua) => openDashboard('kibarua', id);
  return (
    <Screen
      id="cf-tab-vibarua"
      title="Vibarua"
      description={lang(
        'Open a worker to review activity payments or continue into worker details.',
        'Fungua kibarua uone kazi na malipo yake.',
      )}
      mainAction={kept({ label: lang('Add Kibarua', 'Ongeza Kibarua'), run: openVibarua })}
    >
      <KpiStrip>
        <KpiCard
          label="Vibarua"
          value={vibarua.data?.length}
          caption={lang('local farm workers', 'wafanyakazi wa kutwa')}
        />
        <KpiCard
          label={lang('Paid labour', 'Ujira uliolipwa')}
          value={payments && formatMoney(sumBy(payments, activityCost))}
          caption={payments && lang(counted(payments.length, 'payment'), `malipo ${payments.length}`)}
        />
      </KpiStrip>
      <RecordList<Kibarua>
        source={vibarua}
        rowKey={({ id }) => id}
        searchText={({ name, phone }) => [name, phone]}
        columns={[
          textColumn(WORDS.name(), ({ name }) => name || 'Kibarua', {
            strong: true,
            detail: ({ phone }) => phone || lang('No phone', 'Hana simu'),
          }),
          amountColumn(lang('Daily rate', 'Ujira wa siku'), ({ dailyRate }) => dailyRate || DAY_RATE, {
            // A missing or zero daily rate has been replaced with DAY_RATE by the time it is
            // formatted here.
            format: (rate) => formatMoney(rate) + lang('/day', '/siku'),
          }),
          numberColumn(lang('Paid records', 'Malipo'), ({ id }) => byWorker.get(id)?.length ?? 0),
          badgeColumn(WORDS.status(), () => ({ label: lang('Active', 'Hai'), tone: 'success' })),
        ]}
        onRowClick={open}
        rowActions={(worker) => [
          (mayPay() || may('payment.request')) && { label: payLabel(), run: () => openPayKibarua(worker.id) },
          worker.backendWorkerId && logWorkAction({ workerId: worker.backendWorkerId }),
          worker.backendWorkerId && advanceAction(worker.backendWorkerId),
          worker.backendWorkerId && {
            label: lang('Profile', 'Wasifu'),
            run: () => openWorker(worker.backendWorkerId ?? ''),
          },
          kept({ label: WORDS.edit(), run: () => openEditKibarua(worker.id) }),
          { label: WORDS.open(), run: () => open(worker) },
        ]}
        empty={
          <EmptyState title={lang('No vibarua workers added yet', 'Bado hakuna vibarua')}>
            {lang('Use + Add Kibarua to create one.', 'Tumia + Ongeza Kibarua kumwongeza.')}
          </EmptyState>
        }
      />
      <GroupList />
    </Screen>
  );
}
