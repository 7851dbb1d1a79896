/**
 * Describes the fleet report's query and its reply, whose sections are all optional and whose rows
 * are open maps of unknown values. A reader must narrow each value before using it and treat an
 * absent section or detail list as possible.
 */
export type ReportRow = Record<string, unknown>;

/**
 * The range is required under both pairs of names, `from` with `to` and `startDate` with
 * `endDate`, so a caller fills in all four.
 */
export interface ReportQuery {
  period: string;
  referenceDate: string;
  from: string;
  to: string;
  startDate: string;
  endDate: string;
  vehicleId?: string | undefined;
  driver?: string | undefined;
  driverEmployeeId?: string | undefined;
}

type DetailList =
  | 'vehicles'
  | 'trips'
  | 'fuel'
  | 'driverAllowances'
  | 'driverWages'
  | 'parts'
  | 'maintenance'
  | 'workOrders'
  | 'incidents'
  | 'otherExpenses'
  | 'otherCosts';

/** The rows keep whatever fields the server gives them: they become the columns of the workbook. */
export interface FleetReport {
  summary?: ReportRow;
  vehicleRows?: ReportRow[];
  byVehicle?: ReportRow[];
  driverRows?: ReportRow[];
  byDriver?: ReportRow[];
  details?: Partial<Record<DetailList, ReportRow[]>>;
  filters?: { from?: string; to?: string; startDate?: string; endDate?: string };
}
