/*
 * Turns the report on screen into an Excel file, a Word file or a printed page, and builds the
 * management report from one or more definitions. The first three take a `ShownReport` and pass it
 * through `packed`, so that they share one title, one set of figures and one set of tables. The
 * management report instead runs its definitions' builders again for the given range and merges
 * what they return.
 */
import { today } from '#contract/calendar-day.ts';
import { cleanFileName } from '#contract/files/file-name.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { periodLabel } from '#ui/period/period-options.ts';
import { exportExcel, openManagementReport } from '../report-exports.ts';
import { loadReportBrand } from './report-brand.ts';
import {
  asResult,
  exportableKpis,
  mergeReports,
  type Report,
  type ReportCenterConfig,
  type ReportDefinition,
  sectionsOf,
} from './report.ts';

/** The report on screen and what its heading says of the time and the place that it covers. */
export interface ShownReport {
  config: ReportCenterConfig;
  report: Report;
  coverage: string;
}

/** What the heading says of the time and the place that a report covers. */
export const coverageOf = ({ isUndated, coverage, place }: ReportDefinition, range: Period | null) =>
  dotted(
    coverage?.(range) ?? (isUndated ? `${lang('As of', 'Hadi')} ${formatCalendarDate(today())}` : periodLabel(range)),
    place,
  );

/** A long company or title is cut, so that the date at the end of the name stays whole. */
const LONGEST_PART = 32;

/**
 * The trim comes after the cut, so that a cut just behind a word leaves no underscore at the end
 * of a part.
 */
const fileStem = (...parts: string[]) =>
  parts.map((part) => cleanFileName(part).slice(0, LONGEST_PART).trim().replaceAll(/\s+/g, '_')).join('_');

/**
 * Makes a handler for `catch`. What is thrown without being an `Error` shows the opening words
 * alone.
 */
function alertFailure(opening: string) {
  return (error: unknown) => vxAlert(opening + (error instanceof Error ? error.message : ''));
}

function packed({ config: { moduleLabel, signed }, report, coverage }: ShownReport) {
  // A report without a title takes the module's name, and `sectionsOf` gives the same title to its
  // untitled main table.
  const title = report.title || moduleLabel;
  return {
    moduleLabel,
    signed,
    managementTitle: title,
    period: coverage,
    metrics: exportableKpis(report.kpis),
    sections: sectionsOf(report, title),
  };
}

export async function saveAsExcel(shown: ShownReport): Promise<void> {
  const { company, legal, contact, preparedBy } = await loadReportBrand();
  const { managementTitle: title, period, metrics, sections } = packed(shown);
  // Each inner array is a row of the first sheet. Empty brand lines are dropped, while the empty
  // array stays as a blank row between the brand and the facts of the report.
  const summary = [
    ...[company, legal, contact].filter(Boolean).map((line) => [line]),
    [],
    [lang('Report', 'Ripoti'), title],
    [WORDS.period(), period],
    [lang('Generated', 'Imetolewa'), formatDateTime(new Date())],
    ...(preparedBy ? [[lang('Prepared by', 'Iliyoandaliwa na'), preparedBy]] : []),
    ...metrics.map(({ label, value }) => [label, value]),
  ];
  // `title` has already fallen back on the module's name, so the report's own title is asked for
  // again here: otherwise `filePrefix` would never get its turn.
  const stem = fileStem(company, shown.report.title || shown.config.filePrefix || title);
  await exportExcel(stem, title, summary, sections).catch(
    alertFailure(lang('Could not export Excel: ', 'Imeshindwa ku-export Excel: ')),
  );
}

export async function saveAsWord(shown: ShownReport): Promise<void> {
  const content = packed(shown);
  // The Word builder is loaded only when it is wanted, alongside the brand. If either fails, the
  // same alert tells of it.
  await Promise.all([import('./branded-report.tsx'), loadReportBrand()])
    .then(([{ exportWordDoc }, brand]) =>
      exportWordDoc({ ...content, brand }, `${fileStem(brand.company, content.managementTitle, today())}.doc`),
    )
    .catch(alertFailure(lang('Could not export Word: ', 'Imeshindwa ku-export Word: ')));
}

export async function printReport(shown: ShownReport): Promise<void> {
  const content = packed(shown);
  // `content` goes in twice: first for its names and `signed`, then for its metrics and sections.
  await openManagementReport(content, content, content.period, { print: true }).catch(() =>
    vxAlert(lang('Allow pop-ups to print', 'Ruhusu pop-ups kuchapisha')),
  );
}

/** The reports that a management report would cover just now. */
export function managementDefinitions({ defs, managementKeys, managementBundle }: ReportCenterConfig, openKey: string) {
  // Without `managementKeys` every report is allowed. Without `managementBundle` only the open one
  // can remain, so an open report that the keys leave out gives an empty list.
  return defs.filter(({ key }) => (managementKeys?.includes(key) ?? true) && (managementBundle || key === openKey));
}

/** One report that fails fails the whole: a management report with a part missing would mislead. */
export async function showManagementReport(
  config: ReportCenterConfig,
  covered: ReportDefinition[],
  range: Period | null,
) {
  // All builders start at once. Since the callback is async, a builder that throws outright also
  // ends as a rejected promise, and not as an error out of this function.
  const reports = covered.map(async ({ build, label }) => {
    const built = asResult(await build(range));
    if (!built.ok) throw new Error(failureText(built));
    return { report: built.data, label };
  });

  // A report that stands alone lends its own label and coverage, and `config.managementTitle` is
  // then passed over. Several go under the module's name and the plain period.
  const only = covered.length === 1 ? covered[0] : undefined;
  const moduleLabel = only?.label ?? config.moduleLabel;
  const usualTitle = `${moduleLabel} — ${lang('Management Report', 'Ripoti ya Usimamizi')}`;
  const managementTitle = (!only && config.managementTitle) || usualTitle;
  // The reports go in as a promise, so this call does not wait for them: browsers may block a
  // window that opens long after the click. `Promise.all` keeps the order of `covered`, which
  // settles whose figure `mergeReports` keeps when labels repeat.
  await openManagementReport(
    { moduleLabel, managementTitle, signed: config.signed },
    Promise.all(reports).then(mergeReports),
    only ? coverageOf(only, range) : periodLabel(range),
  ).catch(alertFailure(lang('Could not build the report: ', 'Imeshindwa kuandaa ripoti: ')));
}
