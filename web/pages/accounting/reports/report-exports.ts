/*
 * Takes a built report out of the page as an Excel file, a CSV file or a print, and also puts
 * several reports together into one management report. `accountingOutputs` is the way in: it adds
 * the title, day and place to what was built and hands the result to the writer that was chosen.
 * Each writer catches its own failure and tells it in a toast, so a caller sees a settled promise
 * either way.
 */
import { today } from '#contract/calendar-day.ts';
import { CSV_MEDIA_TYPE, writeCsv } from '#contract/files/csv.ts';
import { ALL_TIME, type Period } from '#contract/ledger/report-period.ts';
import { dotted } from '#core/dotted.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { exportExcel, openManagementReport } from '#documents/report-exports.ts';
import { portionsOf, wholeSections } from '#documents/reports/long-rows.ts';
import {
  type BuiltReport,
  cellValue,
  mergeReports,
  type ReportCell,
  type ReportOutputs,
  sectionsOf,
} from '#documents/reports/report.ts';
import { branchOnPaper } from '#features/branch-select.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { periodLabel } from '#ui/period/period-options.ts';
import { asAt, buildReport, placeOf, REPORTS_AS_OF_TODAY } from './build-report.ts';
import { type ListedReport, listedReports, type ReportKey } from './catalogue.ts';

interface ShownReport extends BuiltReport {
  title: string;
  /** Words for the day of a position, which has no period. */
  asAt?: string | undefined;
  /** The branch that it is of. */
  place: string;
}

/**
 * Only membership counts here. The sections come out in the order of `listedReports`, not in this
 * one.
 */
const MANAGEMENT_SECTIONS: ReportKey[] = ['pnl', 'bs', 'cf', 'bpr', 'ar-aging', 'ap-aging'];

const moduleLabel = () => lang('Accounting', 'Uhasibu');

/** Both days, with the word between them. A side that is left open has no day to name. */
function daysOf(range: Period | null, between: string): string {
  // Both ends must lie strictly inside `ALL_TIME`. A range that is null or open on one side gets
  // the words of `periodLabel` instead.
  const isClosed = range && range.start > ALL_TIME.start && range.end < ALL_TIME.end;
  return isClosed ? formatCalendarDate(range.start) + between + formatCalendarDate(range.end) : periodLabel(range);
}

/**
 * The opening is translated when the export starts; the returned handler adds a message only if a
 * real `Error` was thrown. It doesn't throw again, so code after the caught promise runs as if
 * nothing had failed.
 */
function toastFailure(opening: string) {
  return (error: unknown) => toast(opening + (error instanceof Error ? error.message : ''), 'error');
}

async function exportReportExcel({ title, report, range, asAt: day, place }: ShownReport): Promise<void> {
  const summary = [
    [lang('Report', 'Ripoti'), title],
    [WORDS.period(), dotted(day ?? daysOf(range, ' → '), place)],
    [lang('Generated', 'Imetolewa'), formatDateTime(new Date())],
  ];
  await exportExcel('Accounting', title, summary, sectionsOf(report, title)).catch(
    toastFailure(lang('Could not export Excel: ', 'Imeshindwa kuhamisha Excel: ')),
  );
}

