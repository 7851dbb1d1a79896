/*
 * Shows a fleet's finances for a chosen period, vehicle and driver, and offers them as an Excel
 * workbook. Two sources answer the same filters: a report fetched from the server, and a scope
 * worked out here from the fleet's own records. The controls write to one shared signal, and the
 * query, the scope and the line under the title are all derived from it, so they move together.
 * The summary cards and performance tables read the report, while the panel at the foot of each
 * tab reads the scope. Each source loads by itself, so one half can appear before the other.
 */
import { signal } from '@preact/signals';
import { FileSpreadsheet } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { FleetReport, ReportRow } from '#contract/fleet/fleet-report.ts';
import { numberIn } from '#contract/fleet/record-types.ts';
import { REPORTED_TYPES, reportScope } from '#contract/fleet/report-scope.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { label, optionsOf } from '../../register/display.ts';
import { Kpis } from '../../register/panels.tsx';
import { currentLocationId, fleetData, fromRecords, rowsOf } from '../../register/records.ts';
import { AllModes } from './all-modes.tsx';
import { NO_FILTERS, type ReportFilters, reportQuery, resolveFleetReportRange } from './report-range.ts';
import { CarbonReport, DriverCash, Ledger, VehicleCosts } from './scope-panels.tsx';
import { madeTrips } from './scope-rows.ts';
import { driverIn, driverRowsOf, plateIn, revenueIn, vehicleRowsOf } from './workbook-sheets.ts';
import './fleet-report.css';

/**
 * Held outside the component, so the choice outlasts a visit to another screen. Handlers replace
 * the whole object instead of changing it in place, because a signal notifies its readers on a new
 * value, not on a mutation.
 */
const filters = signal(NO_FILTERS);

/**
 * The range is resolved by the same function that `reportQuery` uses, so the records cover the
 * same days as the server's figures.
 */
const scope = fromRecords(REPORTED_TYPES, () =>
  reportScope(rowsOf, { ...filters.value, ...resolveFleetReportRange(filters.value) }),
);

/**
 * The choices come from the records before any filter is applied, so picking one driver or a short
 * period does not shrink the list. The types named here are the ones the callback reads.
 */
const driverOptions = fromRecords(['trip', 'driver_float', 'driver_scorecard', 'vehicle'], () => {
  const current = rowsOf('vehicle').map((vehicle) => ({
    driverEmployeeId: vehicle.currentDriverEmployeeId,
    driverName: vehicle.currentDriverName,
  }));
  // Rows are grouped by employee id, or by name where there is no id. Trips come first in the
  // list, so a driver's label is taken from a trip when there is one.
  const known = Map.groupBy(
    [...rowsOf('trip'), ...rowsOf('driver_float'), ...rowsOf('driver_scorecard'), ...current],
    (row) => row.driverEmployeeId || row.driverName,
  );
  // Rows with neither id nor name share an empty key, and are dropped here. A driver whose first
  // row has no name is listed by id.
  return [...known]
    .flatMap(([value, [first]]) => (value ? [{ value, label: first?.driverName || value }] : []))
    .sort((first, second) => first.label.localeCompare(second.label));
});

