/*
 * Checks when a growing list keeps its rows in hand and when it turns to pages, against servers
 * that differ in how they answer a request for a page. Each case starts the list, then polls until
 * the expected number of rows has come, since `current` may change its source on the way.
 */
import { expect, test } from 'vitest';
import { fail, succeed } from '#core/requests/request.ts';
import { createGrowingList, MOST_IN_HAND } from './growing-list.ts';

const numbers = (count: number) => Array.from({ length: count }, (_, index) => index);
const PAGE = { page: 1, offset: 0, limit: 20, search: '', filters: {} };

/** A server that knows pages, one that ignores what it is asked about them, and one that refuses it. */
type Server = 'pages' | 'ignores' | 'refuses';

function listOn(server: Server, size: number) {
  const rows = numbers(size);
  return createGrowingList<number>({
    newest: async () => succeed({ rows: rows.slice(0, MOST_IN_HAND), total: server === 'pages' ? size : undefined }),
    page: async ({ offset, limit }) => {
      if (server === 'refuses') return fail('unknown_key');
      const page = rows.slice(offset, offset + limit);
      return succeed(server === 'pages' ? { rows: page, total: size, offset } : { rows: page });
    },
    all: async () => succeed(rows),
  });
}

// Exactly `MOST_IN_HAND` rows with an equal total stay in hand. Without a total, that many rows
// look cut off, so a page is tried; its missing `offset` then leads to `all`, which brings 900.
test.each<[Server, size: number, shown: number, isPaged: boolean]>([
  ['pages', 3, 3, false],
  ['pages', MOST_IN_HAND, MOST_IN_HAND, false],
  ['pages', 900, 20, true],
  ['ignores', 3, 3, false],
  ['ignores', 900, 900, false],
  ['refuses', 900, 900, false],
])('a server that %s a list of %i', async (server, size, shown, isPaged) => {
  const list = listOn(server, size);
  const stop: (() => void)[] = [];
  // Subscribes to whichever source is current. The blank search makes the request differ from the
  // one a paged source starts with, which `show` would otherwise take as already asked.
  const show = () => {
    const { current } = list;
    stop.push(current.state.subscribe(() => {}));
    if ('show' in current) current.show({ ...PAGE, search: ' ' });
  };
  const rowsOf = () => {
    const data = list.current.data ?? [];
    return 'rows' in data ? data.rows : data;
  };
  show();
  await expect.poll(() => (show(), rowsOf().length)).toBe(shown);
  expect('show' in list.current).toBe(isPaged);
  for (const end of stop) end();
});
