/*
 * Opens the scheme's forms from buttons, menus and links, and loads the dialog's code only when
 * one is asked for. Each way in ends at `openSchemeForm`, except that editing a farmer from a menu
 * first goes through the chooser. The promises end once the dialog is started, not when it is
 * closed.
 */
import type { PlaceIds } from '#contract/farming/manage/farm-records.ts';
import type { ActionType, Details, Farmer } from '#contract/farming/scheme.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { farmerDetails } from '../farmer-rules.ts';

async function scopeDetails(scope: PlaceIds): Promise<Details> {
  const [{ farmIndex }, { namesOf, placeOf, placePath }] = await Promise.all([
    import('../../store/farm-view.ts'),
    import('#contract/farming/manage/farm-index.ts'),
  ]);
  // Where the index does not know a farm or plot, the id from the scope is sent as it came.
  const place = placeOf(farmIndex(), scope);
  const label = placePath(namesOf(place));
  return {
    'Farm ID': place.farm?.id ?? scope.farmId ?? '',
    'Plot ID': place.plot?.id ?? scope.plotId ?? '',
    'Subplot ID': scope.subPlotId ?? '',
    'Scope label': label,
    Plot: label,
  };
}

interface Start {
  /** For a visit to one of the company's own places. */
  scope?: PlaceIds;
  given?: Details;
  /** Whom the form edits. */
  farmer?: Farmer;
}

export async function openSchemeForm(actionType: ActionType, { scope, given, farmer }: Start = {}): Promise<void> {
  const read = await forDialog(Promise.all([import('./scheme-dialog.tsx'), scope && scopeDetails(scope)]));
  // Nothing was read for the dialog, so none is opened.
  if (!read) return;
  const [{ openSchemeDialog }, details] = read;
  // `given` comes last and so wins over what the place supplies under the same key.
  void openSchemeDialog(actionType, { ...details, ...given }, farmer);
}

export function editFarmer(farmer: Farmer): Promise<void> {
  return openSchemeForm('farmer-update', { given: farmerDetails(farmer), farmer });
}

async function chooseAndEditFarmer(): Promise<void> {
  const { chooseFarmer } = await import('../dashboard/farmer-chooser.tsx');
  // Closing the chooser without a farmer opens no form.
  void chooseFarmer().then((farmer) => farmer && editFarmer(farmer));
}

/** From a menu or a link, where no record is in hand. */
export function startSchemeForm(actionType: ActionType): Promise<void> {
  return actionType === 'farmer-update' ? chooseAndEditFarmer() : openSchemeForm(actionType);
}
