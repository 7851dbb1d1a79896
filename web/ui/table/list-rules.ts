import { clamp } from '#contract/numbers.ts';
import { holdsWords, searchWords } from '#contract/search-text.ts';
import type { CellValue } from './columns.tsx';

export type SortDirection = 'ascending' | 'descending';

/** 0 shows every row. */
export type PageSize = 10 | 20 | 50 | 100 | 0;

/** Made on first use: it is slow to make, and most lists are never sorted by a text. */
let collator: Intl.Collator | undefined;

/** The rows whose text, of `plainLetters`, holds every word of the query, in any order. */
export function searchRows<Row>(rows: readonly Row[], query: string, textOf: (row: Row) => string): readonly Row[] {
  const words = searchWords(query);
  return words.length === 0 ? rows : rows.filter((row) => holdsWords(textOf(row), words));
}

/** A search for typing: a query that continues the last one looks only through what that one found. */
export function narrowingSearch<Row>(rows: readonly Row[], textOf: (row: Row) => string) {
  let last = { plain: '', found: rows };
  return (query: string): readonly Row[] => {
    const plain = searchWords(query)
      .map(([word]) => word)
      .join(' ');
    last = { plain, found: searchRows(plain.startsWith(last.plain) ? last.found : rows, query, textOf) };
    return last.found;
  };
}

/** INV-9 comes before INV-10, and blanks come last in either direction. */
export function sortRows<Row>(rows: readonly Row[], valueOf: (row: Row) => CellValue, direction: SortDirection): Row[] {
  const sign = direction === 'ascending' ? 1 : -1;
  return rows
    .map((row) => ({ row, value: valueOf(row) ?? '' }))
    .sort(({ value: first }, { value: second }) => {
      if (first === '' || second === '') return Number(first === '') - Number(second === '');
      if (typeof first === 'number' && typeof second === 'number') return sign * (first - second);
      collator ??= new Intl.Collator('en', { numeric: true, sensitivity: 'base' });
      return sign * collator.compare(String(first), String(second));
    })
    .map(({ row }) => row);
}

/** The page that is really shown, its rows' bounds, and up to five page numbers around it. */
export function pageWindow(total: number, wantedPage: number, pageSize: number) {
  const size = pageSize || Math.max(total, 1);
  const pageCount = Math.max(1, Math.ceil(total / size));
  const page = clamp(wantedPage, 1, pageCount);
  const firstButton = Math.max(1, Math.min(page - 2, pageCount - 4));
  return {
    page,
    pageCount,
    start: (page - 1) * size,
    end: Math.min(page * size, total),
    buttons: Array.from({ length: Math.min(5, pageCount) }, (_, index) => firstButton + index),
  };
}
