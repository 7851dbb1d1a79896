import type { FullProperties } from '@e965/xlsx';
import type { SheetRow } from '#contract/files/csv.ts';
import { type Sheet, WORKBOOK_MEDIA_TYPE, workbookBytes } from '#contract/files/workbook.ts';
import { saveFile } from './save-file.ts';

export type SheetCell = string | number | boolean | Date;

export type TableRow = SheetRow<SheetCell>;

const FORMULA_ERRORS: Record<number, string> = {
  0x00: '#NULL!',
  0x07: '#DIV/0!',
  0x0f: '#VALUE!',
  0x17: '#REF!',
  0x1d: '#NAME?',
  0x24: '#NUM!',
  0x2a: '#N/A',
};

/** The library is large, so it loads on first use, which can fail when the network is down. */
export function loadSpreadsheetLibrary() {
  return import('@e965/xlsx');
}

/** Rejects when the library cannot be loaded. */
export async function writeWorkbook(sheets: readonly Sheet[], properties?: FullProperties): Promise<Blob> {
  return new Blob([workbookBytes(await loadSpreadsheetLibrary(), sheets, properties)], { type: WORKBOOK_MEDIA_TYPE });
}

/** Rejects when the library cannot be loaded: callers then offer CSV. */
export async function saveWorkbook(fileName: string, sheets: readonly Sheet[]) {
  return saveFile(await writeWorkbook(sheets), fileName);
}

/** The rows of the first of the `preferredSheets` that the workbook has, else of its first sheet. */
export async function readWorkbook(bytes: ArrayBuffer, preferredSheets: readonly string[] = []): Promise<TableRow[]> {
  const { read, utils } = await loadSpreadsheetLibrary();
  const { SheetNames, Sheets } = read(bytes, { cellDates: true, dense: true, cellText: false, cellHTML: false });
  const sheet = Sheets[preferredSheets.find((name) => SheetNames.includes(name)) ?? SheetNames[0] ?? ''];
  if (!sheet) return [];
  for (const cell of sheet['!data']?.flat() ?? []) {
    // Left as it is, a formula's error would come out as an empty cell.
    if (cell?.t === 'e') Object.assign(cell, { t: 's', v: FORMULA_ERRORS[Number(cell.v)] ?? '#ERROR' });
  }
  // With `UTC`, a date cell is midnight UTC of the day as written, in every time zone.
  // Rows keyed by their columns' letters also tell where they stood.
  const rows = utils.sheet_to_json<Record<string, SheetCell> & { __rowNum__: number }>(sheet, {
    header: 'A',
    defval: '',
    blankrows: false,
    UTC: true,
  });
  const { s: start, e: end } = utils.decode_range(sheet['!ref'] ?? 'A1');
  const letters = Array.from({ length: end.c - start.c + 1 }, (_, place) => utils.encode_col(start.c + place));
  return rows
    .map((row) => ({ row: row.__rowNum__ + 1, cells: letters.map((letter) => row[letter] ?? '') }))
    .filter(({ cells }) => cells.some((cell) => String(cell).trim()));
}
