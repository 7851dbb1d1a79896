import type { FullProperties } from '@e965/xlsx';
import { type Sheet, WORKBOOK_MEDIA_TYPE, workbookBytes } from '#contract/files/workbook.ts';
import { saveFile } from './save-file.ts';

export type SheetCell = string | number | boolean | Date;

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
