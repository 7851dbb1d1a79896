import type { Signal } from '@preact/signals';
import { useState } from 'preact/hooks';
import type { OptionalItems } from '../present.ts';
import { useListFilters, type ListFilter } from './list-filters.ts';
import type { PageSize } from './list-rules.ts';
import type { Sort } from './table.tsx';

export interface ViewOptions<Row> {
  filters?: OptionalItems<ListFilter<Row>>;
  /** Any text that changes with `controls`. The list goes back to its first page when it does. */
  filterKey?: string;
  /** Holds the search text, where it outlives the list or the screen reads it too. */
  query?: Signal<string>;
  initialSort?: Sort;
  /** 20 unless said. */
  pageSize?: PageSize;
  /** For a list that remembers its size. */
  onPageSize?: (size: PageSize) => void;
}

export type ListView<Row> = ReturnType<typeof useListView<Row>>;

/** What the user has chosen to see. Any other choice leads back to the first page. */
export function useListView<Row>(options: ViewOptions<Row>) {
  const [ownQuery, setOwnQuery] = useState('');
  const held = options.query;
  const query = held ? held.value : ownQuery;
  const setQuery = held ? (text: string) => void (held.value = text) : setOwnQuery;
  const [sort, setSort] = useState(options.initialSort);
  const [pageSize, holdPageSize] = useState(options.pageSize ?? 20);
  function setPageSize(size: PageSize) {
    holdPageSize(size);
    options.onPageSize?.(size);
  }
  const filters = useListFilters(options.filters);
  const filterKey = [options.filterKey, ...filters.map(({ choice }) => choice)].join('\0');

  const key = [query, sort?.column, sort?.direction, pageSize, filterKey].join('\0');
  const [turned, setTurned] = useState({ key, page: 1 });
  // Forgetting the page costs a second drawing, so it is done only when there is one to forget.
  if (turned.key !== key && turned.page !== 1) setTurned({ key, page: 1 });
  const page = turned.key === key ? turned.page : 1;
  const setPage = (next: number) => setTurned({ key, page: next });

  return { query, setQuery, sort, setSort, pageSize, setPageSize, filters, filterKey, page, setPage };
}
