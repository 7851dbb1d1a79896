import type { FullProperties } from '@e965/xlsx';
import type { SheetRow } from '#contract/files/csv.ts';
import { type Sheet, WORKBOOK_MEDIA_TYPE, workbookBytes } from '#contract/files/workbook.ts';
import { otherCurrencyIn } from './other-currency.ts';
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

/**
 * A number as the spreadsheet shows it, where that changes its meaning: "$118" and "10%" are text, "TSh 118" is 118. What
 * a format repeats, skips or writes for a locale is no part of it.
 */
function asShown(value: number, format: string): number | string {
  const [shown = ''] = format
    .replaceAll(/\[\$([^\]-]*)[^\]]*\]/g, ' $1 ')
    .replaceAll(/\[[^\]]*\]|[_*]./g, '')
    .split(';');
  if (shown.includes('%')) return `${Number((value * 100).toPrecision(12))}%`;
  const currency = otherCurrencyIn(shown);
  return currency ? `${currency}${value}` : value;
}

interface WorkbookContent {
  /** The sheet that was read. */
  sheet: string;
  rows: TableRow[];
  /** The others that hold something, but for hidden ones. */
  otherSheets: string[];
}

/** The rows of the first of the `preferredSheets` that the workbook has, else of its first sheet. */
export async function readWorkbook(
  bytes: ArrayBuffer,
  preferredSheets: readonly string[] = [],
): Promise<WorkbookContent> {
  const { read, utils } = await loadSpreadsheetLibrary();
  const { SheetNames, Sheets, Workbook } = read(bytes, {
    cellDates: true,
    cellNF: true,
    dense: true,
    cellText: false,
    cellHTML: false,
    // In the web tables that some systems save as .xls, 05/03/2026 and 00045 stay as they are.
    raw: true,
  });
  const name = preferredSheets.find((one) => SheetNames.includes(one)) ?? SheetNames[0] ?? '';
  const sheet = Sheets[name];
  if (!sheet) return { sheet: name, rows: [], otherSheets: [] };
  const isFilled = (other: string) =>
    Sheets[other]?.['!data']?.some((row) => row?.some((cell) => String(cell?.v ?? '').trim()));
  const otherSheets = SheetNames.filter(
    (other, place) => other !== name && !Workbook?.Sheets?.[place]?.Hidden && isFilled(other),
  );
  for (const cell of sheet['!data']?.flat() ?? []) {
    // Left as it is, a formula's error would come out as an empty cell.
    if (cell?.t === 'e') Object.assign(cell, { t: 's', v: FORMULA_ERRORS[Number(cell.v)] ?? '#ERROR' });
    if (cell?.t === 'n' && cell.z) {
      const value = asShown(Number(cell.v), String(cell.z));
      if (typeof value === 'string') Object.assign(cell, { t: 's', v: value });
    }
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
  return {
    sheet: name,
    rows: rows
      .map((row) => ({ row: row.__rowNum__ + 1, cells: letters.map((letter) => row[letter] ?? '') }))
      .filter(({ cells }) => cells.some((cell) => String(cell).trim())),
    otherSheets,
  };
}
