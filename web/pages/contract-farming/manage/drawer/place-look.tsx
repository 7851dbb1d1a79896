/*
 * Builds the drawer's content for a farm, a plot or a sub-plot. farmLook and landLook gather what
 * differs, namely facts, map, the places inside and the actions, and hand the first three to
 * placeLook, which makes the badge and tabs that all of them share. Every figure comes from the
 * farm index or from roll-ups over it, except the size of a plot or sub-plot, which is its own
 * field. The jump passed through is what lets links and table rows move the drawer on.
 */
import type { ComponentChildren } from 'preact';
import { type Entity, flowOf, progressOf } from '#contract/farming/manage/activity-flow.ts';
import { type FarmIndex, idsOf } from '#contract/farming/manage/farm-index.ts';
import type { Farm, Plant, Plot, SubPlot } from '#contract/farming/manage/farm-records.ts';
import { acresOf, costsOf, farmPlants, plantOn, plotPlants } from '#contract/farming/manage/roll-ups.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import type { RecordLook } from '#ui/overlay/record-drawer.tsx';
import { present } from '#ui/present.ts';
import { Row } from '#ui/screen/layout.tsx';
import { logWorkAction } from '../../labour/open.ts';
import { FarmMapTab, LandMapTab } from '../../map/place-map.tsx';
import { openSchemeForm } from '../../scheme/forms/open-form.ts';
import { addAction, addActivityAction, editAction, planAction, trashAction } from '../actions.ts';
import { openAddPlot, openAddSubPlot, openEditLand, openExpenseForm, openFarmForm, openSaleForm } from '../open.ts';
import { placeWithId } from '../places/place-field.tsx';
import { LedgerCards } from '../portfolio/ledger-cards.tsx';
import { acresText, FARM_WORDS, flowStages } from '../terms.ts';
import { UnitCards } from '../units/unit-cards.tsx';
import { WorkLogNotice } from '../work-log-notice.tsx';
import { FlowProgress, FlowTable, type Jump, LandTable } from './entity-lists.tsx';

/**
 * Every action starts from this place. The visit form takes the ids of the place and those above
 * it, not one placeId, and they are looked up on the click and not when the buttons are drawn.
 */
function quickActions(placeId: string) {
  return [
    addActivityAction(placeId),
    logWorkAction({ placeId }),
    addAction(lang('Visit', 'Ziara'), () => openSchemeForm('visit', { scope: idsOf(placeWithId(placeId)) })),
    addAction(FARM_WORDS.expense(), () => openExpenseForm({ placeId })),
    addAction(FARM_WORDS.sales(), () => openSaleForm(placeId)),
  ];
}

/**
 * Without plants the value is undefined and not an empty row, so Facts can tell that there is
 * nothing to show.
 */
function plantsFact(plants: Plant[], jump: Jump): Fact {
  const links = plants.map(({ id, name }) => (
    <Button key={id} variant="link" onClick={() => jump({ kind: 'plant', id })}>
      {name}
    </Button>
  ));
  return { label: FARM_WORDS.plants(), value: links.length > 0 ? <Row>{links}</Row> : undefined, wide: true };
}

/**
 * The ledger cards and the chart use the same placeId, so both describe the same place. The chart
 * splits its costs into activities, work logs and expenses.
 */
function Financials({ index, placeId }: { index: FarmIndex; placeId: string }) {
  const { activities, workLogs, expenses } = costsOf(index, placeId);
  const title = lang('Where the money went', 'Fedha zilikokwenda');
  return (
    <>
      <WorkLogNotice />
      <LedgerCards placeId={placeId} compact />
      <Card title={title}>
        <DonutChart
          label={title}
          format={formatMoney}
          segments={[
            { label: FARM_WORDS.activities(), value: activities },
            { label: lang('Work logs', 'Kumbukumbu za kazi'), value: workLogs },
            { label: FARM_WORDS.expenses(), value: expenses },
          ]}
        />
      </Card>
    </>
  );
}

interface PlaceParts {
  entity: Entity;
  facts: Fact[];
  map: ComponentChildren;
  /**
   * Left out for a sub-plot, which then has no tab for places inside it.
   */
  inside?: { label: string; count: number; content: ComponentChildren };
}

/**
 * Returns only the badge and the tabs; the caller adds name and actions. The flow rows are read
 * once and feed the badge, both progress bars, the table and the tab's count, so these cannot
 * disagree.
 */
