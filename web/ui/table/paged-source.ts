import { signal } from '@preact/signals';
import type { OutsidePeriod } from '#contract/requests.ts';
import type { Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import type { SortDirection } from './list-rules.ts';

export interface PageRequest {
  /** From 1. */
  page: number;
  offset: number;
  limit: number;
  search: string;
  /** The choices of the filters that have a `name`. One that stands at `all` is left out. */
  filters: Record<string, string | undefined>;
  /** `key` is the column's `sortKey`. */
  sort?: { key: string; direction: SortDirection };
  /** The days of the list's `period`. A search looks at every date. */
  period?: { start: string; end: string };
}

export interface RowPage<Row> {
  rows: readonly Row[];
  /** Of all pages. Where the server does not tell, a full page is taken to have a next one. */
  total?: number;
  outside?: OutsidePeriod;
}

export interface PagedSource<Row, Page extends RowPage<Row> = RowPage<Row>> extends Pick<
  Resource<Page>,
  'state' | 'data' | 'reload' | 'invalidate' | 'recheck' | 'renew'
> {
  /** What the rows in hand were asked with. They stay while the next page is on its way. */
  readonly answered: PageRequest;
  show(request: PageRequest): void;
}

/** Rows that the server searches, filters, sorts and pages, for one `RecordList`. A page may carry more, such as totals. */
export function createPagedSource<Page extends RowPage<unknown>>(
  readPage: (request: PageRequest) => Promise<Result<Page>>,
): PagedSource<Page['rows'][number], Page> {
  let wanted: PageRequest = { page: 1, offset: 0, limit: 20, search: '', filters: {} };
  const answered = signal(wanted);
  const resource = createResource(async () => {
    const request = wanted;
    const result = await readPage(request);
    if (request === wanted) answered.value = request;
    return result;
  });

  return {
    state: resource.state,
    get data() {
      return resource.data;
    },
    get answered() {
      return answered.value;
    },
    reload: () => resource.reload(),
    invalidate: () => resource.invalidate(),
    recheck: () => resource.recheck(),
    renew: (maxAgeMs) => resource.renew(maxAgeMs),
    show(request) {
      if (JSON.stringify(request) === JSON.stringify(wanted)) return;
      wanted = request;
      resource.invalidate();
    },
  };
}
