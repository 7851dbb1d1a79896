import { computed } from '@preact/signals';
import { useEffect, useMemo, useRef, useState } from 'preact/hooks';
import { forEachInSlices } from '#core/in-slices.ts';
import type { CellValue, Column } from './columns.tsx';
import { pageWindow, searchRows, sortRows, type PageSize } from './list-rules.ts';
import type { Sort } from './table.tsx';

/** A longer list has its search texts made ahead, or the first keystroke would wait for all of them. */
const PREPARED_FROM_ROWS = 1000;

export interface ListOptions<Row> {
  /** Which rows the chosen filters keep. Ticks on the others survive. */
  filter?: (row: Row) => boolean;
  /** Any text that changes with the filters. The list goes back to its first page when it does. */
  filterKey?: string;
  /** The search box's placeholder, or false for no box. */
  search?: string | false;
  /** What a search looks through, when that is more than the columns show. */
  searchText?: (row: Row) => CellValue | CellValue[];
  initialSort?: Sort;
  /** 20 unless said. */
  pageSize?: PageSize;
}

function cachedSearchText<Row>(columns: Column<Row>[], searchText: ListOptions<Row>['searchText']) {
  const texts = new Map<Row, string>();
  return (row: Row) => {
    let text = texts.get(row);
    if (text === undefined) {
      const parts = searchText
        ? searchText(row)
        : columns.map((column) => `${column.value?.(row) ?? ''} ${column.detail?.(row) ?? ''}`);
      text = (Array.isArray(parts) ? parts.join(' ') : String(parts ?? '')).toLowerCase();
      texts.set(row, text);
    }
    return text;
  };
}

/** Filters, sorts, searches and pages. Typing searches rows that are already sorted, so it stays quick. */
export function useListRows<Row>(rows: readonly Row[], columns: Column<Row>[], options: ListOptions<Row>) {
  const { filter, filterKey, searchText } = options;
  const [query, setQuery] = useState('');
  const [sort, setSort] = useState(options.initialSort);
  const [pageSize, setPageSize] = useState(options.pageSize ?? 20);

  // A filter may read signals, and the list must follow them; a keystroke or a tick need not run it again.
  const filtered = useMemo(
    () => computed(() => (filter ? rows.filter(filter) : rows)),
    [rows, filter, filterKey],
  ).value;
  const kept = useSameWhileEqual(filtered);
  const sortValue = sort && columns[sort.column]?.value;
  const sorted = useMemo(
    () => (sort && sortValue ? sortRows(kept, sortValue, sort.direction) : kept),
    [kept, sort, sortValue],
  );
  const textOf = useMemo(() => cachedSearchText(columns, searchText), [kept, columns, searchText]);
  const preparesTexts = options.search !== false && kept.length > PREPARED_FROM_ROWS;
  useEffect(() => (preparesTexts ? forEachInSlices(kept, textOf) : undefined), [textOf, preparesTexts]);
  const matching = useMemo(() => searchRows(sorted, query, textOf), [sorted, query, textOf]);

  const view = [query, sort?.column, sort?.direction, pageSize, filterKey].join('\0');
  const [chosen, setChosen] = useState({ view, page: 1 });
  // Forgetting the page costs a second drawing, so it is done only when there is one to forget.
  if (chosen.view !== view && chosen.page !== 1) setChosen({ view, page: 1 });
  const { page, start, end } = pageWindow(matching.length, chosen.view === view ? chosen.page : 1, pageSize);

  return {
    query,
    setQuery,
    sort,
    setSort,
    pageSize,
    setPageSize,
    page,
    setPage: (next: number) => setChosen({ view, page: next }),
    matching,
    start,
    shown: matching.slice(start, end),
  };
}

function useSameWhileEqual<Row>(rows: readonly Row[]): readonly Row[] {
  const last = useRef(rows);
  if (rows === last.current) return rows;
  if (rows.length !== last.current.length || rows.some((row, index) => row !== last.current[index]))
    last.current = rows;
  return last.current;
}
