/*
 * Lists the farms with their size, plants, invested money and plots, under two figures for the
 * whole portfolio. Rows come from the farm store, while the figures and most columns are rolled up
 * from a shared index of the same farm data. A click on a row opens that farm's dashboard, and the
 * buttons lead to the farm and plot forms. It builds its own screen instead of using the kind
 * screen of its neighbours, since farms are not described by a record kind.
 */
import { type Farm, live } from '#contract/farming/manage/farm-records.ts';
import { acresOf, farmPlants, ledgerOf, portfolioFigures } from '#contract/farming/manage/roll-ups.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { openAddPlot, openFarmForm } from '../../manage/open.ts';
import { FARM_WORDS } from '../../manage/terms.ts';
import { WorkLogNotice } from '../../manage/work-log-notice.tsx';
import { kept } from '../../oversight/rights.ts';
import { farmBlob, farmStore } from '../../store/farm-store.ts';
import { farmIndex } from '../../store/farm-view.ts';

/**
 * Made once for the module and not per render. The rows are read from the blob through live, so
 * the list holds what that lets through and not the raw farms.
 */
const farms = joined([farmStore], () => live(farmBlob().farms));

export function View() {
  // One index serves the figures and every row of this render, so cards and columns agree with
  // each other. It is asked for before the data is checked, so it has to cope with farms that have
  // not loaded.
  const index = farmIndex();
  // Without loaded farms this stays empty, and the cards show their labels without a number
  // instead of a misleading zero.
  const figures = farms.data && portfolioFigures(index);
  return (
    <Screen
      id="cf-tab-farms"
      title={lang('Farms & Plots', 'Mashamba')}
      description={lang(
        'Open a farm to continue through the hierarchy.',
        'Fungua shamba uone vitalu na shughuli zake.',
      )}
      mainAction={kept({ label: FARM_WORDS.farm(), run: () => openFarmForm() })}
    >
      <WorkLogNotice />
      <KpiStrip>
        <KpiCard
          label={FARM_WORDS.farms()}
          value={figures?.farms}
          caption={figures && lang(`${counted(figures.plots, 'plot')} connected`, `vitalu ${figures.plots}`)}
        />
        <KpiCard
          label={lang('Total invested', 'Jumla iliyowekezwa')}
          value={figures && formatMoney(figures.invested)}
          caption={lang('activities, work logs, and expenses', 'shughuli, kazi zilizorekodiwa na matumizi')}
        />
      </KpiStrip>
      <RecordList<Farm>
        source={farms}
        rowKey={({ id }) => id}
        columns={[
          textColumn(FARM_WORDS.farm(), ({ name }) => name || lang('Unnamed farm', 'Shamba lisilo na jina'), {
            strong: true,
            // Shown beneath the name, with a wording of its own when the location is missing or
            // empty.
            detail: ({ location }) => location || lang('Location not set', 'Mahali hapajawekwa'),
          }),
          numberColumn(lang('Size', 'Ukubwa'), (farm) => acresOf(index, farm) || null, {
            // An acreage of 0 is turned into null before it gets here, so a farm without a known
            // size is not listed as one of 0 acres.
            format: (acres) => lang(`${formatQuantity(acres)} ac`, `ekari ${formatQuantity(acres)}`),
          }),
          textColumn(lang('Plants', 'Mazao'), ({ id }) =>
            farmPlants(index, id)
              .map(({ name }) => name)
              .join(', '),
          ),
          amountColumn(lang('Invested', 'Imewekezwa'), ({ id }) => ledgerOf(index, id).invested),
          badgeColumn(lang('Plots', 'Vitalu'), ({ id }) => ({
            label: lang(counted(index.plotsOf(id).length, 'plot'), `vitalu ${index.plotsOf(id).length}`),
          })),
        ]}
        onRowClick={({ id }) => openDashboard('farm', id)}
        rowActions={({ id }) => [
          kept({ label: `+ ${FARM_WORDS.plot()}`, run: () => openAddPlot(id) }),
          kept({ label: WORDS.edit(), run: () => openFarmForm(id) }),
        ]}
        empty={
          <EmptyState title={lang('No farms yet', 'Bado hakuna mashamba')}>
            {lang(
              'Use + Farm to create the first farm, then add plots and subplots.',
              'Tumia + Shamba kuunda la kwanza, kisha ongeza vitalu.',
            )}
          </EmptyState>
        }
      />
    </Screen>
  );
}
