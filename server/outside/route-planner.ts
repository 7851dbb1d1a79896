/*
 * Puts a trip's stops in driving order and estimates the road distance, without a map. Each stop
 * first gets coordinates, its own or those of a town in its name; the route then grows by the
 * nearest stop left, which need not give the shortest trip overall.
 */
import { inBoth } from '#contract/both-languages.ts';
import type { TripStop } from '#contract/fleet/fleet-records.ts';
import { haversineKm } from '#contract/fleet/fleet-rules.ts';

const ROAD_KM_PER_STRAIGHT_KM = 1.25;

const TOWNS: Record<string, [lat: number, lng: number]> = {
  'dar es salaam': [-6.8, 39.28],
  arusha: [-3.37, 36.68],
  bagamoyo: [-6.44, 38.9],
  chalinze: [-6.64, 38.35],
  dodoma: [-6.17, 35.74],
  iringa: [-7.77, 35.69],
  kibaha: [-6.77, 38.92],
  mbeya: [-8.9, 33.46],
  morogoro: [-6.82, 37.66],
  moshi: [-3.35, 37.34],
  mtwara: [-10.27, 40.18],
  mwanza: [-2.52, 32.9],
  singida: [-4.82, 34.74],
  tabora: [-5.02, 32.8],
  tanga: [-5.07, 39.1],
  tunduma: [-9.3, 32.77],
};

function placed(stop: TripStop) {
  // The first match in table order wins, so "Moshi to Arusha" is placed in Arusha.
  const town = Object.entries(TOWNS).find(([name]) => stop.name.toLowerCase().includes(name))?.[1];
  const [lat, lng] = [stop.lat ?? town?.[0], stop.lng ?? town?.[1]];
  return lat === undefined || lng === undefined ? undefined : { stop, lat, lng };
}

/**
 * Stands in for a routing service: from the first stop it always goes to the nearest one left. Answers nothing when a
 * stop has no coordinates and names no town that it knows.
 */
export function planRoute(stops: readonly TripStop[]) {
  // Unplaced stops drop out here, so a shorter list means that one is missing. An empty trip
  // passes and gives 0 km.
  const left = stops.flatMap((stop) => placed(stop) ?? []);
  if (left.length < stops.length) return undefined;
  const ordered: TripStop[] = [];
  let straightKm = 0;
  for (let here = left.shift(); here; here = left.shift()) {
    const { lat, lng } = here;
    const distanceTo = (other: { lat: number; lng: number }) => haversineKm(lat, lng, other.lat, other.lng);
    ordered.push(here.stop);
    // Sorted again at every stop, because distances count from `here`. The head is then both the
    // leg added below and the next stop shifted.
    left.sort((first, second) => distanceTo(first) - distanceTo(second));
    if (left[0]) straightKm += distanceTo(left[0]);
  }
  return {
    stops: ordered,
    routeDistanceKm: Math.round(straightKm * ROAD_KM_PER_STRAIGHT_KM),
    sandboxNote: inBoth([
      'Sandbox routing: estimated from straight lines.',
      'Njia ya majaribio: imekadiriwa kwa mistari iliyonyooka.',
    ]),
  };
}