function placeLook(index: FarmIndex, { entity, facts, map, inside }: PlaceParts, jump: Jump) {
  const rows = flowOf(index, entity);
  const overview = (
    <>
      <Facts facts={facts} />
      <FlowProgress rows={rows} />
      <Row>
        <ActionButtons actions={quickActions(entity.id)} />
      </Row>
      <UnitCards scope={entity} />
    </>
  );
  const timeline = (
    <>
      <FlowProgress rows={rows} />
      <FlowTable rows={rows} jump={jump} />
    </>
  );
  // The tab for places inside has the fixed id "subitems" for farms and plots alike. When inside
  // is missing, an undefined entry stays in the list in its place.
  return {
    badge: flowStages.look(progressOf(rows).stage),
    tabs: [
      { id: 'overview', label: WORDS.overview(), content: overview },
      {
        id: 'financials',
        label: lang('Financials', 'Fedha'),
        content: <Financials index={index} placeId={entity.id} />,
      },
      inside && { id: 'subitems', ...inside },
      { id: 'timeline', label: lang('Activity Flow', 'Mtiririko wa Shughuli'), count: rows.length, content: timeline },
      { id: 'map', label: lang('Map', 'Ramani'), content: map },
    ],
  };
}

const sizeFact = (acres: number | undefined): Fact => ({ label: lang('Size', 'Ukubwa'), value: acresText(acres) });

/**
 * A farm's size is worked out by acresOf, whereas landLook reads sizeAcres straight from the
 * record.
 */
export function farmLook(index: FarmIndex, farm: Farm, jump: Jump): RecordLook {
  const { id, name } = farm;
  const plots = index.plotsOf(id);
  const parts: PlaceParts = {
    entity: { kind: 'farm', id },
    map: <FarmMapTab farm={farm} />,
    facts: [
      { label: FARM_WORDS.location(), value: farm.location },
      sizeFact(acresOf(index, farm)),
      plantsFact(farmPlants(index, id), jump),
    ],
    inside: {
      label: FARM_WORDS.plots(),
      count: plots.length,
      content: <LandTable lands={plots} empty={lang('No plots yet.', 'Bado hakuna vitalu.')} jump={jump} />,
    },
  };
  return {
    name,
    actions: [
      addAction(FARM_WORDS.plot(), () => openAddPlot(id)),
      editAction(() => openFarmForm(id)),
      trashAction('farms', id),
    ],
    ...placeLook(index, parts, jump),
  };
}

/**
 * Serves plots and sub-plots. Only a plot gets the plan action, the action that adds a sub-plot,
 * and the tab listing its sub-plots.
 */
export function landLook(index: FarmIndex, land: Plot | SubPlot, jump: Jump): RecordLook {
  const { id, name } = land;
  // The presence of plotId is what marks a sub-plot. The entity kind, the facts, the actions and
  // the trash collection below all follow from this one test.
  const isPlot = !('plotId' in land);
  const plant = plantOn(index, land);
  const subPlots = index.subPlotsOf(id);
  const inside = {
    label: FARM_WORDS.subplots(),
    count: subPlots.length,
    content: <LandTable lands={subPlots} empty={lang('No subplots yet.', 'Bado hakuna vitalu vidogo.')} jump={jump} />,
  };
  // A plot lists the plants that plotPlants finds, while a sub-plot has at most the one from
  // plantOn; present turns a missing plant into an empty list. Spreading false adds no key, so
  // inside is absent for a sub-plot.
  const parts: PlaceParts = {
    entity: { kind: isPlot ? 'plot' : 'subplot', id },
    map: <LandMapTab land={land} farmId={idsOf(placeWithId(id)).farmId} />,
    facts: [sizeFact(land.sizeAcres), plantsFact(isPlot ? plotPlants(index, id) : present([plant]), jump)],
    ...(isPlot && { inside }),
  };
  // For a sub-plot two of these entries are false. The entity drawer removes them before it sorts
  // the actions.
  return {
    name,
    actions: [
      addActivityAction(id),
      isPlot && planAction(land),
      isPlot && addAction(FARM_WORDS.subplot(), () => openAddSubPlot(id)),
      editAction(() => openEditLand(id)),
      trashAction(isPlot ? 'plots' : 'subPlots', id),
    ],
    ...placeLook(index, parts, jump),
  };
}