function Controls() {
  const { period, referenceDate, startDate, endDate, vehicleId, driver } = filters.value;
  const { from, to } = resolveFleetReportRange(filters.value);
  // Takes the field first and gives back the change handler for it. It suits the fields that need
  // nothing else changed; the period and the two end days have handlers of their own.
  const setter = (key: keyof ReportFilters) => (value: string) =>
    void (filters.value = { ...filters.value, [key]: value });
  // A period of one's own begins as the one that was shown. Another first or last day makes one.
  const shown = period === 'custom' ? { startDate, endDate } : { startDate: from, endDate: to };
  // Moving to `custom` copies the visible range into the two days: a month showing June 2025
  // becomes 2025-06-01 to 2025-06-30. Moving away keeps those days in the filters, where the first
  // still serves as the anchor if no reference date is set.
  const choosePeriod = (next: string) =>
    void (filters.value = { ...filters.value, ...(next === 'custom' && shown), period: next });
  // The order of the spreads matters: `shown` fills both days, then the edited one overrides its
  // own. With June 2025 on screen, choosing 10 June as the first day gives a custom period from
  // 2025-06-10 to 2025-06-30.
  const ownDay = (key: 'startDate' | 'endDate') => (value: string) =>
    void (filters.value = { ...filters.value, ...shown, period: 'custom', [key]: value });
  // A vehicle without a current driver is listed by its plate alone, with no dangling dash.
  const vehicles = rowsOf('vehicle').map((vehicle) => ({
    value: vehicle.vehicleId,
    label: [vehicle.plateNumber, vehicle.currentDriverName].filter(Boolean).join(' - '),
  }));
  return (
    <Card class="fleet-report-filters">
      <FormGrid columns={4}>
        <SelectField<string>
          label={WORDS.period()}
          value={period}
          options={optionsOf(['day', 'week', 'month', 'year', 'custom'])}
          onChange={choosePeriod}
        />
        <DateField
          key="from"
          label={lang('From', 'Kuanzia')}
          value={period === 'custom' ? startDate : from}
          onChange={ownDay('startDate')}
        />
        <DateField
          key="to"
          label={lang('To', 'Hadi')}
          value={period === 'custom' ? endDate : to}
          onChange={ownDay('endDate')}
        />
        {period !== 'custom' && (
          <DateField
            label={lang('Anchor date', 'Tarehe ya marejeo')}
            value={referenceDate ?? from}
            onChange={setter('referenceDate')}
          />
        )}
        <SelectField<string>
          label={label('vehicle')}
          value={vehicleId}
          options={[{ value: '', label: lang('All vehicles', 'Magari yote') }, ...vehicles]}
          onChange={setter('vehicleId')}
        />
        <SelectField<string>
          label={label('driver')}
          value={driver}
          options={[{ value: '', label: lang('All drivers', 'Madereva wote') }, ...(driverOptions.data ?? [])]}
          onChange={setter('driver')}
        />
      </FormGrid>
    </Card>
  );
}

/**
 * Gives the days alone until the scope has loaded, so the title never shows counts of zero for
 * records that are still on their way.
 */
function scopeLine(): string {
  const { from, to } = resolveFleetReportRange(filters.value);
  const days = [from, to].map((day) => formatCalendarDate(day)).join(lang(' to ', ' hadi '));
  if (!scope.data) return days;
  // Planned trips are left out of the count, as they are from the totals in the panels.
  const [trips, logs, parts] = [madeTrips(scope.data).length, scope.data.fuelLogs.length, scope.data.partsUsage.length];
  return lang(
    `${days} - ${counted(trips, 'trip')}, ${counted(logs, 'fuel log')}, ${counted(parts, 'parts row')}`,
    `${days} - safari ${trips}, rekodi za mafuta ${logs}, vipuri ${parts}`,
  );
}

/** Nothing where no kilometre was driven. */
const costPerKm = (figures: object): number | undefined =>
  numberIn(figures, 'costPerKm') || (numberIn(figures, 'distanceKm') > 0 ? 0 : undefined);

/**
 * The report itself is spread into the props, and a reply without a summary counts as an empty
 * one. `money` gives undefined for a missing key but a formatted zero for a real 0, which is what
 * lets revenue fall back from `grossRevenue` to `revenue` only when the first is absent.
 */
function Summary({ summary = {} }: FleetReport) {
  const money = (key: string) => (key in summary ? formatMoney(numberIn(summary, key)) : undefined);
  return (
    <Kpis
      cards={[
        { label: lang('Revenue', 'Mapato'), value: money('grossRevenue') ?? money('revenue'), tone: 'success' },
        { label: lang('Expenses', 'Matumizi'), value: money('totalExpenses'), tone: 'danger' },
        { label: lang('Profit', 'Faida'), value: money('profit'), tone: 'highlight' },
        {
          label: lang('Cost / km', 'Gharama / km'),
          value: costPerKm(summary) === undefined ? undefined : money('costPerKm'),
          caption: `${formatNumber(numberIn(summary, 'distanceKm'))} km`,
        },
      ]}
    />
  );
}

/**
 * One table serves both vehicles and drivers; the caller supplies the wording and the way to name
 * a row. Cost per km is a rate, so it is the one figure without a total.
 */
