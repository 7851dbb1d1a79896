/*
 * Opens the zone drawer and the import dialog, loading their code on demand, and leads to the farm
 * map section. openFarmMap chooses the farm before it navigates, so the map shows that farm;
 * without a farm id the earlier choice stands.
 */
import { goToSection } from '#shell/sections/section-navigation.ts';
import { closeTopOverlay } from '#ui/overlay/overlay-stack.ts';
import { forFarmDialog, withFarms } from '../manage/open.ts';
import { chooseFarm, zoneRequests } from './map-state.ts';

export const openZone = (farmId: string, zoneId: string) =>
  withFarms(forFarmDialog(import('./zone-drawer.tsx')), (drawer) => drawer.openZoneDrawer(farmId, zoneId));

export const importMapFile = (farmId: string, file: File) =>
  withFarms(import('./import/import-dialog.tsx'), (dialog) => dialog.importFile(farmId, file));

/** Leaves the drawer from which it was asked for. */
export function openFarmMap(farmId?: string, zoneId?: string): void {
  if (farmId) chooseFarm(farmId);
  closeTopOverlay();
  if (zoneId) zoneRequests.value += 1;
  goToSection('farm-map', zoneId ? { zone: zoneId } : {}, 'farm_manage');
}
