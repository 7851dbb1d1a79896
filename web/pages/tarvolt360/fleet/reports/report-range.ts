/*
 * Turns the report's filters into a first and last day, and those into the server's query. Days
 * are texts in year-month-day order, which is why they can be sliced and compared as they are.
 */
import { addDays, endOfMonth, startOfMonth, startOfWeek, today } from '#contract/calendar-day.ts';
import type { ReportQuery } from '#contract/fleet/fleet-report.ts';

export interface ReportFilters {
  period: string;
  /** Empty while another date is being typed. */
  referenceDate?: string;
  startDate: string;
  endDate: string;
  vehicleId: string;
  driver: string;
}

export const NO_FILTERS: ReportFilters = {
  period: 'month',
  startDate: '',
  endDate: '',
  vehicleId: '',
  driver: '',
};

export function resolveFleetReportRange({ period, referenceDate, startDate, endDate }: ReportFilters): {
  from: string;
  to: string;
} {
  // Empty texts fall through as missing ones do, so a cleared date moves on to the next choice and
  // at last to today.
  const anchor = referenceDate || startDate || today();
  if (period === 'day') return { from: anchor, to: anchor };
  if (period === 'week') return { from: startOfWeek(anchor), to: addDays(startOfWeek(anchor), 6) };
  if (period === 'year') return { from: `${anchor.slice(0, 4)}-01-01`, to: `${anchor.slice(0, 4)}-12-31` };
  // Any unknown period counts as a month.
  if (period !== 'custom') return { from: startOfMonth(anchor), to: endOfMonth(anchor) };
  const start = startDate || today();
  const end = endDate || start;
  // Days given in reverse are swapped, so `from` is never after `to`.
  return start <= end ? { from: start, to: end } : { from: end, to: start };
}

/**
 * The range goes out under both pairs of names. An empty vehicle or driver is left out of the
 * query altogether.
 */
export function reportQuery(filters: ReportFilters): ReportQuery {
  const { period, referenceDate, vehicleId, driver } = filters;
  const { from, to } = resolveFleetReportRange(filters);
  return {
    period,
    referenceDate: referenceDate || from,
    from,
    to,
    startDate: from,
    endDate: to,
    ...(vehicleId && { vehicleId }),
    ...(driver && { driver, driverEmployeeId: driver }),
  };
}
