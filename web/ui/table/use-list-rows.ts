import { computed } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useMemo, useRef } from 'preact/hooks';
import { sumBy } from '#contract/money.ts';
import type { OutsidePeriod } from '#contract/requests.ts';
import { searchableText } from '#contract/search-text.ts';
import { forEachInSlices } from '#core/in-slices.ts';
import type { CellValue, Column } from './columns.tsx';
import { narrowsInPage, passesFilter } from './list-filters.ts';
import { narrowingSearch, pageWindow, sortRows } from './list-rules.ts';
import { safely } from './odd-record.ts';
import type { ListView, ViewOptions } from './use-list-view.ts';

/** A longer list has its search texts made ahead, or the first keystroke would wait for all of them. */
const LONG_LIST_ROWS = 1000;

/** Narrows a list by date until something is searched for, which is then looked for at every date. */
export interface ListPeriod<Row> {
  name: () => string;
  /** None for all time. */
  days: () => { start: string; end: string } | undefined;
  holds: (row: Row) => boolean;
  /** In shillings. */
  unpaid?: (row: Row) => number;
  /** Says under the list what the period leaves out. */
  hidden: (outside: OutsidePeriod) => ComponentChildren;
}

export interface ListOptions<Row> extends ViewOptions<Row> {
  /** Which rows pass, beside `filters`: by a rule of the screen or by `controls`. Ticks on the others survive. */
  filter?: (row: Row) => boolean;
  /** Made once, outside the component. */
  period?: ListPeriod<Row>;
  /** Rows found another way, such as by a scanned code. They stand in place of what the search and the filters find. */
  found?: readonly Row[];
  /** The search box's placeholder, or false for no box. */
  search?: string | false;
  /** What a search looks through beside what the columns show. */
  searchText?: (row: Row) => CellValue | CellValue[];
}

export interface ListRows<Row> {
  /** The rows of every page that are in hand. */
  matching: readonly Row[];
  shown: readonly Row[];
  /** The place of the first row shown. */
  start: number;
  page: number;
  total: number;
  outside?: OutsidePeriod;
  /** More rows may follow those that `total` counts. */
  isOpenEnded?: boolean;
}

/** Shillings are shown whole. */
const wholeToo = (figure: number) => (Number.isInteger(figure) ? figure : `${figure} ${Math.round(figure)}`);

function cachedSearchText<Row>(columns: Column<Row>[], searchText: ListOptions<Row>['searchText']) {
  const texts = new Map<Row, string>();
  return (row: Row) => {
    let text = texts.get(row);
    if (text === undefined) {
      const shown = columns
        .flatMap((column) => [column.value, column.written, column.detail])
        .map((part) => safely(() => part?.(row)));
      const parts = [safely(() => searchText?.(row)), shown]
        .flat(2)
        .filter((part) => part !== undefined && part !== null);
      text = searchableText(parts.map((part) => (typeof part === 'number' ? wholeToo(part) : part)).join(' '));
      texts.set(row, text);
    }
    return text;
  };
}

/** Filters, sorts, searches and pages. Typing searches rows that are already sorted, so it stays quick. */
export function useListRows<Row>(
  rows: readonly Row[],
  columns: Column<Row>[],
  view: ListView<Row>,
  options: ListOptions<Row>,
): ListRows<Row> {
  const { filter, searchText, period } = options;
  const { query, sort } = view;

  // A filter may read signals, and the list must follow them; a keystroke or a tick need not run it again.
  const filtered = useMemo(() => {
    const chosen = view.filters.filter((one) => one.choice && narrowsInPage(one));
    const passes = (row: Row) =>
      safely(() => (filter?.(row) ?? true) && chosen.every((one) => passesFilter(row, one)), true);
    return computed(() => (filter || chosen.length > 0 ? rows.filter(passes) : rows));
  }, [rows, filter, options.filters, view.filterKey]).value;
  const kept = useSameWhileEqual(filtered);
  const sortValue = sort && columns[sort.column]?.value;
  const sorted = useMemo(
    () => (sort && sortValue ? sortRows(kept, (row) => safely(() => sortValue(row)), sort.direction) : kept),
    [kept, sort, sortValue],
  );
  // A filter changes which rows are searched, not their texts.
  const known = useSameWhileEqual(rows);
  const textOf = useMemo(() => cachedSearchText(columns, searchText), [known, columns, searchText]);
  const preparesTexts = options.search !== false && kept.length > LONG_LIST_ROWS;
  useEffect(() => (preparesTexts ? forEachInSlices(kept, textOf) : undefined), [textOf, kept, preparesTexts]);
  const search = useMemo(() => narrowingSearch(sorted, textOf), [sorted, textOf]);
  const inPeriod = useMemo(
    () => computed(() => (period ? sorted.filter((row) => period.holds(row)) : sorted)),
    [sorted, period],
  ).value;
  const isSearching = query.trim() !== '';
  const searched = useMemo(() => (isSearching ? search(query) : inPeriod), [search, query, isSearching, inPeriod]);
  const outside = useMemo(() => {
    if (isSearching || inPeriod.length === sorted.length) return undefined;
    const shown = new Set(inPeriod);
    const left = sorted.filter((row) => !shown.has(row));
    return { count: left.length, unpaid: sumBy(left, period?.unpaid ?? (() => 0)) };
  }, [sorted, inPeriod, isSearching, period]);
  const matching = options.found ?? searched;

  const { page, start, end } = pageWindow(matching.length, view.page, view.pageSize);
  const shown = useMemo(() => matching.slice(start, end), [matching, start, end]);
  return { matching, shown, start, page, total: matching.length, outside };
}

function useSameWhileEqual<Row>(rows: readonly Row[]): readonly Row[] {
  const last = useRef(rows);
  if (rows === last.current) return rows;
  if (rows.length !== last.current.length || rows.some((row, index) => row !== last.current[index]))
    last.current = rows;
  return last.current;
}
