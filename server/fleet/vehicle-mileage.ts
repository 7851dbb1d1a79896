import { isCounted, MILEAGE_NOTED_IN } from '#contract/fleet/fleet-rules.ts';
import { type FleetRecord, numberIn, type RecordType, textIn } from '#contract/fleet/record-types.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { recordsOf, vehicleRecordsOf } from './fleet-store.ts';

const schedules = recordsOf('maintenance_schedule');

/** The highest mileage that any record notes for the vehicle; 0 when none does. */
export function latestMileage(context: TenantContext, vehicleId: string): number {
  const noted = MILEAGE_NOTED_IN.map(([type, field]) => {
    const latest = { orderBy: field, descending: true, limit: 1 };
    const [highest] = vehicleRecordsOf(type).list(context, { vehicleId, status: { not: 'cancelled' } }, latest);
    return numberIn(highest, field);
  });
  return Math.max(...noted);
}

/** A service that took over a mileage takes the right one too, once the record that noted it is corrected or cancelled. */
export function followMileage(context: TenantContext, type: RecordType, before: object, after: FleetRecord): void {
  const vehicleId = textIn(before, 'vehicleId');
  for (const [noting, field] of vehicleId ? MILEAGE_NOTED_IN : []) {
    const was = noting === type && numberIn(before, field);
    if (!was) continue;
    const stands = isCounted(after) && textIn(after, 'vehicleId') === vehicleId;
    const lastServiceMileage = (stands && numberIn(after, field)) || latestMileage(context, vehicleId) || was;
    if (lastServiceMileage === was) continue;
    for (const { scheduleId } of schedules.list(context, { vehicleId, lastServiceMileage: was }))
      schedules.update(context, scheduleId, { lastServiceMileage });
  }
}
