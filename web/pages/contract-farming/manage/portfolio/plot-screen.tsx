/*
 * Shows the page of one plot, found by the id in the address or else by the saved selection, with
 * a notice in its place when there is no such plot. `View` resolves the plot and hands it to
 * `PlotDetail`, which keeps the chosen sub-plot in local state and derives `land` and all the
 * figures from it. After a render that shows different land, an effect passes the choice to
 * `rememberSelection`, which writes it to the farm records once the store is in step.
 */
import { PanelRight } from 'lucide-preact';
import { useEffect, useState } from 'preact/hooks';
import { type Entity, flowOf } from '#contract/farming/manage/activity-flow.ts';
import { type Plot, stepsOf } from '#contract/farming/manage/farm-records.ts';
import { plantOn } from '#contract/farming/manage/roll-ups.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { addressQuery } from '#shell/links/page-address.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { mayKeepRecords } from '../../oversight/rights.ts';
import { changeFarm, farmBlob, whenInStep } from '../../store/farm-store.ts';
import { farmIndex, farmView } from '../../store/farm-view.ts';
import { addAction, addActivityAction, editAction, planAction } from '../actions.ts';
import { FlowList } from '../activities/flow-list.tsx';
import { openAddSubPlot, openEditLand, openEntity, openExpenseForm, openSaleForm } from '../open.ts';
import { StepList } from '../plants/step-list.tsx';
import { acresText, FARM_WORDS } from '../terms.ts';
import { UnitCards } from '../units/unit-cards.tsx';
import { WorkLogNotice } from '../work-log-notice.tsx';
import { LedgerCards } from './ledger-cards.tsx';

const toFarms = () => goToSection('farms');

/** The selection is saved with all the farm records, so merely looking must not push a copy that may be old. */
async function rememberSelection(selectedPlotId: string, selectedSubPlotId: string): Promise<void> {
  // The rights and the blob are read after this wait, not before it, because either may have
  // changed in the meantime.
  await whenInStep();
  // Someone without the right to keep records can still switch tabs; the choice is just not saved.
  if (!mayKeepRecords()) return;
  const blob = farmBlob();
  // Opening the land that is already saved ends here, so a plain revisit changes no records.
  if (blob.selectedPlotId === selectedPlotId && blob.selectedSubPlotId === selectedSubPlotId) return;
  changeFarm(() => ({ selectedPlotId, selectedSubPlotId }));
}

/** The whole plot, or the sub-plot of it that is selected. */
function PlotDetail({ plot }: { plot: Plot }) {
  const index = farmIndex();
  // The saved sub-plot is just the starting value. From then on the tabs set this state directly,
  // so they respond without waiting for the store.
  const [subPlotId, selectSubPlot] = useState(index.blob.selectedSubPlotId);
  const subPlots = index.subPlotsOf(plot.id);
  const subPlot = subPlots.find(({ id }) => id === subPlotId);
  const land = subPlot ?? plot;
  const entity: Entity = { kind: subPlot ? 'subplot' : 'plot', id: land.id };
  const plant = plantOn(index, land);

  // Runs on the first render and whenever other land is shown. With plot A and its sub-plot S
  // saved, opening plot B finds no S among B's sub-plots, so the pair saved becomes B and an empty
  // sub-plot id. `void` discards the promise, since an effect may return nothing but a cleanup
  // function.
  useEffect(() => void rememberSelection(plot.id, subPlot?.id ?? ''), [land.id]);

  const addMenu = {
    label: lang('Add', 'Ongeza'),
    actions: [
      addAction(FARM_WORDS.subplot(), () => openAddSubPlot(plot.id)),
      addAction(FARM_WORDS.sales(), () => openSaleForm(land.id)),
      addAction(FARM_WORDS.expense(), () => openExpenseForm({ placeId: land.id })),
    ],
  };

  // `isOnePlace` holds for a sub-plot and for a plot that has none; the whole view of a divided
  // plot covers several places and passes false.
  return (
    <Screen
      id="fmDetail"
      title={plot.name}
      description={dotted(index.farms.get(plot.farmId)?.name, acresText(land.sizeAcres), plant?.name)}
      onBack={toFarms}
      mainAction={addActivityAction(land.id)}
      moreActions={[
        !subPlot && planAction(plot),
        addMenu,
        editAction(() => openEditLand(land.id)),
        { label: lang('Details', 'Maelezo'), icon: PanelRight, run: () => openEntity(entity.kind, land.id) },
      ]}
    >
      {subPlots.length > 0 && (
        <Tabs
          label={FARM_WORDS.subplots()}
          options={[
            { value: '', label: lang('Whole plot', 'Kitalu chote') },
            ...subPlots.map(({ id, name }) => ({ value: id, label: name })),
          ]}
          value={subPlot?.id ?? ''}
          onChange={selectSubPlot}
        />
      )}
      <WorkLogNotice />
      <LedgerCards placeId={land.id} />
      <FlowList source={flowOf(index, entity)} isOnePlace={Boolean(subPlot) || subPlots.length === 0} />
      <Grid align="start">
        {plant && <StepList plantId={plant.id} steps={stepsOf(plant)} placeId={land.id} />}
        <UnitCards scope={entity} />
      </Grid>
    </Screen>
  );
}

export function View() {
  // Only an address without an `id` falls back to the saved plot; an unknown id does not, and ends
  // at the notice below.
  const plot = farmView.data?.plots.get(addressQuery.value.get('id') ?? farmBlob().selectedPlotId);
  // The key makes Preact build a fresh `PlotDetail` for another plot. Without it the sub-plot
  // state of the previous plot would carry over.
  if (plot && !plot.deleted) return <PlotDetail key={plot.id} plot={plot} />;
  return (
    <Screen title={FARM_WORDS.plot()} onBack={toFarms}>
      <Loaded resource={farmView}>
        {() => <EmptyState>{lang('Plot not found.', 'Kitalu hakikupatikana.')}</EmptyState>}
      </Loaded>
    </Screen>
  );
}
