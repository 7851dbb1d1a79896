/*
 * Lays the report out as the sheets of an Excel workbook, as plain cells with widths and number
 * formats. `fleetSheets` picks the rows for each sheet and `sheetOf` turns any list of rows into a
 * grid, with the property names as column headings. What gets totalled and how it is formatted is
 * judged from those headings alone, so renaming a property can change a sheet's sums. The helpers
 * that read vehicle, driver and revenue from a row also serve the tables on screen.
 */
import type { Sheet } from '#contract/files/workbook.ts';
import type { FleetReport, ReportRow } from '#contract/fleet/fleet-report.ts';
import { firstTextIn, numberIn, textIn } from '#contract/fleet/record-types.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { clamp } from '#contract/numbers.ts';
import { humanDisplay, label } from '../../register/display.ts';

/**
 * Matches a fragment anywhere in a heading, in any case. It takes in rates as well, which
 * `isRatio` removes again, and headings such as `tripNumber`, which do no harm while their cells
 * are text.
 */
const SUMMED =
  /amount|cost|revenue|expense|profit|litres|liter|quantity|qty|distance|collections|wage|allowance|total|maintenance|labour|labor|parts|fuel|trip|km|rate|margin|utilization|compliance|incident|downtime/i;
const TWO_DECIMALS = /rate|percent|margin|utilization|compliance/i;
/** Adding up costs per km, or percentages, gives a figure that means nothing. */
const RATIO = /[a-z]Per[A-Z]|rate|percent|utilization|compliance|^unit|^avg|^average/;
/**
 * These sheets mix unlike figures in one column, or list settings, so a sum would mean nothing.
 */
const WITHOUT_TOTALS = new Set(['Dashboard', 'Summary', 'Settings Vehicles']);

/**
 * Reduces any value to a text or a number. NaN and infinity become blank, lists are joined with
 * commas, and objects are written as JSON.
 */
function cleanCell(value: unknown): string | number {
  if (typeof value === 'number') return Number.isFinite(value) ? value : '';
  if (Array.isArray(value)) return value.map(cleanCell).join(', ');
  // Embedded file data is replaced by its display text. Other text is cut at 32,000 characters,
  // since an Excel cell holds at most 32,767.
  if (typeof value === 'string') return value.startsWith('data:') ? humanDisplay(value) : value.slice(0, 32_000);
  return value === null || value === undefined ? '' : JSON.stringify(value);
}

/**
 * Both forms are needed: `costPerKm` is recognised by its capitals, while `DailyRate` matches only
 * in lowercase.
 */
const isRatio = (header: string) => RATIO.test(header) || RATIO.test(header.toLowerCase());

export function sheetOf(name: string, given: readonly ReportRow[] = []): Sheet {
  // An empty list still makes a sheet, with one note in it, so the workbook has the same sheets
  // whatever the period holds.
  const records = given.length > 0 ? given : [{ Note: 'No rows in selected report scope' }];
  // Rows may have different fields. The columns are all of them in order of first appearance, and
  // a row lacking one gets a blank cell.
  const headers = [...new Set(records.flatMap((record) => Object.keys(record)))];
  const rows = records.map((record) => headers.map((header) => cleanCell(record[header])));
  const totals = headers.map((header, column) => {
    // Text cells are passed over, so a column with some blanks is still totalled from its numbers.
    const numbers = rows.map((row) => row[column]).filter((cell) => typeof cell === 'number');
    return SUMMED.test(header) && !isRatio(header) && numbers.length > 0
      ? roundMoney(sumBy(numbers, (cell) => cell))
      : '';
  });
  // A single record needs no total. The word takes the place of the first column's sum, so that
  // column is never totalled, even if it holds numbers.
  if (!WITHOUT_TOTALS.has(name) && rows.length > 1 && totals.some((total) => total !== ''))
    rows.push(['Total', ...totals.slice(1)]);
  const all = [headers, ...rows];
  // A column is as wide as its longest text plus 2, kept between 10 and 34: a longest text of 20
  // gives 22, one of 3 gives 10 and one of 50 gives 34.
  return {
    name,
    rows: all,
    autoFilter: true,
    columnWidths: headers.map((_header, column) =>
      clamp(all.reduce((widest, row) => Math.max(widest, String(row[column]).length), 0) + 2, 10, 34),
    ),
    numberFormats: headers.map((header) => (TWO_DECIMALS.test(header) ? '0.00' : '#,##0')),
  };
}

/**
 * Only a missing list falls back to the other name; an empty one is taken as the answer.
 */
export const vehicleRowsOf = (report: FleetReport) => report.vehicleRows ?? report.byVehicle ?? [];
export const driverRowsOf = (report: FleetReport) => report.driverRows ?? report.byDriver ?? [];
export const plateIn = (row: ReportRow) => firstTextIn(row, 'plateNumber', 'vehicleNumber', 'vehicleId');
export const driverIn = (row: ReportRow) => firstTextIn(row, 'driverName', 'driverEmployeeId');
export const revenueIn = (row: ReportRow) => Number(firstTextIn(row, 'grossRevenue', 'revenue'));

const summaryRows = ({ summary = {} }: FleetReport) =>
  Object.entries(summary).map(([key, Value]) => ({ Metric: label(key), Value }));

