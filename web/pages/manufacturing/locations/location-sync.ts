/*
 * Keeps the places and the chosen one in local storage and in step with the company's other
 * devices through one synced blob. A local change is written first and pushed afterwards, because
 * `loadLocal` reads what to send from storage.
 */
import { lang } from '#core/language.ts';
import { type BlobSync, VexlaBlobSync } from '#core/storage/blob-sync.ts';
import { reportRefusedChanges } from '#ui/feedback/refused-changes.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { chosenId, currentLocation, locations, type PlantLocation, sound, storedList } from './locations.ts';

interface LocationBlob {
  locations?: PlantLocation[];
  activeId?: string | null;
}

let sync: BlobSync<LocationBlob> | undefined;

/** Places are only ever added, so two devices' lists are joined by id. */
function applyRemote(remote: LocationBlob): void {
  // A repeated id keeps its last value, so the remote copy of a shared place replaces the local
  // one.
  const byId = new Map([...locations(), ...sound(remote.locations)].map((place) => [place.id, place]));
  storedList.write([...byId.values()].toSorted((one, other) => one.createdAt - other.createdAt));
  // What somebody else chose last is only where a new device begins.
  if (remote.activeId && !currentLocation()) chosenId.write(remote.activeId);
  // A joined list longer than the remote one holds places that the remote lacks. With 3 here, 2
  // there and 1 shared, the join has 4, and 4 > 2 sends it back.
  if (locations().length > sound(remote.locations).length) sync?.push();
}

export function startLocationSync(): BlobSync<LocationBlob> {
  sync ??= VexlaBlobSync<LocationBlob>('mfg-locations', {
    loadLocal: () => ({ locations: locations(), activeId: chosenId.read() }),
    applyRemote,
    onRefused: reportRefusedChanges,
  });
  return sync;
}

export function chooseLocation({ id, name }: PlantLocation): void {
  const started = startLocationSync();
  chosenId.write(id);
  started.push();
  toast(lang('Switched to ', 'Umehamia ') + name);
}

/** The new place becomes the chosen one. */
export function addLocation(given: Omit<PlantLocation, 'id' | 'createdAt'>): void {
  const createdAt = Date.now();
  // Random characters part places added in the same millisecond. A fraction of 0.5 is "0.i" in
  // base 36, padded to "i000".
  const id = `loc-${createdAt.toString(36)}${Math.random().toString(36).slice(2, 6).padEnd(4, '0')}`;
  const started = startLocationSync();
  storedList.write([...locations(), { id, ...given, createdAt }]);
  chosenId.write(id);
  started.push();
}
