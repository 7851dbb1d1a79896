/*
 * Links coffee movements to the fleet's register of drivers, vehicles and trips. `load` comes
 * before the two lists, which are empty until the register has answered. `openTrip` starts a trip
 * from the weigh-out, and `closeTrip` later finds it by the movement's reference; neither tells
 * its caller of a failure.
 */
import { detailNumber, detailText } from '#contract/manufacturing/action.ts';
import { formatQuantity } from '#core/money.ts';
import { companyData } from '#core/session/company-data.ts';
import type { FleetLink } from '../../shared-mode/fleet-slot.ts';
import {
  ensureVehicle,
  fleetDrivers,
  fleetTrips,
  fleetVehicles,
  isFleetLive,
  plateOf,
  SOURCE_MODULE,
} from './fleet-register.ts';

/** A coffee movement travels as a trip of the fleet, whose number is the movement's reference. */
export const coffeeFleetLink: FleetLink = {
  load: isFleetLive,
  drivers: () => fleetDrivers.data ?? [],
  vehicles: () => (fleetVehicles.data ?? []).map((vehicle) => ({ plateNumber: plateOf(vehicle) })),

  saveDriver({ fullName, engagement, ...optional }, headers = {}) {
    // Optional fields left blank are not sent at all, rather than sent as empty text.
    const given = Object.fromEntries(Object.entries(optional).filter(([, text]) => text));
    return companyData.call('POST /tarvolt360/drivers', {
      headers,
      body: { sourceModule: SOURCE_MODULE, fullName, ...given, engagement },
    });
  },

  async openTrip(movement, goods, weighOut) {
    const vehicle = await ensureVehicle(detailText(weighOut, 'Vehicle reg'));
    // Without a plate or a fleet that answers, the movement goes on with no trip.
    if (!vehicle) return;
    const netKg = detailNumber(weighOut, 'Net kg');
    await companyData.call('POST /tarvolt360/trips', {
      body: {
        vehicleId: vehicle.vehicleId,
        tripNumber: movement.movementRef,
        status: 'in_progress',
        origin: movement.fromLocationName ?? '',
        destination: movement.toLocationName ?? '',
        cargoDetails: netKg > 0 ? `${goods} — ${formatQuantity(netKg)} kg` : goods,
        driverName: detailText(weighOut, 'Driver') || undefined,
      },
    });
  },

  async closeTrip({ movementRef }) {
    const trips = movementRef && (await isFleetLive()) ? await fleetTrips() : undefined;
    // Trips already completed or cancelled are passed over, so closing a movement's trip a second
    // time posts nothing.
    const open =
      trips?.ok &&
      trips.data.find(
        ({ tripNumber, status }) => tripNumber === movementRef && status !== 'completed' && status !== 'cancelled',
      );
    if (!open) return;
    await companyData.call('POST /tarvolt360/trips/status', { body: { tripId: open.tripId, status: 'completed' } });
  },
};
