import { CSV_MEDIA_TYPE, writeCsv, type CsvCell } from '#contract/files/csv.ts';

/** The answer of a list that was asked for with `format=csv`: one column for each field named. */
export function csvResponse<Field extends string>(
  records: readonly Partial<Record<NoInfer<Field>, CsvCell>>[],
  fields: readonly Field[],
): Response {
  const rows = records.map((record) => fields.map((field) => record[field]));
  return new Response(writeCsv([fields, ...rows]), { headers: { 'content-type': CSV_MEDIA_TYPE } });
}
