/*
 * Words for a place: its kind in the page's language, and its name after that of its parent.
 */
import { vocabulary } from '#ui/vocabulary.ts';
import { locations, type PlantLocation } from './locations.ts';

export const locationKinds = vocabulary({
  factory: ['Factory', 'Kiwanda'],
  restaurant: ['Restaurant', 'Mgahawa'],
  warehouse: ['Warehouse', 'Ghala'],
  'sub-store': ['Sub-store', 'Ghala dogo'],
  window: ['Warehouse window', 'Dirisha la ghala'],
  'cherry-store': ['Cherry store', 'Ghala la cherry'],
});

/**
 * An unlisted kind counts as a factory, so labels and icons have a listed key to look up.
 */
export const knownKind = (kind: string) => locationKinds.values.find((value) => value === kind) ?? 'factory';

export const locationKindLabel = (kind: string) => locationKinds.label(knownKind(kind));

/** "Main store › Window 2" */
export function locationFullName({ name, parentId }: PlantLocation): string {
  // Looks one level up; without a match the name stands alone.
  const parent = locations().find(({ id }) => id === parentId);
  return parent ? `${parent.name} › ${name}` : name;
}
