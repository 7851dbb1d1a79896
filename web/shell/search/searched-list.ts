import type { PageFacts, PageQuery } from '#contract/requests.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';

/** No server gives more items than this at once. */
const MOST_IN_HAND = 200;

interface FoundRows<Row> extends PageFacts {
  rows: Row[];
}

/**
 * Rows in which to look for a query. A short list is read once, and then matched here at every keystroke. A longer one is
 * searched by the server. One that ignores such a request repeats no `offset`, and is asked for the whole list.
 */
export function searchedList<Row>(
  read: (page: PageQuery) => Promise<Result<FoundRows<Row>>>,
  resource: typeof createResource<FoundRows<Row>> = createResource,
): (query: string) => Promise<Result<Row[]>> {
  const first = resource(() => read({ limit: MOST_IN_HAND, offset: 0 }));
  const whole = resource(() => read({}));
  return async (query) => {
    const known = await first.load();
    if (!known.ok) return known;
    const { rows, total, offset } = known.data;
    const isWhole = total === undefined ? rows.length !== MOST_IN_HAND : total <= rows.length;
    if (isWhole) return succeed(rows);
    const found =
      offset === undefined ? await whole.load() : await read({ search: query, limit: MOST_IN_HAND, offset: 0 });
    return mapResult(found, (page) => page.rows);
  };
}
