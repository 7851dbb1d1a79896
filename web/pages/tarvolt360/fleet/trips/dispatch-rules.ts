import { hasStatus, isCounted, isUnfinished } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { sumBy } from '#contract/money.ts';

/** A trip under way that is past its promised time and was not delivered by then. */
export function breaksPromise(trip: RecordOf<'trip'>): boolean {
  if (!trip.promisedAt || !isUnfinished(trip)) return false;
  return (trip.deliveredAt ? Date.parse(trip.deliveredAt) : Date.now()) > Date.parse(trip.promisedAt);
}

export const isUnassigned = (trip: RecordOf<'trip'>) =>
  isUnfinished(trip) && !trip.driverEmployeeId && !trip.driverName;

/** Without the mark that a quarry's crushing run leaves at its end. */
export const cargoText = (cargo = '') => cargo.replace(/\s*·\s*manufacturing\.crushing\s*$/i, '').trim();

export function floatTotals(floats: readonly RecordOf<'driver_float'>[]) {
  const total = (types: string[], settled: string[]) =>
    sumBy(
      floats.filter((float) => isCounted(float) && types.includes(float.floatType) && !hasStatus(float, ...settled)),
      (float) => float.amount,
    );
  return {
    outstanding: total(['advance', 'fuel_float'], ['reconciled']),
    collected: total(['cod_collection'], []),
    toReconcile: total(['cod_collection'], ['reconciled']),
  };
}
