/*
 * Turns geofences and recorded vehicle positions into shapes for a map. The shapes are worked out
 * inside `WithRecords`, so the plates, positions and zones they read have loaded by then.
 */
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import type { MapShape } from '#widgets/map/map-shapes.ts';
import { MapView, useMapSoon } from '#widgets/map/map-view.tsx';
import { tracksOf, watchedZones } from '../fleet/tracking/tracking-rules.ts';
import { rowsOf, vehiclePlate } from './records.ts';
import { WithRecords } from './register-list.tsx';

function shapes(): MapShape[] {
  // The map wants metres: a radius of 2.5 km becomes 2500. A radius of 0 or none is drawn as 1 km.
  const zones = watchedZones(rowsOf('geofence')).map(({ lat, lng, radiusKm, name }): MapShape => ({
    kind: 'circle',
    at: [lat, lng],
    radiusMetres: (radiusKm || 1) * 1000,
    color: '#408dfb',
    weight: 1,
    fillOpacity: 0.06,
    popup: name,
  }));
  const vehicles = tracksOf(rowsOf('vehicle_position')).flatMap((track): MapShape[] => {
    // The last point of a track is taken as the newest, so the pin and its popup depend on that
    // order. An empty track adds no shape. A speed of 0 still shows, as only a missing one is left
    // out.
    const newest = track.at(-1);
    if (!newest) return [];
    const plate = vehiclePlate(newest.vehicleId);
    const popup = (
      <>
        <strong>{plate}</strong>
        <div>{formatDateTime(newest.recordedAt)}</div>
        {newest.speedKmh != null && <div>{newest.speedKmh} km/h</div>}
      </>
    );
    return [
      { kind: 'line', points: track.map(({ lat, lng }) => [lat, lng]), color: '#22b378', weight: 3, opacity: 0.7 },
      { kind: 'pin', at: [newest.lat, newest.lng], title: plate, popup },
    ];
  });
  return [...zones, ...vehicles];
}

/** Where each vehicle has been, and the geofences. */
export function VehicleMap() {
  useMapSoon();
  return (
    <WithRecords types={['vehicle', 'vehicle_position', 'geofence']}>
      {() => <MapView id="tvMap" label={lang('Live map', 'Ramani hai')} shapes={shapes()} />}
    </WithRecords>
  );
}
