import type { Details } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { type BlobSync, VexlaBlobSync } from '#core/storage/blob-sync.ts';
import { companyCopy, tenantText } from '#core/storage/tenant-storage.ts';
import { reportRefusedChanges } from '#ui/feedback/refused-changes.ts';
import { toast } from '#ui/feedback/toast.tsx';

/** A place of the plant. These are the page's own, apart from the company's branches and warehouses. */
export interface PlantLocation {
  id: string;
  name: string;
  kind: string;
  /** Empty for a top-level place. */
  parentId: string;
  address: string;
  phone: string;
  notes: string;
  createdAt: number;
}

interface LocationBlob {
  locations?: PlantLocation[];
  activeId?: string | null;
}

const storedList = companyCopy<PlantLocation[]>('vexla-mfg-locations:');
const chosenId = tenantText('vexla-mfg-loc:');
let sync: BlobSync<LocationBlob> | undefined;

const sound = (list: PlantLocation[] | null | undefined) =>
  Array.isArray(list) ? list.filter((place) => place?.id && place.name) : [];

export const locations = () => sound(storedList.read());

export const currentLocation = () => locations().find(({ id }) => id === chosenId.read());

/** The details that tell where a record was made. */
export function locationStamp(): Details {
  const place = currentLocation();
  return place ? { locationId: place.id, locationName: place.name, locationKind: place.kind } : {};
}

/** Places are only ever added, so two devices' lists are joined by id. */
function applyRemote(remote: LocationBlob): void {
  const byId = new Map([...locations(), ...sound(remote.locations)].map((place) => [place.id, place]));
  storedList.write([...byId.values()].toSorted((one, other) => one.createdAt - other.createdAt));
  if (remote.activeId && locations().some(({ id }) => id === remote.activeId)) chosenId.write(remote.activeId);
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
  const id = `loc-${createdAt.toString(36)}${Math.random().toString(36).slice(2, 6).padEnd(4, '0')}`;
  const started = startLocationSync();
  storedList.write([...locations(), { id, ...given, createdAt }]);
  chosenId.write(id);
  started.push();
}
