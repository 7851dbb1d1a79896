import { signal } from '@preact/signals';
import type { PageFacts } from '#contract/requests.ts';
import type { Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { createPagedSource, type PagedSource, type PageRequest, type RowPage } from './paged-source.ts';

/** A longer list is searched, filtered, sorted and paged by the server. */
export const MOST_IN_HAND = 500;

interface GrowingListReads<Row> {
  /** The newest `MOST_IN_HAND`, asked for with what every server knows. */
  newest: () => Promise<Result<RowPage<Row>>>;
  /** Repeats the `offset`, unless the server has ignored what it was asked. */
  page: (request: PageRequest) => Promise<Result<RowPage<Row> & PageFacts>>;
  /** The whole list, for a server that gives no pages. */
  all: () => Promise<Result<readonly Row[]>>;
}

/** The source of a `RecordList` that grows with trade. */
export interface GrowingList<Row> extends Pick<Resource<unknown>, 'load' | 'invalidate' | 'recheck' | 'renew'> {
  /** All rows while they are few, else a source of pages. */
  readonly current: Resource<readonly Row[]> | PagedSource<Row>;
  /** They stand in until the first page has come. */
  readonly newest: readonly Row[] | undefined;
}

/** `follow(createGrowingList(…), '/accounting')` outdates it after writes. */
export function createGrowingList<Row>(reads: GrowingListReads<Row>): GrowingList<Row> {
  const way = signal<'unknown' | 'pages' | 'whole'>('unknown');
  let newest: readonly Row[] | undefined;
  let pagesAsked = 0;

  const inHand = createResource(async (): Promise<Result<readonly Row[]>> => {
    if (way.peek() === 'whole') return reads.all();
    const first = await reads.newest();
    if (!first.ok) return first;
    const { rows, total } = first.data;
    // A server that ignores the limit has sent them all.
    if (total === undefined ? rows.length === MOST_IN_HAND : total > rows.length) {
      newest = rows;
      pagesAsked = 0;
      way.value = 'pages';
    }
    return { ...first, data: rows };
  });

  const pages = createPagedSource(async (request) => {
    pagesAsked += 1;
    // By now they may be those of another branch.
    if (pagesAsked > 1) newest = undefined;
    const page = await reads.page(request);
    const isIgnored = page.ok ? page.data.offset === undefined : page.status === 400;
    if (isIgnored) {
      way.value = 'whole';
      inHand.restart();
    }
    return page;
  });

  return {
    get current() {
      return way.value === 'pages' ? pages : inHand;
    },
    get newest() {
      return newest;
    },
    load: () => inHand.load(),
    invalidate() {
      inHand.invalidate();
      pages.invalidate();
    },
    recheck() {
      inHand.recheck();
      pages.recheck();
    },
    renew(maxAgeMs) {
      inHand.renew(maxAgeMs);
      pages.renew(maxAgeMs);
    },
  };
}
