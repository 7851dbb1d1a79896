import { belowHeadings, belowRow, noHeadingsText } from '#core/files/find-headings.ts';
import { readTable } from '#core/files/read-table.ts';
import { lang } from '#core/language.ts';
import { fail, succeed, type Result } from '#core/requests/request.ts';
import { toText } from './cell-values.ts';
import type { ParsedFile } from './import-spec.ts';

export interface NeededHeadings {
  isNeeded: (heading: string) => boolean;
  /** Some of them, for the person whose file has none. Absent where the columns can be matched by hand. */
  understood?: readonly string[];
}

export async function parseFile(
  file: File,
  { isNeeded, understood }: NeededHeadings,
  preferredSheets?: readonly string[],
): Promise<Result<ParsedFile>> {
  const table = await readTable(file, preferredSheets);
  if (!table.ok) return table;
  const headed = belowHeadings(table.data, (cells) => cells.some(isNeeded));
  if (!headed && understood) return fail(noHeadingsText(table.data, understood));
  const { headings, rows } = headed ?? belowRow(table.data, 0);
  if (rows.length === 0) {
    return fail(
      lang('That file has a header row but no data.', 'Faili hilo lina vichwa vya safu lakini halina taarifa.'),
    );
  }
  // Columns are chosen by their headers, so one without a header needs a name of its own.
  const headers = headings.map((cell, index) => toText(cell) ?? lang(`(column ${index + 1})`, `(safu ${index + 1})`));
  return succeed({ name: file.name, headers, rows });
}
