/*
 * Builds the Excel export of the fleet report. It reloads the report, the records in scope and the
 * mode's settings, then gathers the filters, settings and vehicles into one list of rows and
 * passes that with the report to the sheet builder. Progress, success and failure are all told
 * through toasts, so the returned promise carries no result.
 */
import type { FleetReport, ReportRow } from '#contract/fleet/fleet-report.ts';
import type { ReportScope } from '#contract/fleet/report-scope.ts';
import { saveWorkbook } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import type { Joined } from '#core/requests/joined.ts';
import { failureText } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { branchOnPaper } from '#features/branch-select.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { label } from '../../register/display.ts';
import { currentLocationId, modeSettings, vehiclePlate } from '../../register/records.ts';
import { type ReportFilters, resolveFleetReportRange } from './report-range.ts';
import { fleetSheets } from './workbook-sheets.ts';

function settingsAndVehicles(filters: ReportFilters, vehicles: ReportScope['vehicles']): ReportRow[] {
  const { from, to } = resolveFleetReportRange(filters);
  // An empty filter is written out as "All ...", so the sheet states what was covered. The
  // location is read with peek, which takes the value without subscribing to it.
  const scope = {
    'Generated at': new Date().toISOString(),
    Period: label(filters.period),
    From: from,
    To: to,
    'Vehicle filter': vehiclePlate(filters.vehicleId) || 'All vehicles',
    'Driver filter': filters.driver || 'All drivers',
    Branch: branchOnPaper() || 'All branches',
    'Location filter': currentLocationId.peek() || 'All locations',
  };
  const settings = modeSettings.fleet.data?.settings ?? {};
  // One list holds three kinds of row, told apart by RowType. Settings are sorted by name, so
  // their order stays the same from one export to the next.
  return [
    ...Object.entries(scope).map(([Name, Value]) => ({ RowType: 'Report setting', Name, Value })),
    ...Object.keys(settings)
      .sort()
      .map((Name) => ({ RowType: 'Fleet setting', Name, Value: settings[Name] })),
    ...vehicles.map((vehicle) => ({
      RowType: 'Vehicle',
      VehicleId: vehicle.vehicleId,
      PlateNumber: vehicle.plateNumber,
      Make: vehicle.make,
      Model: vehicle.model,
      Year: vehicle.year?.toString(),
      VehicleType: vehicle.vehicleType,
      Status: vehicle.status,
      CurrentDriver: vehicle.currentDriverName || vehicle.currentDriverEmployeeId,
      DailyRate: vehicle.dailyRate ?? 0,
      OwnershipType: vehicle.ownershipType,
      BranchId: vehicle.branchId,
      LocationId: vehicle.locationId,
    })),
  ];
}

export async function exportFleetWorkbook(
  report: Resource<FleetReport>,
  scope: Joined<ReportScope>,
  filters: ReportFilters,
): Promise<void> {
  toast(lang('Preparing Tarvolt Excel export...', 'Inaandaa faili la Excel la Tarvolt...'), 'info');
  // Loads all three side by side. The outcome for the settings isn't kept, because
  // settingsAndVehicles reads them from modeSettings later; that is why the wait has to come
  // before the rows are built.
  const [fresh, records] = await Promise.all([report.reload(), scope.load(), modeSettings.fleet.load()]);
  // A failed load ends the export before any file is written. If both fail, only the report's
  // message appears.
  if (!fresh.ok) return toast(failureText(fresh), 'error');
  if (!records.ok) return toast(failureText(records), 'error');
  const { from, to } = resolveFleetReportRange(filters);
  // The file name prefers the range the report came back with, under either pair of names, and
  // falls back to the range worked out from the filters. With only startDate given, that becomes
  // the first date.
  const applied = fresh.data.filters ?? {};
  const name = `Tarvolt360_${applied.from ?? applied.startDate ?? from}_to_${applied.to ?? applied.endDate ?? to}.xlsx`;
  try {
    await saveWorkbook(name, fleetSheets(fresh.data, settingsAndVehicles(filters, records.data.vehicles)));
    toast(lang('Excel export ready.', 'Faili la Excel liko tayari.'));
  } catch {
    toast(
      lang('The Excel writer could not be loaded. Try again.', 'Programu ya Excel imeshindwa kupakia. Jaribu tena.'),
      'error',
    );
  }
}
