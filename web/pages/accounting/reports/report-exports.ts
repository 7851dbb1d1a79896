import { today } from '#contract/calendar-day.ts';
import { formatDateTime } from '#core/dates.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { exportExcel, openManagementReport } from '#documents/report-exports.ts';
import { rangeLabel, type ReportRange } from '#documents/reports/periods.ts';
import { cellValue, mergeReports, sectionsOf, type Report } from '#documents/reports/report.ts';
import { toast } from '#ui/toast.tsx';
import { buildReport } from './build-report.ts';
import { listedReports, type ReportKey } from './catalogue.ts';
import { daysOf } from './report-period.ts';

/** The report on screen and the period that it was built for. */
export interface ShownReport {
  title: string;
  report: Report;
  range: ReportRange | null;
}

const MANAGEMENT_SECTIONS: ReportKey[] = ['pnl', 'bs', 'cf', 'bpr', 'ar-aging', 'ap-aging'];

const moduleLabel = () => lang('Accounting', 'Uhasibu');

function toastFailure(opening: string) {
  return (error: unknown) => toast(opening + (error instanceof Error ? error.message : ''), 'error');
}

export async function exportReportExcel({ title, report, range }: ShownReport): Promise<void> {
  const { start, end } = daysOf(range);
  const summary = [
    [lang('Report', 'Ripoti'), title],
    [lang('Period', 'Kipindi'), range ? `${start} → ${end}` : rangeLabel(null)],
    [lang('Generated', 'Imetolewa'), formatDateTime(new Date())],
  ];
  await exportExcel('Accounting', title, summary, sectionsOf(report, title)).catch(
    toastFailure(lang('Could not export Excel: ', 'Imeshindwa kuhamisha Excel: ')),
  );
}

export async function exportReportCSV({ title, report, range }: ShownReport): Promise<void> {
  const { start, end } = daysOf(range);
  const heading = [
    [title],
    [lang('Entity', 'Kampuni'), companyName()],
    ...(range ? [[lang('Period', 'Kipindi'), lang(`${start} to ${end}`, `${start} hadi ${end}`)]] : []),
    [lang('Generated', 'Imetolewa'), new Date().toISOString()],
  ];
  const tables = sectionsOf(report, title).flatMap(({ headers, rows, totals }) => [
    [],
    headers,
    ...rows,
    ...(totals ? [totals] : []),
  ]);
  const fileName = `${title.replaceAll(/\s+/g, '-').toLowerCase()}-${today()}.csv`;
  await saveCsv(fileName, [...heading, ...tables.map((row) => row.map(cellValue))], 'quoted');
}

export async function printShownReport({ title, report, range }: ShownReport): Promise<void> {
  const options = { moduleLabel: moduleLabel(), managementTitle: title };
  await openManagementReport(options, mergeReports([{ report, label: title }]), rangeLabel(range), {
    print: true,
  }).catch(toastFailure(lang('Could not print: ', 'Imeshindwa kuchapisha: ')));
}

/** A report that cannot be read keeps its heading and says so; the others still go in. */
export async function openAccountingManagementReport(range: ReportRange | null): Promise<void> {
  const sections = listedReports
    .filter(({ key }) => MANAGEMENT_SECTIONS.includes(key))
    .map(async ({ key, name }) => {
      const built = await buildReport(key, daysOf(range));
      return {
        label: name(),
        report: built.ok ? built.data : { headers: [lang('Failed to load report.', 'Imeshindwa kupakia ripoti.')] },
      };
    });
  const options = {
    moduleLabel: moduleLabel(),
    managementTitle: lang('Accounting — Management Report', 'Uhasibu — Ripoti ya Usimamizi'),
  };
  await openManagementReport(options, Promise.all(sections).then(mergeReports), rangeLabel(range)).catch(
    toastFailure(lang('Could not build the report: ', 'Imeshindikana kuandaa ripoti: ')),
  );
}
