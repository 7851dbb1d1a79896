/*
 * Shows one report on the workspace, with filters above it and ways to take it out as Excel, CSV
 * or print. The choices live in one shared signal; a change to it renders the screen again, which
 * rebuilds the report from the workspace and those choices. Metrics, table and exports are all fed
 * by that same report, so they agree with each other. The code that writes files and pages is
 * loaded when one of those actions is run.
 */
import { signal } from '@preact/signals';
import { FileSpreadsheet, FileText, Printer } from 'lucide-preact';
import { PAYMENT_STATUSES } from '#contract/solvane/guest.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Toolbar } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { workspace as workspaceResource } from '../event-data.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS, fitPhone, methodOptions, statusGroups } from '../words.ts';
import { buildSolvaneReport, type ReportFilters, reportTypes } from './build-report.ts';

/**
 * Kept outside the components, so the choices are still there when somebody leaves the screen and
 * comes back. An empty status or method is the choice that narrows nothing, as the first option of
 * each list shows.
 */
const filters = signal<ReportFilters>({ type: 'guests', period: 'all', status: '', method: '', from: '', to: '' });
/**
 * Puts a new object in place of the old one: changing a field inside the current value would not
 * notify the signal's readers.
 */
const choose = (changes: Partial<ReportFilters>) => (filters.value = { ...filters.value, ...changes });

const periods = vocabulary<string>({
  all: ['All time', 'Muda wote'],
  today: ['Today', 'Leo'],
  week: ['This week', 'Wiki hii'],
  month: ['This month', 'Mwezi huu'],
  custom: ['Between dates', 'Kati ya tarehe'],
});

/**
 * Loaded on demand, so opening the screen does not fetch the export code. The module is kept after
 * the first import, and later calls get the same one.
 */
const output = () => import('./report-output.tsx');

/** Only those that narrow the chosen report. */
function Filters() {
  // Hiding a filter does not clear it. A status chosen for guests stays in the signal while
  // payments are shown, and is back when the type is guests or outstanding again. The two dates
  // likewise keep their values when the period is no longer custom.
  const { type, period, status, method, from, to } = filters.value;
  const statuses = PAYMENT_STATUSES.map((value) => ({ value, label: statusGroups.label(value) }));
  return (
    <Toolbar>
      <FilterSelect
        id="rptType"
        label={WORDS.type()}
        options={reportTypes.options()}
        value={type}
        onChange={(chosen) => choose({ type: chosen })}
      />
      {(type === 'guests' || type === 'outstanding') && (
        <FilterSelect
          id="rptStatus"
          label={WORDS.status()}
          options={[{ value: '', label: EVENT_WORDS.allGuests() }, ...statuses]}
          value={status}
          onChange={(chosen) => choose({ status: chosen })}
        />
      )}
      {type === 'payments' && (
        <>
          <FilterSelect
            id="rptMethod"
            label={WORDS.method()}
            options={[{ value: '', label: lang('All methods', 'Njia zote') }, ...methodOptions()]}
            value={method}
            onChange={(chosen) => choose({ method: chosen })}
          />
          <FilterSelect
            id="rptPeriod"
            label={WORDS.period()}
            options={periods.options()}
            value={period}
            onChange={(chosen) => choose({ period: chosen })}
          />
        </>
      )}
      {type === 'payments' && period === 'custom' && (
        <>
          <DateField
            id="rptFrom"
            aria-label={lang('From', 'Kuanzia')}
            value={from}
            onChange={(day) => choose({ from: day })}
          />
          <DateField id="rptTo" aria-label={lang('To', 'Hadi')} value={to} onChange={(day) => choose({ to: day })} />
        </>
      )}
    </Toolbar>
  );
}

function ReportsScreen({ workspace }: InEvent) {
  useFresh(workspaceResource, 1000);
  // Reading `filters.value` during render is what subscribes the screen to the filters. Without it
  // a new choice would change the selects but not the report.
  const report = buildSolvaneReport(workspace, filters.value);
  // Report rows carry no id, so the key is the position: the first row is '0', the second '1'. It
  // names a place in this build of the report, not a guest or a payment, and must not be kept as a
  // reference to one.
  const lines = report.rows.map((cells, place) => ({ cells, key: String(place) }));
  type Line = (typeof lines)[number];
  // A column counts as numeric when its cell in the first row is a number, so a builder must keep
  // one kind of value down a column: text further down a numeric column would go through Number
  // and could become NaN. With no rows, the columns are all text. A missing cell in a text column
  // shows as empty.
  const columns = report.headers.map((header, column) =>
    typeof report.rows[0]?.[column] === 'number'
      ? numberColumn<Line>(header, ({ cells }) => Number(cells[column]))
      : textColumn<Line>(header, ({ cells }) => fitPhone(String(cells[column] ?? '')), { strong: column === 0 }),
  );
  // The actions close over the report of this render, so what is exported is what was on screen
  // when the action was started. The table is keyed by report type, so another type mounts a new
  // list instead of passing its columns to the old one.
  return (
    <Screen
      title={WORDS.reports()}
      moreActions={[
        { label: 'Excel', icon: FileSpreadsheet, run: async () => (await output()).saveExcel(report, workspace) },
        { label: 'CSV', icon: FileText, run: async () => (await output()).saveCsv(report) },
        { label: WORDS.print(), icon: Printer, run: async () => (await output()).printReport(report) },
      ]}
    >
      <Filters />
      <KpiStrip compact>
        {report.metrics.map((metric) => (
          <KpiCard key={metric.label} {...metric} />
        ))}
      </KpiStrip>
      <RecordList<Line>
        key={report.type}
        label={report.title}
        source={lines}
        rowKey={(line) => line.key}
        columns={columns}
        search={false}
      />
    </Screen>
  );
}

export const View = eventView(ReportsScreen);