function Performance({
  heading,
  rows,
  header,
  nameOf,
}: {
  heading: string;
  rows: ReportRow[];
  header: string;
  /**
   * Used for the row's key as well as its name, so it should give a different text for each row.
   */
  nameOf: (row: ReportRow) => string;
}) {
  const figure = (key: string) => (row: ReportRow) => numberIn(row, key);
  // The reply's English word is translated for display only. The row key keeps the raw word, so it
  // does not change with the language.
  const shownName = (row: ReportRow) =>
    nameOf(row) === 'Unassigned' ? lang('Unassigned', 'Haijapangiwa') : nameOf(row);
  return (
    <RecordList<ReportRow>
      heading={heading}
      source={rows}
      rowKey={nameOf}
      empty={lang('No rows in selected report scope', 'Hakuna rekodi katika kipindi hiki')}
      emptyAction={false}
      columns={[
        textColumn(header, shownName, { strong: true, nowrap: true }),
        numberColumn(lang('Trips', 'Safari'), figure('trips'), { total: true }),
        amountColumn(lang('Revenue', 'Mapato'), revenueIn, { total: true }),
        amountColumn(lang('Expenses', 'Matumizi'), figure('totalExpenses'), { total: true }),
        amountColumn(lang('Profit', 'Faida'), figure('profit'), {
          total: true,
          // A loss of 500 gives `danger`; a profit of 0 or more gives false, which sets no tone.
          tone: (row) => numberIn(row, 'profit') < 0 && 'danger',
        }),
        numberColumn(lang('Litres', 'Lita'), figure('fuelLitres'), { total: true }),
        amountColumn(lang('Cost / km', 'Gharama / km'), costPerKm),
      ]}
    />
  );
}

/**
 * The keys are also the type of the selected tab. A new panel needs an entry here and an option in
 * the tabs below, and must accept a `scope`.
 */
const SCOPE_PANELS = {
  vehicles: VehicleCosts,
  drivers: DriverCash,
  details: Ledger,
  carbon: CarbonReport,
  modes: AllModes,
};

/**
 * Reading the signals while rendering subscribes the screen to them, so a new filter or location
 * renders it again with a new query.
 */
export function View() {
  const [tab, setTab] = useState<keyof typeof SCOPE_PANELS>('vehicles');
  // No chosen location becomes undefined instead of an empty text.
  const query = { ...reportQuery(filters.value), locationId: currentLocationId.value || undefined };
  const report = fleetData.useResource('GET /tarvolt360/reports/fleet-financial', { query });
  const state = report.state.value;
  const title = lang('Fleet financial report', 'Ripoti ya fedha za magari');
  // A refusal for lack of rights replaces the whole screen, filters and export included. Any other
  // failure goes on to `Loaded` with the report. The return stands after the hooks, which must run
  // in the same order on every render.
  if (state.status === 'failed' && state.failure.status === 403) {
    return (
      <Screen title={title}>
        <EmptyState>
          {lang('This report is not available to your role.', 'Jukumu lako haliruhusu kuona ripoti hii.')}
        </EmptyState>
      </Screen>
    );
  }
  // The capital letter is needed: JSX would take a lowercase name for an HTML element.
  const Panel = SCOPE_PANELS[tab];
  // The export code is loaded when an export is first run, not with the screen. The filters are
  // read after that loading, at the moment the workbook is made.
  const exportWorkbook = async () =>
    (await import('./export-workbook.ts')).exportFleetWorkbook(report, scope, filters.value);
  // The vehicle and driver tabs show a table from the report above their scope panel. The other
  // three have the scope panel alone, so they do not depend on the report's data.
  return (
    <Screen
      title={title}
      description={scopeLine()}
      moreActions={[{ label: lang('Export Excel', 'Hamisha Excel'), icon: FileSpreadsheet, run: exportWorkbook }]}
    >
      <Controls />
      <Loaded resource={report}>{(figures) => <Summary {...figures} />}</Loaded>
      <Tabs
        label={title}
        value={tab}
        onChange={setTab}
        options={[
          { value: 'vehicles', label: lang('Vehicles', 'Magari') },
          { value: 'drivers', label: lang('Drivers', 'Madereva') },
          { value: 'details', label: lang('Details', 'Mchanganuo') },
          { value: 'carbon', label: lang('Carbon', 'Kaboni') },
          { value: 'modes', label: lang('All modes', 'Hali zote') },
        ]}
      />
      {report.data && tab === 'vehicles' && (
        <Performance
          heading={lang('Vehicle performance', 'Utendaji wa magari')}
          rows={vehicleRowsOf(report.data)}
          header={label('vehicle')}
          nameOf={plateIn}
        />
      )}
      {report.data && tab === 'drivers' && (
        <Performance
          heading={lang('Driver performance', 'Utendaji wa madereva')}
          rows={driverRowsOf(report.data)}
          header={label('driver')}
          nameOf={driverIn}
        />
      )}
      <Loaded resource={scope}>{(records) => <Panel scope={records} />}</Loaded>
    </Screen>
  );
}
