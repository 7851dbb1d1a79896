/*
 * Shows plants in a dialog, either the whole library or those of one farm or plot. Both dialogs
 * read the farm index as they render and hand a plain array to the shared plant list. The dialog
 * of a place leads on to the library through the same opening function, called without an id.
 */
import { farmPlants, plotPlants } from '#contract/farming/manage/roll-ups.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { farmIndex } from '../../store/farm-view.ts';
import { addAction } from '../actions.ts';
import { openAddPlant } from '../open.ts';
import { FARM_WORDS, placeLabel } from '../terms.ts';
import { importAction, libraryOf, PlantList } from './plant-list.tsx';

const plantCount = ({ length }: readonly unknown[]) => lang(counted(length, 'plant'), `mazao ${length}`);

function Library() {
  const plants = libraryOf(farmIndex().blob);
  return (
    <Dialog
      title={FARM_WORDS.library()}
      description={dotted(lang('All plants', 'Mazao yote'), plantCount(plants))}
      size="wide"
      footer={<ActionButtons size="medium" actions={[importAction(), addAction(FARM_WORDS.plant(), openAddPlant)]} />}
    >
      <PlantList source={plants} />
    </Dialog>
  );
}

/**
 * The id is looked up among the plots first; if it is not there, it is taken as a farm's. As ids
 * are unique among farm records, at most one of the plot and farm passed to placeLabel is set.
 */
function PlantsOfPlace({ placeId }: { placeId: string }) {
  const index = farmIndex();
  const plot = index.plots.get(placeId);
  const plants = plot ? plotPlants(index, placeId) : farmPlants(index, placeId);
  const openLibrary = { label: lang('Open library', 'Fungua maktaba'), run: () => openPlantList() };
  return (
    <Dialog
      title={FARM_WORDS.plants()}
      description={dotted(placeLabel({ plot, farm: index.farms.get(placeId) }), plantCount(plants))}
      size="wide"
      footer={<ActionButtons size="medium" actions={[openLibrary]} />}
    >
      {plants.length > 0 ? (
        <PlantList source={plants} />
      ) : (
        <EmptyState>
          {lang('No plants here yet. Open the library to add one.', 'Bado hakuna mazao hapa. Fungua maktaba kuongeza.')}
        </EmptyState>
      )}
    </Dialog>
  );
}

/** The plants that a farm or a plot grows, or else the whole library. */
export function openPlantList(placeId?: string): void {
  // An empty id counts as no place and opens the library. The promise is dropped, so callers do
  // not wait for the dialog.
  void openDialog(() => (placeId ? <PlantsOfPlace placeId={placeId} /> : <Library />));
}
