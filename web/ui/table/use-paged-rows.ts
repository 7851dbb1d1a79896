/*
 * Turns the view into a request for one page, hands it to the source after each drawing and reads
 * back what the source holds. The page and start returned come from the answer, not from the view.
 */
import { useEffect, useLayoutEffect } from 'preact/hooks';
import type { Column } from './columns.tsx';
import type { PagedSource, PageRequest } from './paged-source.ts';
import type { ListPeriod, ListRows } from './use-list-rows.ts';
import type { ListView } from './use-list-view.ts';

function requestFor<Row>(view: ListView<Row>, columns: Column<Row>[], period?: ListPeriod<Row>): PageRequest {
  const { page, sort } = view;
  // A page size of 0 becomes 100, so page 3 then starts at offset 200.
  const limit = view.pageSize || 100;
  const key = sort && columns[sort.column]?.sortKey;
  const chosen = view.filters.flatMap(({ name, choice }) => (name && choice ? [[name, choice] as const] : []));
  return {
    page,
    offset: (page - 1) * limit,
    limit,
    search: view.query.trim(),
    filters: Object.fromEntries(chosen),
    sort: key ? { key, direction: sort.direction } : undefined,
    period: view.query.trim() ? undefined : period?.days(),
  };
}

/** Asks a paged source for the page that the view names. */
export function usePagedRows<Row>(
  source: PagedSource<Row> | undefined,
  columns: Column<Row>[],
  view: ListView<Row>,
  period: ListPeriod<Row> | undefined,
): ListRows<Row> | undefined {
  // Made while drawing, so that the list follows the period.
  const request = source && requestFor(view, columns, period);
  useLayoutEffect(() => request && source.show(request));

  // The last row of the last page may have been deleted.
  const isPastEnd = view.page > 1 && source?.answered.page === view.page && source.data?.rows.length === 0;
  // Steps back one page at a time, and only once the answer is for the page in view.
  useEffect(() => {
    if (isPastEnd) view.setPage(view.page - 1);
  }, [isPastEnd]);

  if (!source) return undefined;
  const { rows = [], total, outside } = source.data ?? {};
  const { offset, limit, page } = source.answered;
  // Without a total, a full page hints at more: 20 rows at offset 40 with a limit of 20 give a
  // total of 60, open-ended.
  const isOpenEnded = total === undefined && rows.length >= limit;
  const known = total ?? offset + rows.length;
  return { shown: rows, matching: rows, start: offset, page, total: known, isOpenEnded, outside };
}
