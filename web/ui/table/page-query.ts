import type { PageRequest } from './paged-source.ts';

/** What a paged list asks for, in the words of a request. `orders` are those that the server knows. */
export function pageQuery<Order extends string>(
  { limit, offset, search, period, sort }: PageRequest,
  orders: readonly Order[],
) {
  const sortBy = orders.find((order) => order === sort?.key);
  return {
    limit,
    offset,
    search: search || undefined,
    periodStart: period?.start,
    periodEnd: period?.end,
    sortBy,
    descending: sortBy && sort?.direction === 'descending' ? (1 as const) : undefined,
  };
}