/**
 * The three sections have different fields and share one sheet, where `sheetOf` leaves blank what
 * a section lacks. The rank is the position in the reply, as nothing is sorted here, and each list
 * stops after ten.
 */
function dashboardRows(report: FleetReport): ReportRow[] {
  const figures = (row: ReportRow) => ({
    Revenue: revenueIn(row),
    Expenses: numberIn(row, 'totalExpenses'),
    Profit: numberIn(row, 'profit'),
    FuelLitres: numberIn(row, 'fuelLitres'),
    CostPerKm: numberIn(row, 'costPerKm'),
    ProfitPerKm: numberIn(row, 'profitPerKm'),
  });
  return [
    ...summaryRows(report).map(({ Metric, Value }) => ({ Section: 'Summary', Name: Metric, Value })),
    ...vehicleRowsOf(report)
      .slice(0, 10)
      .map((row, index) => ({
        Section: 'Top vehicles',
        Rank: index + 1,
        Name: plateIn(row),
        Trips: numberIn(row, 'trips'),
        ...figures(row),
      })),
    ...driverRowsOf(report)
      .slice(0, 10)
      .map((row, index) => ({
        Section: 'Top drivers',
        Rank: index + 1,
        Name: driverIn(row) || 'Unassigned',
        Trips: numberIn(row, 'trips'),
        Vehicles: numberIn(row, 'vehicleCount'),
        ...figures(row),
      })),
  ];
}

/**
 * Tried in this order, after a trip or work order number for the reference and after the trip's id
 * for the source.
 */
const IDENTITIES = ['sourceId', 'fuelLogId', 'partsUsageId', 'maintenanceId', 'workOrderId', 'incidentId'];

/** What an incident may cost is an estimate, and stands apart from the costs. */
function detailRows(Category: string, rows: ReportRow[] | undefined, costField: string): ReportRow[] {
  // Revenue is taken for trips alone. An incident estimated at 800,000 gets a cost of 0 and the
  // 800,000 under `EstimatedCost`, a column that exists only when there are incidents.
  return (rows ?? []).map((row) => ({
    Category,
    Date: textIn(row, 'date'),
    Reference: firstTextIn(row, 'tripNumber', 'workOrderNumber', ...IDENTITIES),
    Vehicle: plateIn(row),
    Driver: driverIn(row),
    Description:
      firstTextIn(row, 'description', 'issue', 'title', 'itemName') ||
      [textIn(row, 'origin'), textIn(row, 'destination')].filter(Boolean).join(' to '),
    Amount: Category === 'Trip' ? numberIn(row, 'revenue') : 0,
    Cost: Category === 'Incident' ? 0 : numberIn(row, costField),
    Status: firstTextIn(row, 'status', 'sourceType'),
    SourceId: firstTextIn(row, 'tripId', ...IDENTITIES),
    ...(Category === 'Incident' && { EstimatedCost: numberIn(row, costField) }),
  }));
}

/** `ownVehicleRows` stand in where the reply lists no vehicles. */
export function fleetSheets(report: FleetReport, ownVehicleRows: ReportRow[]): Sheet[] {
  const { details = {} } = report;
  const { otherCosts = [] } = details;
  // Split the one list of other costs by its source type when the reply has no separate lists for
  // allowances, wages and expenses. A separate list that is present but empty is used as it is.
  const costsOf = (...types: string[]) => otherCosts.filter((row) => types.includes(textIn(row, 'sourceType')));
  const costsBesides = (...types: string[]) => otherCosts.filter((row) => !types.includes(textIn(row, 'sourceType')));
  // The order here is the order of the sheets. The last sheet takes the other costs without
  // `vehicle_expense`, while `Other Expenses` keeps those and leaves out allowances and wages. For
  // the vehicles an empty list also gives way to `ownVehicleRows`.
  return [
    sheetOf('Settings Vehicles', details.vehicles?.length ? details.vehicles : ownVehicleRows),
    sheetOf('Dashboard', dashboardRows(report)),
    sheetOf('Summary', summaryRows(report)),
    sheetOf('Vehicle Performance', vehicleRowsOf(report)),
    sheetOf('Driver Performance', driverRowsOf(report)),
    sheetOf('Trips', details.trips),
    sheetOf('Fuel', details.fuel),
    sheetOf('Driver Allowances', details.driverAllowances ?? costsOf('driver_allowance', 'night_allowance')),
    sheetOf('Driver Wages', details.driverWages ?? costsOf('driver_wage')),
    sheetOf('Parts', details.parts),
    sheetOf('Maintenance', details.maintenance),
    sheetOf('Work Orders', details.workOrders),
    sheetOf('Incidents', details.incidents),
    sheetOf(
      'Other Expenses',
      details.otherExpenses ?? costsBesides('driver_allowance', 'night_allowance', 'driver_wage'),
    ),
    sheetOf('Details', [
      ...detailRows('Trip', details.trips, 'expenseAmount'),
      ...detailRows('Fuel', details.fuel, 'totalCost'),
      ...detailRows('Parts', details.parts, 'totalCostAmount'),
      ...detailRows('Maintenance', details.maintenance, 'costAmount'),
      ...detailRows('Work order', details.workOrders, 'totalCostAmount'),
      ...detailRows('Incident', details.incidents, 'estimatedCostAmount'),
      ...detailRows('Other cost', costsBesides('vehicle_expense'), 'amount'),
    ]),
  ];
}
