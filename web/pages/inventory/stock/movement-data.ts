/*
 * Reads stock movements through one function that turns the served records into movements and
 * keeps the other facts of the response beside the rows. A plain fetch gives just the sorted rows,
 * while the growing list takes either the newest ones, up to a limit, or a page at a time. The two
 * day signals are shared with the screen: a page request carries them, and a change of either
 * invalidates a list that is shown in pages.
 */
import { signal } from '@preact/signals';
import { movementFrom } from '#contract/inventory/served-records.ts';
import { MOVEMENT_ORDERS } from '#contract/inventory/stock-requests.ts';
import type { StockMovement } from '#contract/inventory/stock.ts';
import type { QueryOf } from '#contract/requests.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { createGrowingList, type GrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import { pageQuery } from '#ui/table/page-query.ts';
import { inventoryData } from '../catalog/inventory-data.ts';

type MovementQuery = Partial<QueryOf<'GET /inventory/stock-movements'>>;

function latestFirst(first: StockMovement, second: StockMovement): number {
  // The joined texts compare by the time of occurrence first, and by the time of recording where
  // that is equal.
  const [one, other] = [first.occurredAt + first.createdAt, second.occurredAt + second.createdAt];
  return Number(one < other) - Number(one > other);
}

/** Of every branch, like the expiry alerts. */
async function read(query: MovementQuery) {
  const result = await inventoryData.call('GET /inventory/stock-movements', { query, headers: EVERY_BRANCH });
  return mapResult(result, ({ movements, ...facts }) => ({ rows: movements.map(movementFrom), ...facts }));
}

/** Latest first. A server may send others too, so the reports sift them. */
export async function fetchMovements(query: MovementQuery = {}): Promise<Result<StockMovement[]>> {
  return mapResult(await read(query), ({ rows }) => rows.toSorted(latestFirst));
}

/** The days between which the list shows what was recorded. Either may be empty. */
export const [recordedFrom, recordedTo] = [signal(''), signal('')];

export const movements: GrowingList<StockMovement> = follow(
  createGrowingList({
    newest: async () =>
      mapResult(await read({ limit: MOST_IN_HAND }), ({ rows, ...facts }) => ({
        ...facts,
        rows: rows.toSorted(latestFirst),
      })),
    page(request) {
      const { type, place } = request.filters;
      // An empty day becomes undefined, so that it sets no bound instead of sending an empty text.
      const days = { recordedFrom: recordedFrom.peek() || undefined, recordedTo: recordedTo.peek() || undefined };
      return read({ ...pageQuery(request, MOVEMENT_ORDERS), ...days, type, place });
    },
    all: () => fetchMovements(),
  }),
  '/inventory/stock-movements',
);

// A subscription also runs once at the start. Without `show` the movements are in hand and the
// screen filters them itself, so nothing needs reading again.
for (const day of [recordedFrom, recordedTo]) {
  day.subscribe(() => {
    const { current } = movements;
    if ('show' in current) current.invalidate();
  });
}
