/*
 * Answers one request with the fleet's money over a period: a summary, a row per vehicle, a row
 * per driver and the records behind them. The dated records are read once into a scope and turned
 * into entries, which are then grouped by plate or by driver and added up. The summary and both
 * sets of rows come from the same entries, while the details are made from the scope itself. Both
 * paths share one rule for a trip's income and one for an order's cost, so their amounts agree.
 */
import * as v from 'valibot';
import { day, optionalText } from '#contract/field-shapes.ts';
import type { FleetReport } from '#contract/fleet/fleet-report.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import { isPlanned, tripDistance, tripExpense, tripExpenseParts, tripIncome } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import {
  costOfRecordedParts,
  type DatedType,
  dayOf,
  type ReportScope,
  reportScope,
} from '#contract/fleet/report-scope.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { groupByName } from '#contract/name-key.ts';
import { vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { validate } from '#server/platform/validate.ts';
import { requireReadable } from './fleet-access.ts';
import { recordsOf } from './fleet-store.ts';
import { listRecords } from './register.ts';
import { withTankCost } from './tank-litres.ts';

/** What one record adds to the figures of its vehicle and its driver. */
interface Entry {
  /**
   * Kept so that the entry can later be put under its vehicle or its driver.
   */
  record: object;
  trips?: number;
  revenue?: number | undefined;
  /**
   * Unlike the optional figures, this one has to be named for every kind of record, even where the
   * record may hold no cost.
   */
  cost: number | undefined;
  litres?: number;
  distance?: number;
}

/** The parts rows count by themselves, so an order adds only the rest of its cost. */
type OwnCost = (order: RecordOf<'work_order'>) => number;

/**
 * Set up once per request with the company's VAT rate, so every trip is counted by the same one.
 */
type Earned = (trip: RecordOf<'trip'>) => number;

/** An incident's cost is an estimate: what its repair costs is recorded as that. */
function entriesOf(scope: ReportScope, ownCost: OwnCost, earned: Earned): Entry[] {
  // A planned trip has earned and cost nothing yet, so it stays out. Each other trip adds 1 to
  // `trips`, which makes the sum a count. Revenue and distance come from trips alone, and litres
  // from fuel logs alone.
  return [
    ...scope.trips
      .filter((trip) => !isPlanned(trip))
      .map((record) => ({
        record,
        trips: 1,
        revenue: earned(record),
        cost: tripExpense(record),
        distance: tripDistance(record),
      })),
    ...scope.fuelLogs.map((record) => ({ record, cost: record.totalCost, litres: record.litres })),
    ...scope.partsUsage.map((record) => ({ record, cost: record.totalCostAmount })),
    ...scope.workOrders.map((record) => ({ record, cost: ownCost(record) })),
    ...[...scope.maintenanceRecords, ...scope.tyreRecords].map((record) => ({ record, cost: record.costAmount })),
  ];
}

function figuresOf(entries: Entry[]) {
  // Entries that lack the field add nothing to its sum.
  const total = (field: Exclude<keyof Entry, 'record'>) => roundMoney(sumBy(entries, (entry) => entry[field]));
  const [grossRevenue, totalExpenses, distanceKm] = [total('revenue'), total('cost'), total('distance')];
  // Worked out from the rounded sums, so the profit shown is exactly the revenue shown less the
  // expenses shown.
  const profit = roundMoney(grossRevenue - totalExpenses);
  // All costs are spread over the distance of the trips, fuel and repairs included: 1,000,000 over
  // 400 km is 2,500 per km. Without any distance the answer is 0, not a division by zero.
  const perKm = (amount: number) => (distanceKm > 0 ? roundMoney(amount / distanceKm) : 0);
  return {
    trips: total('trips'),
    grossRevenue,
    totalExpenses,
    profit,
    fuelLitres: total('litres'),
    distanceKm,
    costPerKm: perKm(totalExpenses),
    profitPerKm: perKm(profit),
  };
}

function detailsOf(scope: ReportScope, ownCost: OwnCost, earned: Earned): FleetReport['details'] {
  // The type is needed because each kind of record has its own way to tell its day.
  const whose = (type: DatedType, record: object) => ({
    date: dayOf(type, record),
    plateNumber: scope.plateOf(record),
    driverName: scope.driverOf(record).name,
  });
  const made = scope.trips.filter((trip) => !isPlanned(trip));
  // Splits a trip's expense into up to three rows; an amount of zero gives none. `trip_expense` is
  // what the parts don't explain, with the other expenses added back: an expense of 500,000 with
  // parts of 450,000 and other expenses of 50,000 leaves 100,000. The source type decides later
  // whether a row is listed under allowances or other expenses.
  const tripCosts = made.flatMap((trip) =>
    Object.entries({
      driver_allowance: trip.driverAllowanceAmount ?? 0,
      night_allowance: trip.nightAllowanceAmount ?? 0,
      trip_expense: tripExpense(trip) - tripExpenseParts(trip) + (trip.otherTripExpenseAmount ?? 0),
    }).flatMap(([sourceType, amount]) =>
      amount ? [{ ...whose('trip', trip), tripNumber: trip.tripNumber, sourceType, amount }] : [],
    ),
  );
  // Tyres without a cost are left out. The rows are used twice below, in `otherExpenses` next to
  // the trip expenses and alone in `otherCosts`.
  const tyres = scope.tyreRecords
    .filter((tyre) => tyre.costAmount)
    .map((tyre) => ({
      ...whose('tyre_record', tyre),
      sourceId: tyre.tyreId,
      sourceType: 'tyre',
      amount: tyre.costAmount,
    }));
  // Planned trips are listed here although the figures skip them, so this list can be longer than
  // the number of trips in the summary. Incidents show their estimate, which is in none of the
  // totals.
  return {
    trips: scope.trips.map((trip) => ({
      ...whose('trip', trip),
      tripNumber: trip.tripNumber,
      customerName: trip.customerName,
      origin: trip.origin,
      destination: trip.destination,
      status: trip.status,
      distanceKm: tripDistance(trip),
      revenue: earned(trip),
      expenseAmount: tripExpense(trip),
      tripId: trip.tripId,
    })),
    fuel: scope.fuelLogs.map((log) => ({
      ...whose('fuel_log', log),
      description: log.fuelStation,
      litres: log.litres,
      totalCost: log.totalCost ?? 0,
      fuelLogId: log.fuelLogId,
    })),
    parts: scope.partsUsage.map((part) => ({
      ...whose('parts_usage', part),
      itemName: part.itemName,
      quantity: part.quantity,
      totalCostAmount: part.totalCostAmount,
      partsUsageId: part.partsUsageId,
    })),
    maintenance: scope.maintenanceRecords.map((record) => ({
      ...whose('maintenance', record),
      issue: record.issue,
      vendorName: record.vendorName,
      status: record.status,
      costAmount: record.costAmount ?? 0,
      maintenanceId: record.maintenanceId,
    })),
    workOrders: scope.workOrders.map((order) => ({
      ...whose('work_order', order),
      workOrderNumber: order.workOrderNumber,
      title: order.title,
      status: order.status,
      totalCostAmount: ownCost(order),
      workOrderId: order.workOrderId,
    })),
    incidents: scope.fleetIncidents.map((incident) => ({
      ...whose('fleet_incident', incident),
      description: incident.description,
      status: incident.status,
      estimatedCostAmount: incident.estimatedCostAmount ?? 0,
      incidentId: incident.incidentId,
    })),
    driverAllowances: tripCosts.filter(({ sourceType }) => sourceType !== 'trip_expense'),
    otherExpenses: [...tripCosts.filter(({ sourceType }) => sourceType === 'trip_expense'), ...tyres],
    // A trip's own costs are already in its row.
    otherCosts: tyres,
  };
}

/**
 * Both days must be given, while vehicle and driver may be left out. The location is not among the
 * filters; it is read from the query where the records are listed.
 */
const filtersInput = v.object({ from: day, to: day, vehicleId: optionalText, driver: optionalText });

export const fleetReportArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    serve('GET /tarvolt360/reports/fleet-financial', { permission: fleetRoles.right('reports.view') }, (context) => {
      // The right to view reports is not enough by itself: the caller must be able to read fuel
      // logs as well, and that is settled before any record is read.
      requireReadable(context, 'fuel_log');
      const filters = validate(filtersInput, context.query);
      const scope = reportScope((type) => listRecords(context, type, context.query.locationId), filters);
      // Has to come before the entries and the details, since both take their fuel costs from the
      // scope.
      scope.fuelLogs = withTankCost(context, scope.fuelLogs);
      // Takes the parts of all days and not just those in the scope, because an order within the
      // period may have parts recorded outside it.
      const recordedParts = costOfRecordedParts(recordsOf('parts_usage').list(context));
      // An order of 300,000 with 120,000 in recorded parts adds 180,000. Adding its full cost
      // would count the parts twice, as they are entries too.
      const ownCost: OwnCost = (order) => roundMoney((order.totalCostAmount ?? 0) - recordedParts(order));
      const vatRate = vatRateOf(context);
      const earned: Earned = (trip) => tripIncome(trip, vatRate);
      const entries = entriesOf(scope, ownCost, earned);
      // Records without a plate or a driver are gathered under one name instead of being dropped,
      // so the rows still add up to the summary.
      const groups = (nameOf: (record: object) => string) =>
        groupByName(entries, ({ record }) => nameOf(record) || 'Unassigned');
      // The highest profit comes first and losses come last.
      const byProfit = (first: { profit: number }, second: { profit: number }) => second.profit - first.profit;
      // Each group goes through the same `figuresOf` as the summary. For a driver, the vehicles
      // are counted through a set, so one that was driven on five trips counts once.
      return {
        filters,
        summary: figuresOf(entries),
        vehicleRows: groups(scope.plateOf)
          .map(([plateNumber, own]) => ({ plateNumber, ...figuresOf(own) }))
          .sort(byProfit),
        driverRows: groups((record) => scope.driverOf(record).name)
          .map(([driverName, own]) => ({
            driverName,
            vehicleCount: new Set(own.map(({ record }) => scope.vehicleIdOf(record))).size,
            ...figuresOf(own),
          }))
          .sort(byProfit),
        details: detailsOf(scope, ownCost, earned),
      };
    }),
  ],
});
