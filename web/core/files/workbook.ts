import type { FullProperties } from '@e965/xlsx';
import type { CsvCell } from '#contract/csv.ts';
import { saveFile } from './save-file.ts';

const WORKBOOK_MEDIA_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
export const LONGEST_SHEET_NAME = 31;
const FITTED_WIDTH = { least: 10, most: 50 };

export interface Sheet {
  name: string;
  /** Text is stored as text, so it never runs as a formula; numbers stay numbers. */
  rows: readonly (readonly CsvCell[])[];
  /** In characters. Fitted to the content unless given. */
  columnWidths?: readonly number[];
  /** Ranges such as 'A1:F1'. */
  merges?: readonly string[];
  /** Puts filter buttons on the first row. */
  autoFilter?: boolean;
}

export type SheetCell = string | number | boolean | Date;

/** The library is large, so it loads on first use, which can fail when the network is down. */
export function loadSpreadsheetLibrary() {
  return import('@e965/xlsx');
}

function fittedWidths(rows: Sheet['rows']): number[] {
  const widths: number[] = [];
  // A row of one cell is a title, which may run on over its neighbours.
  for (const row of rows.filter((cells) => cells.length > 1)) {
    for (const [column, cell] of row.entries()) {
      const wanted = Math.min(String(cell ?? '').length + 2, FITTED_WIDTH.most);
      widths[column] = Math.max(widths[column] ?? FITTED_WIDTH.least, wanted);
    }
  }
  return widths;
}

/** Rejects when the library cannot be loaded. */
export async function writeWorkbook(sheets: readonly Sheet[], properties?: FullProperties): Promise<Blob> {
  const { utils, write } = await loadSpreadsheetLibrary();
  const workbook = utils.book_new();
  workbook.Props = properties;
  for (const { name, rows, columnWidths = fittedWidths(rows), merges, autoFilter } of sheets) {
    const sheet = utils.aoa_to_sheet(rows.map((row) => [...row]));
    sheet['!cols'] = columnWidths.map((wch) => ({ wch }));
    if (merges) sheet['!merges'] = merges.map((range) => utils.decode_range(range));
    if (autoFilter && sheet['!ref']) sheet['!autofilter'] = { ref: sheet['!ref'] };
    const allowedName = name
      .replace(/[\\/?*[\]:']/g, ' ')
      .slice(0, LONGEST_SHEET_NAME)
      .trim();
    utils.book_append_sheet(workbook, sheet, allowedName || undefined, true);
  }
  return new Blob([write(workbook, { type: 'array', bookType: 'xlsx', compression: true })], {
    type: WORKBOOK_MEDIA_TYPE,
  });
}

/** Rejects when the library cannot be loaded: callers then offer CSV. */
export async function saveWorkbook(fileName: string, sheets: readonly Sheet[]) {
  return saveFile(await writeWorkbook(sheets), fileName);
}

/** The rows of the first of the `preferredSheets` that the workbook has, else of its first sheet. */
export async function readWorkbook(
  bytes: ArrayBuffer,
  preferredSheets: readonly string[] = [],
): Promise<SheetCell[][]> {
  const { read, utils } = await loadSpreadsheetLibrary();
  const { SheetNames, Sheets } = read(bytes, { cellDates: true, dense: true, cellText: false, cellHTML: false });
  const sheet = Sheets[preferredSheets.find((name) => SheetNames.includes(name)) ?? SheetNames[0] ?? ''];
  if (!sheet) return [];
  // With `UTC`, a date cell is midnight UTC of the day as written, in every time zone.
  const rows = utils.sheet_to_json<SheetCell[]>(sheet, { header: 1, defval: '', blankrows: false, UTC: true });
  return rows.filter((row) => row.some((cell) => String(cell ?? '').trim()));
}
