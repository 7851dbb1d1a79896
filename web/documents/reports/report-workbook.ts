/*
 * Writes report tables into a workbook, a summary sheet first and then one sheet for each table
 * that has headers. Short tables are written whole by `reportSheets`. For a long one the workbook
 * begins with its first rows, and `furtherRows` supplies the rest in portions, which
 * `withFurtherRows` adds before the file is saved.
 */
import { today } from '#contract/calendar-day.ts';
import { LONGEST_SHEET_NAME, type Sheet } from '#contract/files/workbook.ts';
import { withFurtherRows } from '#core/files/long-workbook.ts';
import { saveFile } from '#core/files/save-file.ts';
import { loadSpreadsheetLibrary, writeWorkbook } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { portionsOf } from './long-rows.ts';
import { cellText, cellValue, type ReportCell, type ReportSection } from './report.ts';

/** A name that a workbook accepts and that none of the `taken` ones equals, whatever the case. */
function sheetName(title: string, position: number, taken: Sheet[]): string {
  const wanted = title.replaceAll(/[\s\\/?*:[\]']+/g, ' ').trim() || `Sheet ${position}`;
  // Ends because `taken` is finite and each copy has another ending. The ending is counted within
  // the longest name, so the title gives way and the number stays whole.
  for (let copy = 1; ; copy += 1) {
    const ending = copy > 1 ? ` (${copy})` : '';
    const name = wanted.slice(0, LONGEST_SHEET_NAME - ending.length).trim() + ending;
    if (!taken.some((sheet) => sheet.name.toLowerCase() === name.toLowerCase())) return name;
  }
}

function columnWidth(rows: ReportCell[][], column: number): number {
  // Between 12 and 40: a longest text of 20 gives 22, and one of 60 gives 40.
  return Math.min(40, rows.reduce((widest, row) => Math.max(widest, cellText(row[column]).length), 10) + 2);
}

export function reportSheets(
  title: string,
  summaryRows: ReportCell[][],
  sections: ReportSection[],
  heading = title.toUpperCase(),
  summaryName = 'Summary',
): Sheet[] {
  const values = (rows: ReportCell[][]) => rows.map((row) => row.map(cellValue));
  // The summary is in the list from the start, so that `sheetName` also keeps clear of its name.
  const sheets: Sheet[] = [
    {
      name: summaryName,
      rows: values([[heading], ...summaryRows, []]),
      columnWidths: [28, 34],
      merges: ['A1:B1'],
      realDates: true,
    },
  ];
  for (const [index, section] of sections.entries()) {
    // The skipped table keeps its place in the count, by which untitled sheets are named.
    if (section.headers.length === 0) continue;
    const rows = [section.headers, ...section.rows, ...(section.totals ? [section.totals] : [])];
    sheets.push({
      name: sheetName(section.title, index + 1, sheets),
      rows: values(rows),
      columnWidths: section.headers.map((_header, column) => columnWidth(rows, column)),
      autoFilter: true,
      realDates: true,
    });
  }
  return sheets;
}

/** More than these would hold the page up. */
const MOST_AT_ONCE = 2000;

const isLong = ({ rows, longRows }: ReportSection) => Boolean(longRows) || rows.length > MOST_AT_ONCE;

/** The rows after those with which the workbook begins. */
async function* furtherRows(section: ReportSection, begun: number) {
  // How many rows are still to be skipped. With 2000 begun and portions of 500, the first four
  // yield nothing new and the fifth is yielded whole. This holds only if the portions start with
  // the same rows as `section.rows`.
  let left = begun;
  for await (const { rows } of portionsOf(section)) {
    yield rows.slice(left).map((row) => row.map(cellValue));
    left = Math.max(left - rows.length, 0);
  }
  // The totals were held back from the first rows, as they must come after the last one.
  if (section.totals) yield [section.totals.map(cellValue)];
}

export async function saveReportWorkbook(
  stem: string,
  title: string,
  summaryRows: ReportCell[][],
  sections: ReportSection[],
  heading?: string,
  summaryName?: string,
) {
  await loadSpreadsheetLibrary().catch((error: unknown) => {
    throw new Error(lang('Could not load Excel library', 'Imeshindwa kuandaa faili la Excel'), { cause: error });
  });
  const properties = { Title: title, Company: companyName() || 'Vexla Business', CreatedDate: new Date() };
  // The same test as in `reportSheets`, so that places here match the sheets there.
  const filled = sections.filter(({ headers }) => headers.length > 0);
  // The first rows tell how wide the columns of a long table are.
  const begun = filled.map((section) =>
    isLong(section) ? { ...section, rows: section.rows.slice(0, MOST_AT_ONCE), totals: undefined } : section,
  );
  const workbook = await writeWorkbook(reportSheets(title, summaryRows, begun, heading, summaryName), properties);
  // One is added because the summary comes before the tables: the table at place 0 follows it.
  const further = filled.flatMap((section, place) =>
    isLong(section) ? [[place + 1, furtherRows(section, begun[place]?.rows.length ?? 0)] as const] : [],
  );
  await saveFile(
    further.length > 0 ? await withFurtherRows(await workbook.arrayBuffer(), new Map(further)) : workbook,
    `${stem}_${today()}.xlsx`,
  );
}
