/*
 * Keeps the register of vehicles and the book of drivers, and holds the link between them
 * together. A driver stores both the id and the plate of a usual vehicle, so saving a driver looks
 * the plate up or creates the vehicle, while saving or deleting a vehicle updates the drivers that
 * point to it. Plates and names are compared without spaces, hyphens or case.
 */
import * as v from 'valibot';
import { requiredName } from '#contract/field-shapes.ts';
import { driverInput } from '#contract/fleet/fleet-records.ts';
import { ALL_RECORD_TYPES, type RecordOf } from '#contract/fleet/record-types.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { getRecord, requireRight } from './fleet-access.ts';
import { recordsOf, vehicleRecordsOf } from './fleet-store.ts';
import { changeRecord, createRecord, defineRegister, readInput } from './register.ts';

const vehicles = recordsOf('vehicle');
const drivers = recordsOf('driver');
/**
 * 'T 482 DKL' and 't482-dkl' both become 't482dkl'.
 */
const squeezed = (text: string) => text.replaceAll(/[\s-]/g, '').toLowerCase();

/**
 * Reads the whole register, because the stored plates are compared in squeezed form and not as
 * written.
 */
function vehicleWithPlate(context: TenantContext, plate: string) {
  return vehicles.list(context).find(({ plateNumber }) => squeezed(plateNumber) === squeezed(plate));
}

/** A namesake has another licence, number or phone than the driver who is known. */
function isSomebodyElse(known: RecordOf<'driver'>, typed: Partial<RecordOf<'driver'>>): boolean {
  // A value missing on either side proves nothing, so only two filled and different values count
  // as a difference.
  const differs = (one = '', other = '') => Boolean(one && other) && squeezed(one) !== squeezed(other);
  return (
    differs(known.licenceNumber, typed.licenceNumber) ||
    differs(known.nationalId, typed.nationalId) ||
    differs(normalizePhone(known.phone), normalizePhone(typed.phone))
  );
}

/** A plate that the register lacks becomes a vehicle. */
function usualVehicle(
  context: TenantContext,
  { defaultVehicleId, defaultPlateNumber, engagement }: RecordOf<'driver'>,
) {
  // A plate wins over the id; the id is used only when no plate is given.
  if (!defaultPlateNumber) return vehicles.find(context, defaultVehicleId);
  // A driver without an engagement counts as an outsider here, so the vehicle created for them is
  // 'third_party'.
  const ownershipType = engagement === 'employee' ? 'own' : 'third_party';
  return (
    vehicleWithPlate(context, defaultPlateNumber) ??
    createRecord(context, 'vehicle', { plateNumber: defaultPlateNumber, ownershipType })
  );
}

function deleteVehicle(context: TenantContext, vehicleId: string): void {
  // The vehicle's own record is left out since it would block its own deletion, and positions are
  // left out because they are deleted along with it. The search stops at the first type in use, so
  // the message names one type even when several have records.
  const usedBy = ALL_RECORD_TYPES.filter((type) => type !== 'vehicle' && type !== 'vehicle_position').find(
    (type) => vehicleRecordsOf(type).count(context, { vehicleId }) > 0,
  );
  if (usedBy)
    refuse(409, 'vehicle_in_use', [
      `The vehicle has ${recordsOf(usedBy).noun} records, which need it.`,
      'Gari lina rekodi nyingine zinazolihitaji.',
    ]);
  const positions = recordsOf('vehicle_position');
  for (const { vehiclePositionId } of positions.list(context, { vehicleId }))
    positions.remove(context, vehiclePositionId);
  // The drivers stay but lose both fields. If the plate were left, usualVehicle would create the
  // deleted vehicle again at the driver's next save.
  for (const { driverId } of drivers.list(context, { defaultVehicleId: vehicleId })) {
    drivers.update(context, driverId, { defaultVehicleId: undefined, defaultPlateNumber: undefined });
  }
  vehicles.remove(context, vehicleId);
}

export const vehiclesArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    defineRegister('vehicle', {
      status: 'available',
      prepare(context, { vehicleId, plateNumber, ownershipType = 'own' }) {
        const holder = vehicleWithPlate(context, plateNumber);
        // Finding the vehicle itself is no clash, so it can be saved with its plate unchanged or
        // only spaced differently.
        if (holder && holder.vehicleId !== vehicleId)
          refuse(409, 'duplicate_plate', [
            `${holder.plateNumber} is already registered.`,
            `${holder.plateNumber} imeshasajiliwa.`,
          ]);
        return { ownershipType };
      },
      saved(context, { vehicleId, plateNumber }) {
        // Carries a corrected plate to the drivers whose copy is out of date. With the old plate
        // left in place, saving such a driver would look for it in vain and register a second
        // vehicle.
        for (const { driverId } of drivers.list(context, {
          defaultVehicleId: vehicleId,
          defaultPlateNumber: { not: plateNumber },
        })) {
          drivers.update(context, driverId, { defaultPlateNumber: plateNumber });
        }
      },
    }),
    serve('POST /tarvolt360/vehicles/delete', { body: v.object({ vehicleId: requiredName() }) }, (context) => {
      requireRight(context, 'vehicle', 'write');
      deleteVehicle(context, getRecord(context, 'vehicle', context.body.vehicleId, 'write').vehicleId);
      return { ok: true };
    }),
    defineRegister('driver', {
      status: 'active',
      omit: ['create'],
      // Id and plate are taken from the same vehicle, so they can't disagree; without a vehicle
      // both become undefined.
      prepare(context, driver) {
        const vehicle = usualVehicle(context, driver);
        return { defaultVehicleId: vehicle?.vehicleId, defaultPlateNumber: vehicle?.plateNumber };
      },
    }),
    // One book for staff and hauliers: a known name takes the new details. The status and the engagement that a new
    // driver's form opens on say nothing of a known one, but whoever HR has hired is an employee.
    serve('POST /tarvolt360/drivers', { modules: ['tarvolt360', 'manufacturing'] }, (context) => {
      requireRight(context, 'driver', 'write');
      const input = readInput(context, driverInput, context.body);
      // Names match in squeezed form, so 'ANNA-MARIA' finds 'Anna Maria'.
      const known = drivers.list(context).find(({ fullName }) => squeezed(fullName) === squeezed(input.fullName));
      if (!known) return createRecord(context, 'driver', input);
      if (isSomebodyElse(known, input))
        refuse(409, 'driver_name_taken', [
          `Another driver is already called ${known.fullName}. Add something to the name that tells them apart.`,
          `Dereva mwingine tayari anaitwa ${known.fullName}. Ongeza kitu kwenye jina kinachowatofautisha.`,
        ]);
      // Choosing 'employee' isn't enough; an employeeId has to come with it.
      const isHired = input.engagement === 'employee' && Boolean(input.employeeId);
      const { driverId, fullName, status } = known;
      const engagement = isHired ? input.engagement : (known.engagement ?? input.engagement);
      // The kept values stand after the spread so that they win over the typed ones: the name
      // stays as first written and the status is untouched.
      return changeRecord(context, 'driver', driverId, { ...input, fullName, status, engagement });
    }),
  ],
});
