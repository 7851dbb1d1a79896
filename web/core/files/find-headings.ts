import { lang } from '#core/language.ts';
import type { SheetCell, TableRow } from './workbook.ts';

const MOST_ROWS_SEARCHED = 10;

const filled = ({ cells }: TableRow) => cells.map((cell) => String(cell).trim()).filter(Boolean);

export interface HeadedTable {
  headings: SheetCell[];
  rows: TableRow[];
}

const belowRow = (table: readonly TableRow[], place: number): HeadedTable => ({
  headings: table[place]?.cells ?? [],
  rows: table.slice(place + 1),
});

/** Where none is understood, the headings are the first row that is about as full as the others. A title is not. */
function likelyPlace(table: readonly TableRow[]): number {
  const widths = table.slice(0, MOST_ROWS_SEARCHED).map((row) => filled(row).length);
  return widths.findIndex((width) => width > Math.max(...widths) / 2);
}

export const belowLikelyHeadings = (table: readonly TableRow[]) => belowRow(table, likelyPlace(table));

/**
 * The table below its headings, which are the first of its first rows that passes. Titles may stand above them, and
 * "Bidhaa" alone in its row is a title where headings follow.
 */
export function belowHeadings(
  table: readonly TableRow[],
  holdsHeadings: (cells: string[]) => boolean,
): HeadedTable | undefined {
  const first = table.slice(0, MOST_ROWS_SEARCHED).map(filled);
  const full = first.findIndex((cells) => cells.length > 1 && holdsHeadings(cells));
  const place = full < 0 ? first.findIndex(holdsHeadings) : full;
  return place < 0 ? undefined : belowRow(table, place);
}

/** Says which headings the file has, and which would do. */
export function noHeadingsText(table: readonly TableRow[], understood: readonly string[]): string {
  const likely = table[likelyPlace(table)];
  const found = likely ? filled(likely).join(', ') : '';
  return lang(
    `No row of headings was recognised. Found: ${found}. One column must be headed: ${understood.join(', ')}.`,
    `Hakuna mstari wa vichwa uliotambuliwa. Vilivyopo: ${found}. Safu moja iwe na kichwa: ${understood.join(', ')}.`,
  );
}
