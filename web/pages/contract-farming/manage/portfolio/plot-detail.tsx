/*
 * Draws the detail page of one plot, or of one of its sub-plots when the farm records name one as
 * selected. The component holds no state of its own: the selection lives in the farm blob, and a
 * tab press writes it there through `changeFarm`. Whatever is selected becomes `land`, and the
 * ledger, activity flow, plant steps and unit cards all take their place from it.
 */
import { PanelRight } from 'lucide-preact';
import { type Entity, flowOf } from '#contract/farming/manage/activity-flow.ts';
import { type Plot, stepsOf } from '#contract/farming/manage/farm-records.ts';
import { plantOn } from '#contract/farming/manage/roll-ups.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Grid } from '#ui/layout.tsx';
import { Screen } from '#ui/screen.tsx';
import { Tabs } from '#ui/tabs.tsx';
import { changeFarm } from '../../store/farm-store.ts';
import { farmIndex } from '../../store/farm-view.ts';
import { addAction, addActivityAction, editAction, planAction } from '../actions.ts';
import { FlowList } from '../activities/flow-list.tsx';
import { openAddSubPlot, openEditLand, openEntity, openExpenseForm, openSaleForm } from '../open.ts';
import { StepList } from '../plants/step-list.tsx';
import { acresText, FARM_WORDS } from '../terms.ts';
import { UnitCards } from '../units/unit-cards.tsx';
import { WorkLogNotice } from '../work-log-notice.tsx';
import { LedgerCards } from './ledger-cards.tsx';

/** The whole plot, or the sub-plot of it that is selected. */
export function PlotDetail({ plot, onBack }: { plot: Plot; onBack: () => void }) {
  const index = farmIndex();
  const subPlots = index.subPlotsOf(plot.id);
  // A selected id that is empty, or that belongs to another plot, matches nothing here, and the
  // page falls back to the whole plot instead of failing.
  const subPlot = subPlots.find(({ id }) => id === index.blob.selectedSubPlotId);
  const land = subPlot ?? plot;
  const entity: Entity = { kind: subPlot ? 'subplot' : 'plot', id: land.id };
  const plant = plantOn(index, land);

  // A new sub-plot is attached to the plot even while a sub-plot is on display, so sub-plots never
  // nest. Sales and expenses go to the land being shown.
  const addMenu = {
    label: lang('Add', 'Ongeza'),
    actions: [
      addAction(FARM_WORDS.subplot(), () => openAddSubPlot(plot.id)),
      addAction(FARM_WORDS.sales(), () => openSaleForm(land.id)),
      addAction(FARM_WORDS.expense(), () => openExpenseForm({ placeId: land.id })),
    ],
  };

  // Planning is offered for the whole plot alone; for a sub-plot that menu entry is `false`. The
  // empty string is the tab value of the whole plot and is also what gets saved for it.
  return (
    <Screen
      id="fmDetail"
      title={plot.name}
      description={dotted(index.farms.get(plot.farmId)?.name, acresText(land.sizeAcres), plant?.name)}
      onBack={onBack}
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
          onChange={(selectedSubPlotId) => changeFarm(() => ({ selectedSubPlotId }))}
        />
      )}
      <WorkLogNotice />
      <LedgerCards placeId={land.id} />
      <FlowList source={flowOf(index, entity)} />
      <Grid align="start">
        {plant && <StepList plantId={plant.id} steps={stepsOf(plant)} placeId={land.id} />}
        <UnitCards scope={entity} />
      </Grid>
    </Screen>
  );
}
