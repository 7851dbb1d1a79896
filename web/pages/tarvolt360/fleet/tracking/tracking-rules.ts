/*
 * Works out where vehicles are and which geofence alerts follow. Raw positions become one
 * time-ordered track per vehicle, the last point of each track is the current position, and each
 * watched zone is then measured against those points.
 */
import { haversineKm } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import type { RecordLine } from '../../register/panels.tsx';

type Position = RecordOf<'vehicle_position'>;
type Geofence = RecordOf<'geofence'>;

/** Each vehicle's positions, oldest first. */
export function tracksOf(positions: readonly Position[]): Position[][] {
  // Besides dropping points without usable coordinates, filter makes a new array, so the sort
  // below leaves the caller's list in its order.
  const placed = positions.filter(({ lat, lng }) => Number.isFinite(lat) && Number.isFinite(lng));
  const route = placed.sort((first, second) => inOrder(first.recordedAt, second.recordedAt));
  return [...Map.groupBy(route, (position) => position.vehicleId).values()];
}

export function latestPositions(positions: readonly Position[]): Position[] {
  return tracksOf(positions).flatMap((track) => track.slice(-1));
}

export function watchedZones(geofences: readonly Geofence[]) {
  return geofences.flatMap((zone) => {
    // A centre of 0 is valid, hence the null checks below.
    const { centerLat: lat, centerLng: lng } = zone;
    return zone.status !== 'inactive' && lat != null && lng != null ? [{ ...zone, lat, lng }] : [];
  });
}

export function geofenceBreaches(
  geofences: readonly Geofence[],
  latest: readonly Position[],
  plateOf: (vehicleId: string) => string,
): RecordLine[] {
  return watchedZones(geofences).flatMap((zone) =>
    latest
      .filter(({ vehicleId }) => !zone.vehicleId || zone.vehicleId === vehicleId)
      .flatMap((position): RecordLine[] => {
        const distance = haversineKm(zone.lat, zone.lng, position.lat, position.lng);
        // The edge counts as inside. With a radius of 5, a distance of 5 looks at alertOnEnter and
        // 7.3 at alertOnExit. A missing radius acts as 0.
        const isInside = distance <= (zone.radiusKm ?? 0);
        if (!(isInside ? zone.alertOnEnter : zone.alertOnExit)) return [];
        const plate = plateOf(position.vehicleId);
        const text = isInside
          ? lang(`Geofence enter — ${plate} in ${zone.name}`, `Limeingia eneo — ${plate} liko ${zone.name}`)
          : lang(
              `Geofence exit — ${plate} left ${zone.name} (${distance.toFixed(1)} km out)`,
              `Limetoka eneo — ${plate} limeondoka ${zone.name} (km ${distance.toFixed(1)})`,
            );
        return [{ type: 'geofence', id: zone.geofenceId, text }];
      }),
  );
}
