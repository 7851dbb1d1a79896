import { belowHeadings, belowLikelyHeadings, noHeadingsText } from '#core/files/find-headings.ts';
import type { TableRow } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { fail, succeed, type Result } from '#core/requests/request.ts';
import { toText } from './cell-values.ts';
import type { ParsedFile } from './import-spec.ts';
import { findSumRows } from './left-out-rows.ts';
import { readTable } from './read-table.ts';

export interface NeededHeadings {
  isNeeded: (heading: string) => boolean;
  /** Some of them, for the person whose file has none. Absent where the columns can be matched by hand. */
  understood?: readonly string[];
}

export function parseTable(
  name: string,
  table: readonly TableRow[],
  { isNeeded, understood }: NeededHeadings,
): Result<ParsedFile> {
  const headed = belowHeadings(table, (cells) => cells.some(isNeeded));
  if (!headed && understood) return fail(noHeadingsText(table, understood));
  const { headings, rows } = headed ?? belowLikelyHeadings(table);
  if (rows.length === 0) {
    return fail(
      lang('That file has a header row but no data.', 'Faili hilo lina vichwa vya safu lakini halina taarifa.'),
    );
  }
  // Columns are chosen by their headers, so one without a header needs a name of its own, and so does a second "Amount".
  const texts = headings.map(toText);
  const headers = texts.map((text, index) => {
    if (text && (understood || texts.indexOf(text) === index)) return text;
    return [text, lang(`(column ${index + 1})`, `(safu ${index + 1})`)].filter(Boolean).join(' ');
  });
  const leftOut = findSumRows(rows);
  const sums = new Set(leftOut.map(({ row }) => row));
  return succeed({ name, headers, rows: rows.filter(({ row }) => !sums.has(row)), leftOut });
}

export async function parseFile(
  file: File,
  needed: NeededHeadings,
  preferredSheets?: readonly string[],
): Promise<Result<ParsedFile>> {
  const table = await readTable(file, preferredSheets);
  return table.ok ? parseTable(file.name, table.data, needed) : table;
}
