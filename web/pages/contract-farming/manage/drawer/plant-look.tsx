/*
 * Builds the drawer's content for a plant: its figures per acre, the steps of its formula and the
 * land where it grows. Unlike places and activities, a plant in the trash still gets a look here,
 * marked by a badge. The costs are not stored on the plant but worked out from its steps each time
 * the overview is drawn.
 */
import { plannedActivity } from '#contract/farming/manage/activity-flow.ts';
import type { FarmIndex } from '#contract/farming/manage/farm-index.ts';
import { type Plant, stepsOf } from '#contract/farming/manage/farm-records.ts';
import { activityCost, landsGrowing } from '#contract/farming/manage/roll-ups.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import type { RecordLook } from '#ui/overlay/record-drawer.tsx';
import { addAction, editAction } from '../actions.ts';
import { openEditPlant, openStepForm } from '../open.ts';
import { priceText, seasonText, yieldText } from '../plants/plant-words.ts';
import { StepList } from '../plants/step-list.tsx';
import { type Jump, LandTable } from './entity-lists.tsx';

/**
 * A one-acre plot that exists only for costing. plannedActivity needs land to turn a formula step
 * into an activity, and with a size of 1 the costs come out per acre.
 */
const ONE_ACRE = { id: '', farmId: '', name: '', sizeAcres: 1 };

function Overview({ plant }: { plant: Plant }) {
  // With a yield of 20 per acre at a price of 1,500, revenue is 30,000. If the steps cost 18,000
  // together, the margin is 12,000; it is negative when the steps cost more than the yield brings
  // in.
  const revenue = toAmount(plant.yieldPerAcre) * toAmount(plant.pricePerUnit);
  const cost = sumBy(stepsOf(plant), (step) => activityCost({ id: '', ...plannedActivity(ONE_ACRE, step) }));
  return (
    <Facts
      facts={[
        { label: lang('Season', 'Msimu'), value: seasonText(plant) },
        { label: lang('Yield', 'Mavuno'), value: yieldText(plant) },
        { label: WORDS.price(), value: priceText(plant) },
        { label: lang('Revenue per acre', 'Mapato kwa ekari'), value: formatMoney(revenue) },
        { label: lang('Cost per acre', 'Gharama kwa ekari'), value: formatMoney(cost) },
        { label: lang('Margin per acre', 'Faida kwa ekari'), value: formatMoney(revenue - cost), strong: true },
      ]}
    />
  );
}

/**
 * The steps are read once for both the formula tab and its count, and the lands likewise for the
 * last tab.
 */
export function plantLook(index: FarmIndex, plant: Plant, jump: Jump): RecordLook {
  const { id, name } = plant;
  const steps = stepsOf(plant);
  const lands = landsGrowing(index.blob, id);
  return {
    name,
    badge: plant.deleted ? { label: WORDS.trash(), tone: 'danger' } : undefined,
    actions: [addAction(lang('Stage', 'Hatua'), () => openStepForm(id)), editAction(() => openEditPlant(id))],
    tabs: [
      { id: 'overview', label: WORDS.overview(), content: <Overview plant={plant} /> },
      {
        id: 'formula',
        label: lang('Plant formula', 'Fomula ya zao'),
        count: steps.length,
        content: <StepList plantId={id} steps={steps} />,
      },
      {
        id: 'subitems',
        label: lang('Where grown', 'Linapolimwa'),
        count: lands.length,
        content: (
          <LandTable lands={lands} empty={lang('Not grown anywhere yet.', 'Bado halilimwi popote.')} jump={jump} />
        ),
      },
    ],
  };
}
