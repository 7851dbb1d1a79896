/*
 * Holds the plant changes that are made outside the edit form. Each one goes through the farm
 * store's helpers, and the questions and toasts are raised here, so callers only start the action.
 */
import { live, type Plant, stepsOf } from '#contract/farming/manage/farm-records.ts';
import { PLANTS_DB_DEFAULT } from '#contract/farming/manage/plant-library.ts';
import { nameKey } from '#contract/name-key.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { addRecords, changeRecord, farmBlob, findRecord, newRecordId } from '../../store/farm-store.ts';
import { openEditPlant } from '../open.ts';

/**
 * Writes the opposite of the flag on the plant passed in, so the result depends on the caller's
 * copy. The toast tests that old flag too.
 */
export function togglePlantDefault({ id, isTenantDefault }: Plant): void {
  changeRecord('plants', id, { isTenantDefault: !isTenantDefault });
  toast(
    isTenantDefault
      ? lang('Unmarked as default.', 'Si chaguo-msingi tena.')
      : lang('Marked as default.', 'Sasa ni chaguo-msingi.'),
  );
}

/**
 * The default mark is taken out so that a copy starts without it. The new id comes after the
 * spread and replaces the original's; "Cassava" becomes "Cassava (copy)".
 */
export function clonePlant({ isTenantDefault: _default, ...plant }: Plant): Promise<void> {
  const id = newRecordId('plant');
  addRecords('plants', {
    ...plant,
    id,
    name: (plant.name || 'Plant') + lang(' (copy)', ' (nakala)'),
    clonedFromId: plant.id,
  });
  toast(lang('Cloned. Edit the formula to adjust.', 'Limenakiliwa. Hariri fomula kurekebisha.'));
  return openEditPlant(id);
}

export function importDefaults(): void {
  // Matches by name key because imported plants get new ids. A second import therefore finds the
  // names and adds nothing.
  const known = new Set(live(farmBlob().plants).map(({ name }) => nameKey(name)));
  const importedFromLibraryAt = new Date().toISOString();
  const missing = PLANTS_DB_DEFAULT.filter((plant) => !known.has(nameKey(plant.name))).map((plant) => ({
    ...plant,
    id: `default-${plant.id}-${Math.random().toString(36).slice(2, 5)}`,
    importedFromLibraryAt,
  }));
  const { length } = missing;
  if (length === 0) {
    return toast(
      lang('All defaults already in your library.', 'Mazao yote ya msingi yapo kwenye maktaba yako.'),
      'info',
    );
  }
  addRecords('plants', ...missing);
  toast(lang(`Imported ${counted(length, 'plant')} from the library.`, `Mazao ${length} yameingizwa kutoka maktaba.`));
}

/**
 * The position is an index into the stored order. toSpliced builds a new array and leaves the
 * stored one untouched.
 */
export async function deleteStep(plantId: string, position: number): Promise<void> {
  if (!(await vxConfirm(lang('Delete this step?', 'Futa hatua hii?'), { danger: true }))) return;
  changeRecord('plants', plantId, { practices: stepsOf(findRecord('plants', plantId)).toSpliced(position, 1) });
}
