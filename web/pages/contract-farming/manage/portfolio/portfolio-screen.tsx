/*
 * Builds the farms home page: headline figures, a table of farms, a table of plots and a map. Both
 * tables read resources derived from `farmView`, whose rows are computed in one pass by
 * `summaryOf`, so columns, search and row actions merely pick fields from a finished row. The
 * headline figures come from the separate `portfolio` resource. Editing, planning and trashing are
 * delegated to the shared actions and openers, and a click on a row opens the farm's panel or goes
 * to the plot's own section.
 */
import { Coins, HandCoins, Sprout, Wallet } from 'lucide-preact';
import { progressOf } from '#contract/farming/manage/activity-flow.ts';
import type { FarmIndex } from '#contract/farming/manage/farm-index.ts';
import { type Farm, live, type Plant, type Plot } from '#contract/farming/manage/farm-records.ts';
import { acresOf, type FarmLedger, farmPlants, ledgerOf, plotPlants } from '#contract/farming/manage/roll-ups.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { WhenNear } from '#ui/when-near.tsx';
import { farmIndex, farmView } from '../../store/farm-view.ts';
import { addAction, addActivityAction, editAction, planAction, trashAction } from '../actions.ts';
import { openAddPlot, openEditLand, openEntity, openFarmForm } from '../open.ts';
import { acresText, FARM_WORDS, flowStages } from '../terms.ts';
import { WorkLogNotice } from '../work-log-notice.tsx';
import { investedLabel, portfolio, waitingLabel } from './home-figures.ts';

/**
 * Merges the ledger, the activity progress and the plant names of one place into a flat object.
 * The id may be that of a farm or a plot; the caller passes the plants that match it. With plants
 * Maize and Beans, `crops` is "Maize, Beans", and without plants it is an empty string.
 */
function summaryOf(index: FarmIndex, placeId: string, plants: Plant[]) {
  const crops = plants.map(({ name }) => name).join(', ');
  return { ...ledgerOf(index, placeId), ...progressOf(index.activitiesIn(placeId)), crops };
}

/**
 * Derived from the function, so a figure added to the ledger or the progress reaches both row
 * types without a change here.
 */
type Summary = ReturnType<typeof summaryOf>;
type FarmRow = Summary & { farm: Farm; plots: number; acres: number };
type PlotRow = Summary & { plot: Plot; farmName: string | undefined };

/**
 * `joined` ties the rows to `farmView`, which is why the callback can read `farmIndex()` directly.
 * `live` leaves out farms that are in the trash.
 */
const farmRows = joined([farmView], (): FarmRow[] => {
  const index = farmIndex();
  return live(index.blob.farms).map((farm) => ({
    farm,
    plots: index.plotsOf(farm.id).length,
    acres: acresOf(index, farm),
    ...summaryOf(index, farm.id, farmPlants(index, farm.id)),
  }));
});

/**
 * A plot whose farm is not in the index still gets a row, with `farmName` undefined.
 */
const plotRows = joined([farmView], (): PlotRow[] => {
  const index = farmIndex();
  return live(index.blob.plots).map((plot) => ({
    plot,
    farmName: index.farms.get(plot.farmId)?.name,
    ...summaryOf(index, plot.id, plotPlants(index, plot.id)),
  }));
});

/**
 * The money columns shared by both tables. The type parameter lets each table keep its own row
 * type, as long as that row carries the ledger figures.
 */
function ledgerColumns<Row extends FarmLedger>() {
  return [
    amountColumn<Row>(FARM_WORDS.invested(), (row) => row.invested),
    amountColumn<Row>(FARM_WORDS.revenue(), (row) => row.revenue),
    amountColumn<Row>(FARM_WORDS.expected(), (row) => row.expected),
  ];
}

/**
 * Each card reads the same `portfolio` resource and picks its own figures from it. The first card
 * is the one that can be clicked, and it leads to the pending payments.
 */
function PortfolioKpis() {
  return (
    <KpiStrip>
      <LoadedKpi
        label={waitingLabel()}
        icon={Wallet}
        tone="warning"
        onClick={() => goToSection('pending-payments')}
        resource={portfolio}
        figures={({ waiting, waitingAmount }) => ({ value: waiting, caption: formatMoney(waitingAmount) })}
      />
      <LoadedKpi
        label={FARM_WORDS.farms()}
        icon={Sprout}
        tone="info"
        resource={portfolio}
        figures={({ farms, plots, acres }) => ({
          value: farms,
          caption: dotted(lang(counted(plots, 'plot'), `vitalu ${plots}`), acresText(acres)),
        })}
      />
      <LoadedKpi
        label={investedLabel()}
        caption={lang('activities, work logs, and expenses', 'shughuli, kazi na matumizi')}
        icon={HandCoins}
        tone="danger"
        resource={portfolio}
        figures={({ invested }) => ({ value: formatMoney(invested) })}
      />
      <LoadedKpi
        label={FARM_WORDS.revenue()}
        icon={Coins}
        tone="success"
        resource={portfolio}
        figures={({ revenue, expected }) => ({
          value: formatMoney(revenue),
          caption: lang(`${formatMoney(expected)} expected`, `${formatMoney(expected)} yanatarajiwa`),
        })}
      />
    </KpiStrip>
  );
}

