/*
 * Works out the rows behind the scope panels: a combined list of lines, costs by vehicle, figures
 * by driver and emissions by vehicle. All of it is computed from the scope passed in, with nothing
 * stored between calls. The list may show one sum in two places, such as fuel within a trip and on
 * its own line. The vehicle rows put each cost in one column, so there the sums can be added.
 * Trips that are only planned earn and cost nothing in any of them.
 */
import { isPlanned, tripDistance, tripExpense, tripExpenseParts } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { type DatedType, dayOf, type ReportScope } from '#contract/fleet/report-scope.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { label } from '../../register/display.ts';
import { tripEarned } from '../../register/earnings.ts';

/**
 * The five groups by which the list can be filtered; finer wording goes into `category`.
 */
export type LedgerList = 'trips' | 'fuel' | 'allowances' | 'parts' | 'other';

/** One line of the period's combined list. */
export interface LedgerRow {
  /**
   * The line's position in the list, starting at "0". It is unique within one result, but the same
   * record may get another key in the next.
   */
  key: string;
  list: LedgerList;
  category: string;
  date: string;
  reference: string | undefined;
  vehicle: string;
  driver: string;
  description: string | undefined;
  /**
   * What a trip earned. It stays 0 on lines of every other kind and on planned trips.
   */
  amount: number;
  cost: number;
}

type Float = RecordOf<'driver_float'>;

/**
 * Floats have no type for night costs, so the notes decide. Missing notes count as empty and do
 * not match.
 */
const isForTheNight = ({ notes = '' }: Float) => /night|lodging|accommodation/i.test(notes);
const driverAllowance = () => lang('Driver allowance', 'Posho ya dereva');
const nightAllowance = () => lang('Night allowance', 'Posho ya kulala');

/**
 * Notes come before the type, and a mention of the night before one of an allowance: "night
 * allowance" satisfies both patterns and must end as a night allowance.
 */
function floatCategory(float: Float): string {
  if (isForTheNight(float)) return nightAllowance();
  if (/allowance|per diem|posho/i.test(float.notes ?? '')) return driverAllowance();
  return float.floatType === 'advance'
    ? lang('Driver allowance / advance', 'Posho / malipo ya awali')
    : label(float.floatType);
}

/**
 * What an order's total holds beyond labour and parts: 700,000 less 100,000 and 530,000 leaves
 * 70,000. An order with no total recorded would go below zero, so the result stops at 0.
 */
const workshopRest = ({ totalCostAmount = 0, laborCostAmount = 0, partsCostAmount = 0 }: RecordOf<'work_order'>) =>
  Math.max(totalCostAmount - laborCostAmount - partsCostAmount, 0);

