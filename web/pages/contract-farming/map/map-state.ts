import { signal } from '@preact/signals';
import { type Farm, live } from '#contract/farming/manage/farm-records.ts';
import { landUse } from '#contract/farming/map/land-use.ts';
import { isArea, isParcel, type LandZone } from '#contract/farming/map/land-zone.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { readChoice, writeChoice } from '#core/storage/storage.ts';
import { manageData } from '../store/farm-requests.ts';
import { farmBlob } from '../store/farm-store.ts';

const LAST_FARM_KEY = 'vexla-fm-map-last';

const chosenFarmId = signal(readChoice(LAST_FARM_KEY));

export function chooseFarm(farmId: string): void {
  chosenFarmId.value = farmId;
  writeChoice(LAST_FARM_KEY, farmId);
}

export const hasBoundary = ({ geoPolygon = [] }: Farm) => geoPolygon.length >= 3;

/** The farm last worked on, else the first that has a boundary. */
export function shownFarm(): Farm | undefined {
  const farms = live(farmBlob().farms);
  return farms.find(({ id }) => id === chosenFarmId.value) ?? farms.find(hasBoundary) ?? farms[0];
}

async function readZones(farmId: string) {
  const reply = await manageData.rows('GET /contract-farming/land-zones', 'zones?', { query: { farmId } });
  return mapResult(reply, (zones) =>
    zones.map((zone): LandZone => ({
      ...zone,
      name: zone.name ?? '',
      kind: zone.kind ?? 'zone',
      geometry: zone.geometry ?? [],
      layer: zone.layer ?? '',
      notes: zone.notes ?? '',
    })),
  );
}

const zonesByFarm = new Map<string, Resource<LandZone[]>>();

export function zonesOf(farmId: string): Resource<LandZone[]> {
  const zones =
    zonesByFarm.get(farmId) ??
    follow(
      createResource(() => readZones(farmId)),
      '/contract-farming/land-zones',
    );
  zonesByFarm.set(farmId, zones);
  return zones;
}

/** Counts how often a zone was asked for, since its address stays the same when it is asked for again. */
export const zoneRequests = signal(0);
/** The zone whose drawer is open. */
export const selectedZoneId = signal<string>();
export const showLabels = signal(false);
/** Only the title parcels, so that the picture underneath can be read. */
export const isCleanView = signal(false);
export const hiddenLayers = signal<ReadonlySet<string>>(new Set());

/** An area is switched by its use; a line or a point by its folder. */
export const switchOf = (zone: LandZone) =>
  isArea(zone) ? `use:${landUse(zone.useType).key}` : `folder:${zone.layer ?? ''}`;

export const isShown = (zone: LandZone) =>
  isCleanView.value ? isParcel(zone) : !hiddenLayers.value.has(switchOf(zone));
