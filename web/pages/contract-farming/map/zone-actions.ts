/*
 * Turns shapes from the farm map into plot and sub-plot records, and ties a map zone to the record
 * made from it. A new record goes into the farm store first and the zone is patched by a request
 * afterwards, so a plot can exist while its zone is still unlinked. Callers learn the outcome from
 * the returned id or boolean.
 */
import type { Land } from '#contract/farming/manage/farm-records.ts';
import { closeRing, planarAreaSqm } from '#contract/farming/map/geometry.ts';
import type { LandZone } from '#contract/farming/map/land-zone.ts';
import { surveyedLand } from '#contract/farming/map/surveyed-land.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { manageData } from '../store/farm-requests.ts';
import { addRecords, findRecord, newRecordId } from '../store/farm-store.ts';
import { acresOf } from './map-words.ts';

const LONGEST_NAME = 120;

export type SurveyedShape = Pick<LandZone, 'name' | 'geometry' | 'areaSqm'>;

/**
 * Builds the fields that plots and sub-plots share, or answers false when the outer ring has fewer
 * than three points, as those enclose no area. An empty geometry gives an empty ring and ends the
 * same way.
 */
function landFrom(
  { name, geometry: [ring = []], areaSqm = 0 }: SurveyedShape,
  unnamed: string,
): Omit<Land, 'id'> | false {
  // Cut before the fallback is tried: a name of 130 characters keeps its first 120, and an empty
  // one becomes `unnamed`.
  const described = { name: name.slice(0, LONGEST_NAME) || unnamed, plantId: '', createdAt: new Date().toISOString() };
  // A given area wins; a missing or zero one is measured from the ring, which is closed for that
  // sum.
  return ring.length >= 3 && { ...described, ...surveyedLand(ring, areaSqm || planarAreaSqm(closeRing(ring))) };
}

export const isLiveRecord = (record: { deleted?: boolean } | undefined) => Boolean(record && !record.deleted);

/** Like the next, answers the new record's id, or nothing when its parent has gone. */
export function createPlotFromZone(farmId: string, shape: SurveyedShape): string | undefined {
  // A parent that is missing or in the trash ends this before the shape is looked at, so no plot
  // is stored under it.
  const land = isLiveRecord(findRecord('farms', farmId)) && landFrom(shape, 'Plot');
  if (!land) return undefined;
  const id = newRecordId('plot');
  addRecords('plots', { id, farmId, ...land });
  return id;
}

export function createSubPlotFromZone(plotId: string, shape: SurveyedShape): string | undefined {
  const land = isLiveRecord(findRecord('plots', plotId)) && landFrom(shape, 'Sub-plot');
  if (!land) return undefined;
  const id = newRecordId('sub');
  addRecords('subPlots', { id, plotId, ...land });
  return id;
}

/** The plot or sub-plot that a zone is linked to, unless it is in the trash. */
export function landOf({ plotId }: Pick<LandZone, 'plotId'>) {
  // `plotId` on a zone can hold the id of either kind, so both are looked up, plots first.
  return [findRecord('plots', plotId), findRecord('subPlots', plotId)].find(isLiveRecord);
}

export async function linkZone(zoneId: string, plotId: string): Promise<boolean> {
  return (await manageData.call('PATCH /contract-farming/land-zones/:zoneId', { params: { zoneId }, body: { plotId } }))
    .ok;
}

export function notLinkedText(name: string): string {
  return lang(
    `Plot "${name}" was made, but not linked to the map.`,
    `Kitalu "${name}" kimeundwa, lakini hakijaunganishwa na ramani.`,
  );
}

/** Answers whether the zone now has its plot. */
export async function makePlotFromZone(farmId: string, zone: LandZone): Promise<boolean> {
  const named = `"${zone.name}" (${acresOf(zone.areaSqm)})`;
  const question = lang(
    `Create a Farm Manage plot ${named} from this area? Activities, work logs and costs can then be logged against it.`,
    `Unda kitalu ${named} kutoka eneo hili? Shughuli, kazi na gharama zitaweza kurekodiwa kwake.`,
  );
  if (!(await vxConfirm(question))) return false;
  const plotId = createPlotFromZone(farmId, zone);
  // Linking is tried just when a plot was made. A failed link leaves the plot in the store, which
  // is why there are three messages: linked, made but unlinked, and not made.
  const isLinked = plotId !== undefined && (await linkZone(zone.zoneId, plotId));
  if (isLinked) toast(lang(`Plot created from ${zone.name}.`, `Kitalu kimeundwa kutoka ${zone.name}.`));
  else if (plotId) toast(notLinkedText(zone.name), 'warning');
  else toast(lang('Could not create the plot.', 'Imeshindwa kuunda kitalu.'), 'error');
  return isLinked;
}

export function deleteZone({ zoneId, name }: LandZone): Promise<boolean> {
  return runRequest({
    confirm: { message: lang(`Delete "${name}" from the map?`, `Futa "${name}" kwenye ramani?`), danger: true },
    request: () => manageData.call('DELETE /contract-farming/land-zones/:zoneId', { params: { zoneId } }),
    failure: { opening: lang('Could not delete: ', 'Imeshindwa kufuta: ') },
  });
}