export function ledgerRows(scope: ReportScope): LedgerRow[] {
  const rows: LedgerRow[] = [];
  // Every line goes through here, so vehicle, driver, date and reference are found in the same way
  // for each type of record.
  function add(
    list: LedgerList,
    type: DatedType,
    record: object,
    category: string,
    cost: number | undefined,
    words: Partial<LedgerRow> = {},
  ) {
    // Allowances and other expenses without an amount are mere empty form fields and make no line.
    // A trip, a fuel log or a used part is worth showing even at no cost.
    if (!cost && list !== 'trips' && list !== 'fuel' && list !== 'parts') return;
    const whose = {
      date: dayOf(type, record),
      vehicle: scope.plateOf(record),
      driver: scope.driverOf(record).name,
      reference: scope.tripOf(record)?.tripNumber ?? scope.orderOf(record)?.workOrderNumber,
    };
    // `words` comes last, so what a caller gives replaces the values looked up above. That holds
    // for a reference passed as undefined too.
    rows.push({
      key: String(rows.length),
      list,
      category,
      ...whose,
      description: '',
      amount: 0,
      cost: cost ?? 0,
      ...words,
    });
  }

  // Used to add fuel to its trip's cost. Each log also gets a line of its own further down,
  // whether or not it belongs to a trip.
  const fuelByTrip = Map.groupBy(scope.fuelLogs, (log) => log.tripId);
  for (const trip of scope.trips) {
    const route = [trip.origin, trip.destination].filter(Boolean).join(lang(' to ', ' hadi '));
    // A planned trip is listed with its status in place of any money, and the rest of the loop is
    // skipped so that its allowances are not shown as costs.
    if (isPlanned(trip)) {
      add('trips', 'trip', trip, label('trip'), 0, { description: dotted(route, label(trip.status)) });
      continue;
    }
    // A trip with expenses of 200,000 and logs of 150,000 and 50,000 is listed at 400,000.
    const fuelCost = sumBy(fuelByTrip.get(trip.tripId) ?? [], (log) => log.totalCost);
    add('trips', 'trip', trip, label('trip'), tripExpense(trip) + fuelCost, {
      amount: tripEarned(trip),
      description: route,
    });
    const onTheForm = { description: lang('Captured on trip form', 'Imeandikwa kwenye fomu ya safari') };
    add('allowances', 'trip', trip, driverAllowance(), trip.driverAllowanceAmount, onTheForm);
    add('allowances', 'trip', trip, nightAllowance(), trip.nightAllowanceAmount, onTheForm);
    // When the expense has been broken into parts, the allowances already have their lines and
    // just the other expense is added. Otherwise the whole sum goes in as one line, or it would
    // appear nowhere but in the trip's own cost.
    if (tripExpenseParts(trip) > 0)
      add('other', 'trip', trip, lang('Other trip expense', 'Gharama nyingine za safari'), trip.otherTripExpenseAmount);
    else add('other', 'trip', trip, lang('Trip expense total', 'Jumla ya gharama za safari'), tripExpense(trip));
  }
  for (const log of scope.fuelLogs)
    add('fuel', 'fuel_log', log, lang('Fuel', 'Mafuta'), log.totalCost, {
      description: `${log.litres} L ${log.fuelStation ?? ''}`,
    });
  for (const float of scope.driverFloats)
    add('allowances', 'driver_float', float, floatCategory(float), float.amount, {
      description: float.notes || label(float.method),
    });
  for (const part of scope.partsUsage)
    add('parts', 'parts_usage', part, lang('Parts', 'Vipuri'), part.totalCostAmount, {
      description: `${part.quantity} × ${part.itemName}`,
    });
  for (const order of scope.workOrders) {
    const otherParts = scope.otherPartsOf(order);
    // Covers the parts cost of an order that its usage rows do not account for. The check is
    // needed here because `add` keeps parts lines even at zero.
    if (otherParts > 0)
      add('parts', 'work_order', order, lang('Parts', 'Vipuri'), otherParts, { description: order.title });
    add('other', 'work_order', order, lang('Labour', 'Ufundi'), order.laborCostAmount, { description: order.title });
    add('other', 'work_order', order, lang('Workshop other', 'Karakana, nyingine'), workshopRest(order), {
      description: order.title,
    });
  }
  for (const record of scope.maintenanceRecords)
    add('other', 'maintenance', record, label(record.maintenanceType ?? 'maintenance'), record.costAmount, {
      reference: record.issue,
      description: record.vendorName,
    });
  // The category says that the cost is an estimate. It is listed here for information, and
  // `vehicleSummaryRows` does not add it to any cost.
  for (const incident of scope.fleetIncidents)
    add(
      'other',
      'fleet_incident',
      incident,
      dotted(label(incident.incidentType ?? 'fleet_incident'), lang('Estimated cost', 'Makadirio ya gharama')),
      incident.estimatedCostAmount,
      { reference: incident.locationText, description: incident.description },
    );
  for (const tyre of scope.tyreRecords)
    add('other', 'tyre_record', tyre, label('tyres'), tyre.costAmount, {
      reference: [tyre.position, tyre.serialNumber, tyre.brand].filter(Boolean).join(' / '),
    });
  return rows;
}

/**
 * Gives back a lookup, not the groups. An unknown key yields an empty list, so callers can sum
 * without checking first.
 */
function groupedBy<Row>(rows: Row[], keyOf: (row: Row) => string) {
  const groups = Map.groupBy(rows, keyOf);
  return (key: string) => groups.get(key) ?? [];
}

/**
 * Asks for no more than the trips, and is shared with the panels and the screen so that they all
 * leave out the same ones.
 */
export const madeTrips = (scope: Pick<ReportScope, 'trips'>) => scope.trips.filter((trip) => !isPlanned(trip));

export function vehicleSummaryRows(scope: ReportScope) {
  // Groups by the same function that collects the ids below, so every id finds its records. It is
  // passed without its object and so must not rely on `this`.
  const of = <Row extends object>(rows: Row[]) => groupedBy(rows, scope.vehicleIdOf);
  const [trips, fuel, parts, orders, repairs, tyres] = [
    of(madeTrips(scope)),
    of(scope.fuelLogs),
    of(scope.partsUsage),
    of(scope.workOrders),
    of(scope.maintenanceRecords),
    of(scope.tyreRecords),
  ];
  // A vehicle appears if it is registered or if any record points to it, even when all its sums
  // are 0. Incidents and planned trips can bring in a vehicle without adding a cost. Records that
  // lead to no vehicle are dropped, so their costs are in no row.
  const ids = new Set(
    [
      ...scope.vehicles,
      ...scope.trips,
      ...scope.fuelLogs,
      ...scope.partsUsage,
      ...scope.workOrders,
      ...scope.maintenanceRecords,
      ...scope.fleetIncidents,
      ...scope.tyreRecords,
    ]
      .map(scope.vehicleIdOf)
      .filter(Boolean),
  );
  return [...ids]
    .map((id) => {
      // Every field in this object goes into `totalCost`, so a figure that is not a cost belongs
      // outside it. Parts join the usage rows with the rest of each order's parts, and tyres share
      // the last column with the workshop's remainder.
      const costs = {
        tripExpenses: sumBy(trips(id), tripExpense),
        fuelCost: sumBy(fuel(id), (log) => log.totalCost),
        partsCost: sumBy(parts(id), (part) => part.totalCostAmount) + sumBy(orders(id), scope.otherPartsOf),
        labourCost: sumBy(orders(id), (order) => order.laborCostAmount),
        maintenanceCost: sumBy(repairs(id), (record) => record.costAmount),
        otherCost: sumBy(tyres(id), (tyre) => tyre.costAmount) + sumBy(orders(id), workshopRest),
      };
      return {
        vehicleId: id,
        plate: scope.plateOf({ vehicleId: id }),
        revenue: sumBy(trips(id), (trip) => tripEarned(trip)),
        ...costs,
        totalCost: sumBy(Object.values(costs), (cost) => cost),
      };
    })
    .sort((first, second) => second.revenue - first.revenue);
}

