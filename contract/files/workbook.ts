import type * as Spreadsheets from '@e965/xlsx';
import { daysBetween } from '../calendar-day.ts';
import type { CsvCell } from './csv.ts';

export const WORKBOOK_MEDIA_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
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
  /** Keeps the first row in sight while the others scroll. */
  frozenHeader?: boolean;
  /** How each column shows its numbers, such as '#,##0'. */
  numberFormats?: readonly string[];
  /** Stores text such as 2026-03-05 as a date, which is shown day first and sorts as a day. */
  realDates?: boolean;
}

const ISO_DAY = /^\d{4}-\d\d-\d\d$/;
/** Day 0 of a workbook's calendar. */
const DAY_ZERO = '1899-12-30';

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

function formatted(cell: CsvCell, format: string | undefined, realDates = false): CsvCell | Spreadsheets.CellObject {
  if (realDates && typeof cell === 'string' && ISO_DAY.test(cell))
    return { t: 'n', v: daysBetween(DAY_ZERO, cell), z: 'dd/mm/yyyy' };
  return format && typeof cell === 'number' ? { t: 'n', v: cell, z: format } : cell;
}

const FROZEN_ROW = '<pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/>';

/** The library writes no panes, so they are put into its finished sheets. */
function withFrozenHeaders(
  { CFB }: Pick<typeof Spreadsheets, 'CFB'>,
  bytes: ArrayBuffer,
  sheets: readonly Sheet[],
): ArrayBuffer {
  const archive = CFB.read(new Uint8Array(bytes), { type: 'array' });
  for (const [index, { frozenHeader }] of sheets.entries()) {
    const part = frozenHeader && CFB.find(archive, `/xl/worksheets/sheet${index + 1}.xml`);
    if (!part) continue;
    const markup = new TextDecoder().decode(Uint8Array.from(part.content));
    part.content = new TextEncoder().encode(
      markup.replace(/<sheetView ([^>]*?)\/>/, `<sheetView $1>${FROZEN_ROW}</sheetView>`),
    );
    part.size = part.content.length;
  }
  return Uint8Array.from(CFB.write(archive, { type: 'array', fileType: 'zip', compression: true })).buffer;
}

/** The bytes of an Excel file. The library is large, so the caller loads it on first use. */
export function workbookBytes(
  { utils, write, CFB }: Pick<typeof Spreadsheets, 'utils' | 'write' | 'CFB'>,
  sheets: readonly Sheet[],
  properties?: Spreadsheets.FullProperties,
  bookType: 'xlsx' | 'xls' = 'xlsx',
): ArrayBuffer {
  const workbook = utils.book_new();
  workbook.Props = properties;
  for (const each of sheets) {
    const { name, rows, columnWidths = fittedWidths(rows), merges, autoFilter, numberFormats, realDates } = each;
    const sheet = utils.aoa_to_sheet(
      rows.map((row) => row.map((cell, column) => formatted(cell, numberFormats?.[column], realDates))),
    );
    sheet['!cols'] = columnWidths.map((wch) => ({ wch }));
    if (merges) sheet['!merges'] = merges.map((range) => utils.decode_range(range));
    if (autoFilter && sheet['!ref']) sheet['!autofilter'] = { ref: sheet['!ref'] };
    const allowedName = name
      .replace(/[\\/?*[\]:']/g, ' ')
      .slice(0, LONGEST_SHEET_NAME)
      .trim();
    utils.book_append_sheet(workbook, sheet, allowedName || undefined, true);
  }
  // Our reader decodes the entities of a text in the cell itself twice, and those of a shared text once.
  const bytes: ArrayBuffer = write(workbook, { type: 'array', bookType, compression: true, bookSST: true });
  const isFrozen = bookType === 'xlsx' && sheets.some(({ frozenHeader }) => frozenHeader);
  return isFrozen ? withFrozenHeaders({ CFB }, bytes, sheets) : bytes;
}
