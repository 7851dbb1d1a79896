/*
 * Writes one `TableReport` as CSV, Excel or PDF and wraps the bytes in a download response.
 * `reportFile` settles the language first and then picks the writer, so the formats differ in form
 * but not in wording; `downloadReply` takes its result, or a stream with a name and type.
 */
import { CSV_MEDIA_TYPE, type CsvCell, writeCsv } from '#contract/files/csv.ts';
import { WORKBOOK_MEDIA_TYPE } from '#contract/files/workbook.ts';
import { readable, readableIn } from '../language.ts';
import { refuse } from '../refuse.ts';
import { workbook } from './libraries.ts';
import { type TableReport, tablePdf } from './table-pdf.ts';

export interface ReportFile {
  name: string;
  type: string;
  bytes: Buffer<ArrayBuffer>;
}

/**
 * Without totals no row is added, not even an empty one.
 */
function cellsOf({ headers, rows, totals }: TableReport): (readonly CsvCell[])[] {
  return [headers, ...rows, ...(totals ? [totals] : [])];
}

/** `format` is `csv`, `xlsx` (or `excel`) or `pdf`; any other is refused. The `name` is given its ending. */
export function reportFile(given: TableReport, format: string | undefined, name: string): ReportFile {
  const report = readableIn(given);
  switch (format) {
    case 'csv':
      return { name: `${name}.csv`, type: CSV_MEDIA_TYPE, bytes: Buffer.from(writeCsv(cellsOf(report))) };
    case 'xlsx':
    case 'excel': {
      // Filtering is offered only when there are no totals, since those are one more row of the
      // same sheet.
      const sheet = { name: report.title, rows: cellsOf(report), autoFilter: !report.totals };
      const bytes = workbook([sheet]);
      return { name: `${name}.xlsx`, type: WORKBOOK_MEDIA_TYPE, bytes };
    }
    case 'pdf':
      return { name: `${name}.pdf`, type: 'application/pdf', bytes: Buffer.from(tablePdf(report)) };
    default:
      // A missing format ends here too. `refuse` throws, so no file is returned.
      return refuse(400, 'unsupported_format', [
        'A report is written as CSV, Excel or PDF.',
        'Ripoti huandikwa kama CSV, Excel au PDF.',
      ]);
  }
}

/** Answers a route with a file to save. */
export function downloadReply({
  name,
  type,
  bytes,
}: ReportFile | (Omit<ReportFile, 'bytes'> & { bytes: ReadableStream })): Response {
  // A quote would end the file name early, and a header cannot hold a line break. `\w` is ASCII
  // here, so accented letters also become `_`.
  const plainName = readable(name).replaceAll(/[^\w .-]/g, '_');
  return new Response(bytes, {
    headers: { 'content-type': type, 'content-disposition': `attachment; filename="${plainName}"` },
  });
}
