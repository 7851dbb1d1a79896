import { calendarDay } from '../calendar-day.ts';
import { sumBy } from '../money.ts';
import { isCounted } from './fleet-rules.ts';
import { firstTextIn, type RecordOf, textIn } from './record-types.ts';

/** The fields that date each type, the first that is filled in counting. */
const DATED_BY = {
  trip: ['tripDate'],
  fuel_log: ['fuelDate', 'filledAt'],
  driver_float: ['entryDate', 'paidAt'],
  work_order: ['openedAt'],
  parts_usage: ['usageDate', 'issuedAt'],
  maintenance: ['maintenanceDate'],
  fleet_incident: ['occurredAt'],
  tyre_record: ['installedAt'],
  driver_event: ['occurredAt'],
  driver_scorecard: ['periodEnd'],
};

export type DatedType = keyof typeof DATED_BY;
export const REPORTED_TYPES = [
  'vehicle' as const,
  ...Object.keys(DATED_BY).filter((type): type is DatedType => type in DATED_BY),
];

export const dayOf = (type: DatedType, record: object) =>
  calendarDay(firstTextIn(record, ...DATED_BY[type], 'createdAt'));

export interface ScopeFilters {
  from: string;
  to: string;
  vehicleId?: string | undefined;
  /** A driver's id, or a name where no id is known. */
  driver?: string | undefined;
}

/** What the parts cost that were recorded against a work order, in whatever period. Its own parts cost includes them. */
export function costOfRecordedParts(parts: readonly RecordOf<'parts_usage'>[]) {
  const byOrder = Map.groupBy(parts.filter(isCounted), (part) => part.workOrderId);
  return ({ workOrderId }: RecordOf<'work_order'>): number =>
    sumBy(byOrder.get(workOrderId) ?? [], (part) => part.totalCostAmount);
}

type Reader = <Type extends DatedType | 'vehicle'>(type: Type) => RecordOf<Type>[];

/** The records of a period, a vehicle and a driver, without the cancelled ones; and whose each of them is. */
export function reportScope(all: Reader, { from, to, vehicleId, driver }: ScopeFilters) {
  const trips = new Map(all('trip').map((trip) => [trip.tripId, trip]));
  const orders = new Map(all('work_order').map((order) => [order.workOrderId, order]));
  const recordedParts = costOfRecordedParts(all('parts_usage'));
  const vehicles = new Map(all('vehicle').map((vehicle) => [vehicle.vehicleId, vehicle]));
  const tripOf = (row: object) => trips.get(textIn(row, 'tripId'));
  const orderOf = (row: object) => orders.get(textIn(row, 'workOrderId'));
  const vehicleIdOf = (row: object) => textIn(row, 'vehicleId') || (tripOf(row) ?? orderOf(row))?.vehicleId || '';

  /** The row's own driver, else its trip's, else whoever drives its vehicle now. */
  function driverOf(row: object): { id: string; name: string } {
    const vehicle = vehicles.get(vehicleIdOf(row));
    const candidates = [
      row,
      tripOf(row),
      { driverEmployeeId: vehicle?.currentDriverEmployeeId, driverName: vehicle?.currentDriverName },
    ];
    const known = candidates.find((candidate) => firstTextIn(candidate, 'driverName', 'driverEmployeeId'));
    return { id: textIn(known, 'driverEmployeeId'), name: firstTextIn(known, 'driverName', 'driverEmployeeId') };
  }

  function isChosen(row: object): boolean {
    if (vehicleId && vehicleIdOf(row) !== vehicleId) return false;
    return !driver || driverOf(row).id === driver || driverOf(row).name.toLowerCase() === driver.toLowerCase();
  }

  function inScope<Type extends DatedType>(type: Type): RecordOf<Type>[] {
    const isInRange = (day: string) => day >= from && day <= to;
    return all(type).filter((row) => isCounted(row) && isInRange(dayOf(type, row)) && isChosen(row));
  }

  return {
    vehicles: all('vehicle').filter(isChosen),
    trips: inScope('trip'),
    fuelLogs: inScope('fuel_log'),
    driverFloats: inScope('driver_float'),
    workOrders: inScope('work_order'),
    partsUsage: inScope('parts_usage'),
    maintenanceRecords: inScope('maintenance'),
    fleetIncidents: inScope('fleet_incident'),
    tyreRecords: inScope('tyre_record'),
    driverEvents: inScope('driver_event'),
    driverScorecards: inScope('driver_scorecard'),
    tripOf,
    orderOf,
    /** The parts that a work order names only by their cost, as a garage charges them. */
    otherPartsOf: (order: RecordOf<'work_order'>) => Math.max((order.partsCostAmount ?? 0) - recordedParts(order), 0),
    vehicleIdOf,
    driverOf,
    plateOf: (row: object) => vehicles.get(vehicleIdOf(row))?.plateNumber ?? '',
  };
}

export type ReportScope = ReturnType<typeof reportScope>;
