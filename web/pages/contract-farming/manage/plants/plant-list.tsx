/*
 * Lists plants in a table with their badges and row actions, and supplies the order, the set of
 * assigned plants and the import action that the library screens share. A row click opens the
 * plant's formula. The actions that change plants sit in a separate module, loaded when one of
 * them is run, and pass through withFarms.
 */
import { Copy, Download, Star } from 'lucide-preact';
import { type FarmBlob, live, type Plant, stepsOf } from '#contract/farming/manage/farm-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { kept } from '../../oversight/rights.ts';
import { farmBlob } from '../../store/farm-store.ts';
import { editAction, trashAction } from '../actions.ts';
import { openEditPlant, openEntity, withFarms } from '../open.ts';
import { FARM_WORDS } from '../terms.ts';
import { priceText, seasonText, yieldText } from './plant-words.ts';

/**
 * Loads the module at the first action rather than with the list; later calls get the module
 * already loaded. In the callbacks below, "plants" is this module and not a list of plants.
 */
const actions = () => import('./plant-actions.ts');
const openFormula = ({ id }: Plant) => openEntity('plant', id, 'formula');

/** The company's defaults first. */
export function libraryOf({ plants }: FarmBlob): Plant[] {
  // The rank decides first, and names are compared only when the ranks are equal. A default Maize
  // against an ordinary Beans gives 0 - 1 = -1, so Maize comes first although Beans is earlier in
  // the alphabet.
  const rank = (plant: Plant) => (plant.isTenantDefault ? 0 : 1);
  return live(plants).sort((first, second) => rank(first) - rank(second) || first.name.localeCompare(second.name));
}

/**
 * Plots and sub-plots both count. A missing or empty plantId becomes an empty array, which flatMap
 * drops, so ids "a", "" and "a" give a set holding just "a".
 */
export function assignedPlantIds({ plots, subPlots }: FarmBlob): Set<string> {
  return new Set(live([...plots, ...subPlots]).flatMap(({ plantId }) => plantId || []));
}

/**
 * The result can be false instead of an action, so whoever lists it must accept that.
 */
export function importAction(): Action | false {
  return kept({
    label: lang('Import defaults', 'Ingiza mazao ya msingi'),
    icon: Download,
    run: () => withFarms(actions(), (plants) => plants.importDefaults()),
  });
}

const inUse = () => lang('In use', 'Linatumika');

/**
 * The order of the tests matters: a default plant gets the default badge even when it is in use,
 * and "Library" is left for plants that are neither default nor assigned.
 */
function badgeOf(plant: Plant, assigned: Set<string>): BadgeLook {
  if (plant.isTenantDefault) return { label: lang('⭐ Default', '⭐ Chaguo-msingi'), tone: 'highlight' };
  return assigned.has(plant.id) ? { label: inUse(), tone: 'success' } : { label: lang('Library', 'Maktaba') };
}

/**
 * Takes either a loadable resource or a plain array. The assigned set is built once per render and
 * shared by the detail text and the badge, which saves a scan of all plots for each row.
 */
export function PlantList({ source }: { source: Loadable<readonly Plant[]> | readonly Plant[] }) {
  const assigned = assignedPlantIds(farmBlob());
  return (
    <RecordList<Plant>
      label={FARM_WORDS.plants()}
      source={source}
      rowKey={(plant) => plant.id}
      search={lang('Search plants...', 'Tafuta mazao...')}
      empty={
        <EmptyState title={lang('No plants in the library yet', 'Bado hakuna mazao kwenye maktaba')}>
          {lang('Use + New to create the first crop formula.', 'Tumia + Mpya kuunda fomula ya kwanza ya zao.')}
        </EmptyState>
      }
      columns={[
        textColumn(FARM_WORDS.plant(), (plant) => plant.name || FARM_WORDS.plant(), {
          strong: true,
          // The badge of a default leaves no room for it.
          detail: (plant) => dotted(seasonText(plant), plant.isTenantDefault && assigned.has(plant.id) && inUse()),
        }),
        numberColumn(lang('Stages', 'Hatua'), (plant) => stepsOf(plant).length),
        textColumn(lang('Yield/ac', 'Mavuno/ekari'), (plant) => (plant.yieldPerAcre ? yieldText(plant) : '')),
        textColumn(WORDS.price(), priceText),
        badgeColumn(WORDS.status(), (plant) => badgeOf(plant, assigned)),
      ]}
      onRowClick={openFormula}
      rowActions={(plant) => [
        { label: lang('Formula', 'Fomula'), run: () => openFormula(plant) },
        editAction(() => openEditPlant(plant.id)),
        kept({
          label: plant.isTenantDefault
            ? lang('Unmark as default', 'Ondoa chaguo-msingi')
            : lang('Mark as default', 'Weka kuwa chaguo-msingi'),
          icon: Star,
          // Passes the row's own plant, whose current flag decides which way the mark flips, in
          // line with the label above.
          run: () => withFarms(actions(), (plants) => plants.togglePlantDefault(plant)),
        }),
        kept({
          label: lang('Clone', 'Nakili'),
          icon: Copy,
          run: () => withFarms(actions(), (plants) => plants.clonePlant(plant)),
        }),
        trashAction('plants', plant.id),
      ]}
    />
  );
}