/**
 * A click opens the farm's panel, while the row actions add a plot to the farm, edit it or move it
 * to the trash. The plot count and the acres are hidden on a phone to leave room for the money
 * columns.
 */
function FarmList() {
  return (
    <RecordList<FarmRow>
      label={FARM_WORDS.farms()}
      source={farmRows}
      rowKey={({ farm }) => farm.id}
      search={false}
      failed={lang('Could not load the farms.', 'Imeshindwa kupakia mashamba.')}
      empty={lang(
        'No farms yet. Add a farm, divide it into plots, and plan each from its plant.',
        'Bado hakuna mashamba. Ongeza shamba, ligawe katika vitalu, na upange kila kimoja kwa zao lake.',
      )}
      columns={[
        textColumn(FARM_WORDS.farm(), ({ farm }) => farm.name, { strong: true, detail: ({ farm }) => farm.location }),
        textColumn(FARM_WORDS.plants(), (row) => row.crops),
        numberColumn(FARM_WORDS.plots(), (row) => row.plots, { phone: 'hidden' }),
        numberColumn(FARM_WORDS.acres(), (row) => row.acres, { format: formatQuantity, phone: 'hidden' }),
        ...ledgerColumns<FarmRow>(),
      ]}
      onRowClick={({ farm }) => openEntity('farm', farm.id)}
      rowActions={({ farm: { id } }) => [
        addAction(lang('Add Plot', 'Ongeza Kitalu'), () => openAddPlot(id)),
        editAction(() => openFarmForm(id)),
        trashAction('farms', id),
      ]}
    />
  );
}

/**
 * The search covers the plot's name, its farm's name and its crops, so typing a crop finds the
 * plots that grow it. Planning is offered while a plot has no activities or no plant of its own: a
 * plot with a plant and 4 activities does not get the action, but one with 4 activities and no
 * `plantId` does.
 */
function PlotList() {
  return (
    <RecordList<PlotRow>
      label={FARM_WORDS.plots()}
      heading={<h2>{FARM_WORDS.plots()}</h2>}
      source={plotRows}
      rowKey={({ plot }) => plot.id}
      search={lang('Search plots...', 'Tafuta vitalu...')}
      searchText={({ plot, farmName, crops }) => [plot.name, farmName, crops]}
      empty={<EmptyState compact>{lang('No plots yet.', 'Bado hakuna vitalu.')}</EmptyState>}
      emptyAction={false}
      columns={[
        textColumn(FARM_WORDS.plot(), ({ plot }) => plot.name, { strong: true, detail: (row) => row.farmName }),
        textColumn(FARM_WORDS.plant(), (row) => row.crops, {
          detail: ({ plot }) => acresText(plot.sizeAcres),
          phone: 'wide',
        }),
        ...ledgerColumns<PlotRow>(),
        badgeColumn(FARM_WORDS.progress(), ({ stage, done, total }) => {
          // Only an active plot shows its count: 3 of 8 activities done reads "Active 3/8". The
          // label is replaced in a copy, so the shared look stays as it is.
          const look = flowStages.look(stage);
          return stage === 'active' ? { ...look, label: `${look.label} ${done}/${total}` } : look;
        }),
      ]}
      onRowClick={({ plot }) => goToSection('plot', { id: plot.id })}
      rowActions={({ plot, total }) => [
        (total === 0 || !plot.plantId) && planAction(plot),
        addActivityAction(plot.id),
        editAction(() => openEditLand(plot.id)),
        trashAction('plots', plot.id),
      ]}
    />
  );
}

/**
 * The dynamic import keeps the map's code out of the page until this resource is loaded. A failed
 * import is turned into a failed result, which `Loaded` can show, instead of a rejected promise.
 */
const mapCode = createResource(() =>
  import('../../map/portfolio-map.tsx').then(succeed, () =>
    fail(lang('The map could not be loaded.', 'Ramani imeshindwa kupakia.')),
  ),
);

export function View() {
  // Picks the first farm whose outline has at least 3 points, the fewest that enclose an area.
  // While the rows are loading, or when no farm is outlined, this is undefined and the map is left
  // out.
  const mapped = farmRows.data?.find(({ farm }) => (farm.geoPolygon?.length ?? 0) >= 3)?.farm;
  // The plot table appears once there is at least one farm or plot. `Boolean` matters there: a
  // bare length of 0 would be rendered as the text "0".
  return (
    <Screen title={FARM_WORDS.farms()} mainAction={addAction(FARM_WORDS.farm(), () => openFarmForm())}>
      <WorkLogNotice />
      <PortfolioKpis />
      <FarmList />
      {Boolean(farmRows.data?.length || plotRows.data?.length) && (
        <WhenNear>
          <PlotList />
        </WhenNear>
      )}
      {mapped && (
        <WhenNear>
          <Loaded resource={mapCode}>{({ PortfolioMap }) => <PortfolioMap mapped={mapped} />}</Loaded>
        </WhenNear>
      )}
    </Screen>
  );
}
