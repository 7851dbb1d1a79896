import type { Details } from '#contract/manufacturing/action.ts';
import { companyCopy, outlivesFullDevice, tenantChoice } from '#core/storage/tenant-storage.ts';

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

export const storedList = outlivesFullDevice(companyCopy<PlantLocation[]>('vexla-mfg-locations:'));
export const chosenId = outlivesFullDevice(tenantChoice('vexla-mfg-loc:'));

export const sound = (list: PlantLocation[] | null | undefined) =>
  Array.isArray(list) ? list.filter((place) => place?.id && place.name) : [];

export const locations = () => sound(storedList.read());

export const currentLocation = () => locations().find(({ id }) => id === chosenId.read());

/** The details that tell where a record was made. */
export function locationStamp(place = currentLocation()): Details {
  return place ? { locationId: place.id, locationName: place.name, locationKind: place.kind } : {};
}
