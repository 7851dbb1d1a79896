/*
 * Shows the plant library as a screen, with two figures above the list of plants. The figures and
 * the list take the same joined resource, so they work from one sorted set of plants. The main
 * action adds a single plant, and the further action imports the built-in defaults.
 */
import { Leaf, ListOrdered } from 'lucide-preact';
import { stepsOf } from '#contract/farming/manage/farm-records.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { farmBlob, farmStore } from '../../store/farm-store.ts';
import { addAction } from '../actions.ts';
import { openAddPlant } from '../open.ts';
import { FARM_WORDS } from '../terms.ts';
import { assignedPlantIds, importAction, libraryOf, PlantList } from './plant-list.tsx';

/**
 * Depends on farmStore alone; the callback derives the sorted library from the blob.
 */
const library = joined([farmStore], () => libraryOf(farmBlob()));

export function View() {
  // Counts distinct plant ids on plots and sub-plots, without checking them against the library.
  // Three plots with the same plant add 1, and the caption need not describe a subset of the total
  // beside it.
  const assigned = assignedPlantIds(farmBlob()).size;
  return (
    <Screen
      id="cf-tab-formulas"
      title={lang('Plant Formulas', 'Fomula za Mazao')}
      description={lang(
        'Open a plant to view or edit its formula drawer.',
        'Fungua zao kuona au kuhariri fomula yake.',
      )}
      mainAction={addAction(FARM_WORDS.plant(), openAddPlant)}
      moreActions={[importAction()]}
    >
      <KpiStrip>
        <LoadedKpi
          label={FARM_WORDS.plants()}
          icon={Leaf}
          tone="success"
          resource={library}
          figures={(plants) => ({
            value: plants.length,
            caption: lang(`${assigned} assigned in farms`, `${assigned} yanalimwa mashambani`),
          })}
        />
        <LoadedKpi
          label={lang('Formula stages', 'Hatua za fomula')}
          caption={lang('planned activities in library', 'shughuli zilizopangwa kwenye maktaba')}
          icon={ListOrdered}
          tone="info"
          resource={library}
          figures={(plants) => ({ value: sumBy(plants, (plant) => stepsOf(plant).length) })}
        />
      </KpiStrip>
      <PlantList source={library} />
    </Screen>
  );
}
