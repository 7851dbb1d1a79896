/*
 * Exports one report for the chosen fiscal year and tells the user how it went. Profit and loss
 * and the balance sheet as CSV are written in the browser from the year's books; everything else
 * is requested from the server. The server is asked for CSV in either case, and for Excel that
 * text is parsed into a workbook before saving.
 */
import { parseCsv } from '#contract/files/csv.ts';
import { periodBounds } from '#contract/ledger/report-period.ts';
import type { ReportKey } from '#contract/reporting/report-export.ts';
import { saveFile } from '#core/files/save-file.ts';
import { saveWorkbook } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { failureText, type Failure } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { branchOnPaper, EVERY_BRANCH, stemOnPaper } from '#features/branch-select.tsx';
import { exportCSV, type StatementKind } from '#features/financial-data/statement-export.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { reportingPeriod, yearFigures } from '../chosen-year.ts';

/**
 * Reports missing from this table go to the server in both formats.
 */
const STATEMENT_KINDS: Partial<Record<ReportKey, StatementKind>> = { 'profit-loss': 'pnl', 'balance-sheet': 'bs' };

/** No leading zero, so that a code or a phone number stays text. */
const AMOUNT = /^-?(0|[1-9]\d*)(\.\d+)?$/;

function reportFailure(failure: Failure): void {
  const message = failureText(failure, {
    opening: lang('Export failed: ', 'Uhamishaji umeshindikana: '),
    unreachable: lang('Network error during export', 'Hitilafu ya mtandao wakati wa kuhamisha'),
  });
  toast(message, 'error');
}

/**
 * The books are reloaded, not taken as they were last read. The end date and the resource are both
 * picked before the wait, so a change of year meanwhile cannot mix two years in one file.
 */
async function exportStatement(kind: StatementKind): Promise<void> {
  const { end } = reportingPeriod();
  const books = await yearFigures.value.books.reload();
  if (!books.ok) reportFailure(books);
  else if (await exportCSV(kind, books.data, end)) toast(lang('Report exported as CSV', 'Ripoti imehamishwa kama CSV'));
}

/**
 * Cells that read as plain amounts become numbers, so a spreadsheet can add them: `-12.50` turns
 * into -12.5, while `0712` and `1,200` stay text.
 */
function saveAsWorkbook(csv: string, fileName: string, sheetName: string) {
  const rows = parseCsv(csv, ',').map((row) => row.map((cell) => (AMOUNT.test(cell) ? Number(cell) : cell)));
  return saveWorkbook(fileName, [{ name: sheetName, rows }]);
}

/** Exports a report for the chosen fiscal year. A workbook is made here from the server's CSV. */
export async function exportReport(reportKey: ReportKey, format: 'csv' | 'xlsx'): Promise<void> {
  const kind = STATEMENT_KINDS[reportKey];
  // Only CSV turns off here; the same two statements as Excel go on to the server.
  if (kind && format === 'csv') return exportStatement(kind);

  // The tax authority is told of the whole company.
  const headers = reportKey === 'vat-report' ? EVERY_BRANCH : undefined;
  const requestedByUserId = actingUserId();
  const body = { format: 'csv', reportKey, requestedByUserId, ...periodBounds(reportingPeriod()) } as const;
  const result = await companyData.call('POST /reporting/export', { body, headers });
  if (!result.ok) return reportFailure(result);

  const { content, contentType = 'text/csv', filename = 'report.csv', exportId = '' } = result.data;
  // A reply without content leaves nothing to save, so the user is given the export's id instead.
  if (!content) return toast(lang('Export generated: ', 'Uhamishaji umetengenezwa: ') + exportId);
  // The ending is removed first and added again by format, so `report.csv` does not become
  // `report.csv.xlsx`.
  const savedAs = `${stemOnPaper(filename.replace(/\.csv$/, ''), branchOnPaper(headers && ''))}.${format}`;
  const { canceled } = await (format === 'csv'
    ? saveFile(new Blob([content], { type: contentType }), savedAs)
    : saveAsWorkbook(content, savedAs, reportKey));
  // A save that the user cancels is no failure and passes without a message.
  if (!canceled) toast(lang('Report downloaded: ', 'Ripoti imepakuliwa: ') + savedAs);
}
