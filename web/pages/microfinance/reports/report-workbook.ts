/*
 * Turns a built report into an Excel workbook, with the report's own table ahead of its extra
 * sheets and the heading rows on the summary sheet. Failures in building or saving the file end in
 * a toast, so an awaiting caller sees no rejection from them.
 */
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { saveReportWorkbook } from '#documents/reports/report-workbook.ts';
import type { TitledReport } from '#features/microfinance/papers/report-paper.tsx';
import { toast } from '#ui/feedback/toast.tsx';

/** A summary sheet, and one for each table with all of its rows. */
export async function saveReportAsExcel(stem: string, report: TitledReport, institution: string): Promise<void> {
  const { title, filters = [], summary = [], columns = [], rows = [], totals, sheets = [] } = report;
  const heading = [[institution], [lang('Generated', 'Imetolewa'), formatDateTime(new Date())], ...filters, []];
  const sections = [{ name: title, columns, rows, totals }, ...sheets].map((sheet) => ({
    title: sheet.name,
    headers: sheet.columns,
    rows: sheet.rows.slice(),
    totals: sheet.totals,
  }));
  try {
    const summaryName = lang('Summary', 'Muhtasari');
    await saveReportWorkbook(stem, title, [...heading, ...summary], sections, undefined, summaryName);
  } catch (error) {
    // A thrown value that is not an Error leaves the reason empty, and the toast then shows its
    // prefix alone.
    const reason = error instanceof Error ? error.message : '';
    toast(lang('Excel export error: ', 'Hitilafu ya kutoa Excel: ') + reason, 'error');
  }
}
