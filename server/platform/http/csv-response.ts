import { CSV_MEDIA_TYPE, writeCsv, type CsvCell } from '#contract/files/csv.ts';
import { readable } from '../language.ts';

export type CsvColumns<Row> = Record<string, (row: Row) => CsvCell>;

/** The answer of a list that was asked for with `format=csv`: the headings, and what stands under each. */
export function csvResponse<Row>(rows: readonly Row[], columns: CsvColumns<Row>): Response {
  const cells = rows.map((row) => Object.values(columns).map((cell) => cell(row)));
  return new Response(readable(writeCsv([Object.keys(columns), ...cells])), {
    headers: { 'content-type': CSV_MEDIA_TYPE },
  });
}