async function writeReportCSV({ title, report, range, asAt: day, place }: ShownReport): Promise<void> {
  // A null range without a day names no period here, while the Excel summary falls back to
  // `periodLabel`. If the joined text is empty, the whole row is left out of the heading.
  const period = dotted(day ?? (range && daysOf(range, lang(' to ', ' hadi '))), place);
  const heading = [
    [title],
    [lang('Entity', 'Kampuni'), companyName()],
    ...(period ? [[WORDS.period(), period]] : []),
    [lang('Generated', 'Imetolewa'), new Date().toISOString()],
  ];
  // A `Blob` joins its parts with nothing between them, which is why every later block brings its
  // own line break.
  const lines = [writeCsv(heading, 'quoted')];
  const add = (...rows: ReportCell[][]) => {
    if (rows.length > 0)
      lines.push(
        '\n',
        writeCsv(
          rows.map((row) => row.map(cellValue)),
          'quoted',
        ),
      );
  };
  for (const section of sectionsOf(report, title)) {
    // The empty row goes ahead of the headers to set the section apart from what stands above it.
    add([], section.headers);
    // Portions are awaited one by one, so rows keep their order and the totals come after the last
    // of them. If a portion fails, the error leaves before `saveFile`, and no half-written file is
    // saved.
    for await (const { rows } of portionsOf(section)) add(...rows);
    if (section.totals) add(section.totals);
  }
  // Each run of spaces becomes one hyphen: 'Sales by Item' gives 'sales-by-item-' and then the
  // day. The title is translated, so the file name follows the language too.
  const fileName = `${title.replaceAll(/\s+/g, '-').toLowerCase()}-${today()}.csv`;
  await saveFile(new Blob(lines, { type: CSV_MEDIA_TYPE }), fileName);
}

const exportReportCSV = (shown: ShownReport) =>
  writeReportCSV(shown).catch(toastFailure(lang('Could not export CSV: ', 'Imeshindwa kuhamisha CSV: ')));

async function printShownReport({ title, report, range, asAt: day, place }: ShownReport): Promise<void> {
  const options = { moduleLabel: moduleLabel(), managementTitle: title };
  const { metrics, sections } = mergeReports([{ report, label: title }]);
  // Handed over as a promise that nobody has awaited yet, so `openManagementReport` is called
  // before the long sections have been read.
  const whole = wholeSections(sections).then((all) => ({ metrics, sections: all }));
  await openManagementReport(options, whole, dotted(day ?? periodLabel(range), place), { print: true }).catch(
    toastFailure(lang('Could not print: ', 'Imeshindwa kuchapisha: ')),
  );
}

/** A report that cannot be read keeps its heading and says so; the others still go in. */
async function openAccountingManagementReport(range: Period | null): Promise<void> {
  const sections = listedReports
    .filter(({ key }) => MANAGEMENT_SECTIONS.includes(key))
    .map(async ({ key, name }) => {
      // The builder gets `ALL_TIME` for a missing range, but the labels get the null itself and
      // can word it their own way.
      const built = await buildReport(key, range ?? ALL_TIME);
      // Today's debts are no headline of an earlier period. Their section says of which day it is.
      const isLater = REPORTS_AS_OF_TODAY.includes(key) && range !== null && range.end < today();
      // Without a day the label is the bare name, with no dot after it. For a report as of today,
      // a range that ended yesterday empties `kpis`, while one that ends today keeps them.
      return {
        label: [name(), asAt(key, range)].filter(Boolean).join(' · '),
        report: built.ok
          ? { ...built.data, ...(isLater && { kpis: [] }) }
          : { headers: [lang('Failed to load report.', 'Imeshindwa kupakia ripoti.')] },
      };
    });
  const options = {
    moduleLabel: moduleLabel(),
    managementTitle: lang('Accounting — Management Report', 'Uhasibu — Ripoti ya Usimamizi'),
  };
  // One place is stated for the whole management report, whereas a single export asks `placeOf`
  // for its own.
  const coverage = dotted(periodLabel(range), branchOnPaper());
  await openManagementReport(options, Promise.all(sections).then(mergeReports), coverage).catch(
    toastFailure(lang('Could not build the report: ', 'Imeshindwa kuandaa ripoti: ')),
  );
}

export function accountingOutputs({ key, name }: ListedReport): ReportOutputs {
  // The range comes from the report as it was built, so the words for its day fit the figures even
  // if another period has been chosen since.
  const shown = (built: BuiltReport): ShownReport => ({
    ...built,
    title: name(),
    asAt: asAt(key, built.range),
    place: placeOf(key),
  });
  return {
    files: [
      { label: 'Excel (.xlsx)', save: (built) => exportReportExcel(shown(built)) },
      { label: 'CSV', save: (built) => exportReportCSV(shown(built)) },
    ],
    print: (built) => printShownReport(shown(built)),
    openManagementReport: openAccountingManagementReport,
  };
}
