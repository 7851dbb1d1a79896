/*
 * Turns a finished report into an Excel workbook, a CSV file or a printed page. The three exports
 * take the same EventReport, so the title, headers and rows arrive ready and are only laid out
 * here. The workbook also needs the workspace, from which it works out the figures of its last
 * sheet. Numbers are handed to the two files as numbers and become formatted text on paper.
 */
import { today } from '#contract/calendar-day.ts';
import { formatNumber } from '#core/money.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { renderPrintPage } from '#documents/layouts/print-page.tsx';
import { openPrintableWindow, writePage } from '#documents/output/document-window.ts';
import type { Workspace } from '../event-data.ts';
import { deliverCsv, deliverWorkbook } from '../sharing/deliver-file.ts';
import { eventMetrics, type EventReport } from './build-report.ts';
import styles from './report-print.css?inline';

const EVENTS_ACCENT = '#be185d';

const metricRows = (metrics: EventReport['metrics']) => [
  ['Metric', 'Value'],
  ...metrics.map(({ label, value }) => [label, value]),
];

export function saveExcel({ type, title, metrics, headers, rows }: EventReport, workspace: Workspace): Promise<void> {
  // The empty row parts the headings from the figures. The KPI sheet is worked out from the
  // workspace alone, so the chosen filters don't touch it, while Summary and Data follow them.
  return deliverWorkbook(`Vexla_Solvane_${type}_${today()}.xlsx`, [
    { name: 'Summary', rows: [['Vexla Events'], [title], [], ...metricRows(metrics)] },
    { name: 'Data', rows: [headers, ...rows], autoFilter: true },
    { name: 'KPI', rows: metricRows(eventMetrics(workspace)) },
  ]);
}

export const saveCsv = ({ type, headers, rows }: EventReport) =>
  deliverCsv(`Vexla_Solvane_${type}.csv`, [headers, ...rows]);

/** Keeps a phone number on one line, or every guest would take two. */
const unbroken = (cell: string) => cell.replaceAll(/(?<=\d) (?=\d)/g, '\u{A0}');

function PrintedReport({ title, metrics, headers, rows }: EventReport) {
  // Numbers are formatted before they reach the table, so it receives text and must be told
  // through `figures` which columns held numbers. That is judged by the first row; a report
  // without rows passes undefined.
  const textOf = (cell: string | number) => (typeof cell === 'number' ? formatNumber(cell) : unbroken(cell));
  return (
    <>
      <h1>{`Vexla Events — ${title}`}</h1>
      <div class="metrics">
        {metrics.map(({ label, value }) => (
          <div>
            <small>{label}</small>
            <strong>{value}</strong>
          </div>
        ))}
      </div>
      <PlainTable
        headers={headers}
        rows={rows.map((row) => row.map(textOf))}
        figures={rows[0]?.map((cell) => typeof cell === 'number')}
      />
    </>
  );
}

export function printReport(report: EventReport): void {
  const target = openPrintableWindow();
  // The page has to be written before focus and print, or the print dialog would be given a blank
  // window.
  writePage(
    target,
    renderPrintPage({ title: report.title, accent: EVENTS_ACCENT, styles, content: <PrintedReport {...report} /> }),
  );
  target.focus();
  target.print();
}
