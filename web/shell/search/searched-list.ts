import type { PageFacts, PageQuery } from '#contract/requests.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';

/** No server gives more items than this at once. */
export const MOST_IN_HAND = 200;

interface FoundRows<Row> extends PageFacts {
  rows: Row[];
}

/**
 * Rows in which to look for a query. A short list is read once, and then matched here at every keystroke. A longer one is
 * searched by the server. One that ignores such a request repeats no `offset`, and is asked for the whole list, as is one
 * that refuses it. `sift` looks through what no server has searched.
 */
export function searchedList<Row>(
  read: (page: PageQuery) => Promise<Result<FoundRows<Row>>>,
  resource: typeof createResource<FoundRows<Row>> = createResource,
  sift = (rows: Row[], _query: string) => rows,
): (query: string) => Promise<Result<Row[]>> {
  const first = resource(() => read({ limit: MOST_IN_HAND, offset: 0 }));
  const whole = resource(() => read({}));
  const ask = async (search: string) =>
    mapResult(await read({ search, limit: MOST_IN_HAND, offset: 0 }), (page) => page.rows);

  /** "Shop 7" as it was typed must not be lost among all that mention a shop and a 7. */
  async function searched(query: string) {
    const asTyped = query.includes(' ') ? await ask(`"${query}"`) : undefined;
    return asTyped?.ok && asTyped.data.length > 0 ? asTyped : ask(query);
  }

  return async (query) => {
    const known = await first.load();
    if (!known.ok && known.status !== 400) return known;
    if (known.ok) {
      const { rows, total, offset } = known.data;
      const isWhole = total === undefined ? rows.length !== MOST_IN_HAND : total <= rows.length;
      if (isWhole) return succeed(sift(rows, query));
      if (offset !== undefined && !query) return succeed(rows);
      if (offset !== undefined) return searched(query);
    }
    return mapResult(await whole.load(), (page) => sift(page.rows, query));
  };
}
