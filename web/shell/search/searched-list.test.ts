/*
 * Runs `searchedList` against make-believe servers and checks both the rows that come back and the
 * exact reads that were sent for them. Each row of the table is one kind of server: its answer to
 * a page query, the reads expected, and rows that must be among those found. The last test follows
 * a query of several words through its quoted and unquoted forms.
 */
import { expect, it } from 'vitest';
import type { PageQuery } from '#contract/requests.ts';
import { succeed } from '#core/requests/request.ts';
import { searchedList } from './searched-list.ts';

/**
 * With 900 rows the first read of 200 can't hold all of them. Newest first, `INV-7` stands at
 * index 893, so only a search or a reading of the whole list brings it.
 */
const history = Array.from({ length: 900 }, (_, place) => `INV-${place + 1}`);

/** Newest first, as a server that does all of it. */
const pages = ({ search = '', limit = history.length, offset }: PageQuery, rows = history.toReversed()) => {
  const found = rows.filter((row) => row.includes(search));
  return { rows: found.slice(0, limit), total: found.length, offset };
};

it.each([
  ['a short list is read once', (page: PageQuery) => pages(page, ['INV-7']), ['limit 200'], ['INV-7']],
  ['a long list is searched by the server', pages, ['limit 200', 'searched', 'searched'], ['INV-7']],
  [
    'one that only cuts the list gives all of it',
    ({ limit }: PageQuery) => ({ rows: pages({ limit }).rows }),
    ['limit 200', 'limit undefined'],
    ['INV-7'],
  ],
  ['one that ignores every key has given all of it', () => ({ rows: history }), ['limit 200'], ['INV-7']],
  [
    'one that refuses the keys is asked without',
    ({ limit }: PageQuery) => !limit && { rows: history },
    ['limit 200', 'limit undefined', 'limit 200'],
    ['INV-7'],
  ],
])('%s', async (_name, answer, asked, found) => {
  const reads: string[] = [];
  const find = searchedList(async (page) => {
    // A read of the whole list carries neither search nor limit, and so is noted as `limit
    // undefined`.
    reads.push(page.search ? 'searched' : `limit ${page.limit}`);
    const reply = answer(page);
    return reply ? succeed(reply) : { ok: false, status: 400, data: {} };
  });
  // Two queries in a row show which replies are kept. Where the server refuses the keys, the
  // failed first read is sent again, while the whole list is not.
  await find('INV-');
  // Other rows may come along, since the default `sift` drops none.
  expect(await find('INV-7')).toMatchObject({ ok: true, data: expect.arrayContaining(found) });
  expect(reads).toEqual(asked);
});

it('looks for several words as they were typed, and only then for each of them', async () => {
  const asked: (string | undefined)[] = [];
  const find = searchedList(async ({ search, offset }) => {
    asked.push(search);
    // A total of 900 says that one row is not the whole list, and the repeated `offset` that the
    // server heeds the keys.
    return succeed({ rows: search?.startsWith('"timber') ? [] : ['Meru Timber'], total: 900, offset });
  });
  for (const query of ['meru timber', 'timber meru'])
    expect(await find(query)).toMatchObject({ data: ['Meru Timber'] });
  expect(asked).toEqual([undefined, '"meru timber"', '"timber meru"', 'timber meru']);
});