export function driverPerformanceRows(scope: ReportScope) {
  // The fixed last key gathers everything without a driver into one row.
  const keyOf = (row: Pick<Float, 'driverEmployeeId' | 'driverName'>) =>
    row.driverEmployeeId || row.driverName || 'unassigned';
  const [trips, floats, events, cards] = [
    groupedBy(madeTrips(scope), keyOf),
    groupedBy(scope.driverFloats, keyOf),
    groupedBy(scope.driverEvents, keyOf),
    groupedBy(scope.driverScorecards, keyOf),
  ];
  // Later entries overwrite earlier ones with the same key, so the name on a trip wins over those
  // on floats, events and scorecards. Planned trips are included, which gives their drivers a row
  // even when its sums are 0.
  const names = new Map(
    [...scope.driverScorecards, ...scope.driverEvents, ...scope.driverFloats, ...scope.trips].map((row) => [
      keyOf(row),
      row.driverName || row.driverEmployeeId,
    ]),
  );
  return [...names]
    .map(([key, name]) => {
      // Night floats are taken out of their own type whatever it is. An advance of 40,000 noted as
      // "lodging" thus counts among the night allowances and not a second time among the
      // allowances.
      const paid = Map.groupBy(floats(key), (float) => (isForTheNight(float) ? 'night' : float.floatType));
      const total = (...kinds: (Float['floatType'] | 'night')[]) =>
        sumBy(
          kinds.flatMap((kind) => paid.get(kind) ?? []),
          (float) => float.amount,
        );
      // Allowances written on the trip are added to those paid as floats. The score is that of the
      // first scorecard in the scope, and undefined for a driver without one.
      return {
        key,
        name: name || lang('Unassigned', 'Hakuna dereva'),
        revenue: sumBy(trips(key), (trip) => tripEarned(trip)),
        distanceKm: sumBy(trips(key), tripDistance),
        allowances: sumBy(trips(key), (trip) => trip.driverAllowanceAmount) + total('advance', 'reconciliation'),
        nightAllowances: sumBy(trips(key), (trip) => trip.nightAllowanceAmount) + total('night'),
        fuelFloats: total('fuel_float'),
        codCollections: total('cod_collection'),
        harshEvents: events(key).filter(({ eventType }) =>
          ['harsh_braking', 'harsh_acceleration', 'speeding'].includes(eventType),
        ).length,
        overallScore: cards(key)[0]?.overallScore,
      };
    })
    .sort((first, second) => second.revenue - first.revenue);
}

/** Kilograms of CO₂e in a litre. A grade that is none of the three counts as diesel. */
function emissionFactor(fuelType = ''): number {
  // Gas is tested first, so a type that names both CNG and petrol gets the factor 2.
  if (/cng|natural gas/i.test(fuelType)) return 2;
  return /petrol|gasoline/i.test(fuelType) ? 2.31 : 2.68;
}

/**
 * The caller supplies the way to find a vehicle, so no records are read from here. The result
 * starts with the largest emitter.
 */
export function carbonRows(
  logs: RecordOf<'fuel_log'>[],
  vehicleOf: (vehicleId: string) => RecordOf<'vehicle'> | undefined,
) {
  return [...Map.groupBy(logs, (log) => log.vehicleId)]
    .map(([vehicleId, own]) => {
      // A vehicle that is not found still counts: its plate is blank and its fuel is taken as
      // diesel. For 100 litres that means 268 kg, against 231 kg for petrol.
      const vehicle = vehicleOf(vehicleId);
      const litres = sumBy(own, (log) => log.litres);
      return { plate: vehicle?.plateNumber ?? '', litres, co2: litres * emissionFactor(vehicle?.fuelType) };
    })
    .sort((first, second) => second.co2 - first.co2);
}
