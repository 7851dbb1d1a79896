/*
 * Derives a vehicle's status from the records that name it and stores it when it differs.
 * Registers call refreshVehicleStatus after a save; since the status is counted anew, no caller
 * has to know what it was. The defect lookup also serves trips, which may not set off with a
 * blocking defect.
 */
import { blocksVehicle } from '#contract/fleet/fleet-rules.ts';
import type { RecordType } from '#contract/fleet/record-types.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { recordsOf, vehicleRecordsOf } from './fleet-store.ts';
import { changeRecord } from './register.ts';

export function blockingDefect(context: TenantContext, vehicleId: string) {
  return recordsOf('vehicle_defect').list(context, { vehicleId }).find(blocksVehicle);
}

function statusOf(context: TenantContext, vehicleId: string): string {
  const has = (type: RecordType, ...statuses: string[]) =>
    vehicleRecordsOf(type).count(context, { vehicleId, status: { in: statuses } }) > 0;
  // Workshop reasons come first: a vehicle with both a repair and a trip in progress is in
  // 'maintenance', not 'in_use'.
  if (
    blockingDefect(context, vehicleId) ||
    has('work_order', 'in_progress', 'waiting_parts') ||
    has('maintenance', 'in_progress')
  )
    return 'maintenance';
  return has('trip', 'in_progress') || has('rental_booking', 'active', 'return_due') ? 'in_use' : 'available';
}

interface OfVehicle {
  vehicleId?: string | undefined;
}

/** Follows a save: works out afresh the status of the record's vehicle, and of the one that it had before. */
export function refreshVehicleStatus(context: TenantContext, record: OfVehicle, before?: OfVehicle): void {
  // The set handles an unchanged vehicle once, and an id that finds no vehicle is passed over.
  for (const id of new Set([record.vehicleId, before?.vehicleId])) {
    const vehicle = recordsOf('vehicle').find(context, id);
    const status = vehicle && statusOf(context, vehicle.vehicleId);
    if (vehicle && status !== vehicle.status) changeRecord(context, 'vehicle', vehicle.vehicleId, { status });
  }
}
