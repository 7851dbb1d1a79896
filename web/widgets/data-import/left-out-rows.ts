import type { SheetCell, TableRow } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { toNumber } from './cell-values.ts';
import type { ImportIssue } from './import-spec.ts';

/** "TOTAL", "Total Expenses (TZS)", "Total for Asha" or "Jumla ya matumizi". */
const SUM_WORD =
  /^(((grand|sub|net)[\s-]*)?totals?(\s+(amount|sales|expenses|expenditure|costs?|purchases)|\s+(for|of)\s.+)?|sum|jumla(\s+(kuu|ndogo|yote|zote|ya\s.+))?)(\s*\(?(tzs|tshs?)\)?)?\s*[:=]?$/iu;

/** Sums are often shown in whole shillings. */
const isAbout = (sum: number, figure: number) => Math.abs(sum - figure) <= Math.min(1, Math.abs(figure) / 1000);

const textOf = (cell: SheetCell) => String(cell).trim();

/** How many of a row's figures are sums of those above it: of all of them, or of those since the last such row. */
function shareOfSums(cells: SheetCell[], sumsAbove: readonly Map<number, number>[]): number {
  const figures = cells.flatMap((cell, place) => {
    const figure = toNumber(cell);
    return figure ? [sumsAbove.some((sums) => isAbout(sums.get(place) ?? 0, figure))] : [];
  });
  return figures.filter(Boolean).length / (figures.length || 1);
}

/** The row under a list that adds it up. As a record of its own it would count everything twice. */
export function findSumRows(rows: readonly TableRow[]): ImportIssue[] {
  const [all, since] = [new Map<number, number>(), new Map<number, number>()];
  return rows.flatMap(({ row, cells }, place) => {
    const texts = cells.filter((cell) => textOf(cell) && toNumber(cell) === undefined).map(textOf);
    // On paper, one column of the last row is often added up wrong.
    const isEnough = place === rows.length - 1 ? 0 : 0.5;
    if (texts.length > 0 && texts.every((text) => SUM_WORD.test(text)) && shareOfSums(cells, [all, since]) > isEnough) {
      since.clear();
      return { row, message: lang('adds up the rows above it', 'ni jumla ya mistari iliyo juu yake') };
    }
    for (const [place, cell] of cells.entries()) {
      const figure = toNumber(cell) ?? 0;
      for (const sums of [all, since]) sums.set(place, (sums.get(place) ?? 0) + figure);
    }
    return [];
  });
}
