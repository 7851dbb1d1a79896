/*
 * Supplies the goods receipts shown in tables through one shared list that grows as more are
 * needed. Loading the newest receipts, one page or all of them goes through the same read
 * function, which turns each served receipt into a client record and hands the result on as rows.
 */
import type { GoodsReceipt } from '#contract/procurement/purchase-order.ts';
import { receiptFrom } from '#contract/procurement/served-records.ts';
import type { QueryOf } from '#contract/requests.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { createGrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import { pageQuery } from '#ui/table/page-query.ts';

async function read(query: Omit<QueryOf<'GET /procurement/receipts'>, 'tenantId'> = {}) {
  const reply = await companyData.call('GET /procurement/receipts', { query });
  // A reply without receipts gives no rows instead of failing. The other facts, such as total,
  // pass through unchanged.
  return mapResult(reply, ({ receipts = [], ...facts }) => ({ ...facts, rows: receipts.map(receiptFrom) }));
}

export const receipts = follow(
  createGrowingList<GoodsReceipt>({
    newest: async () =>
      // A server that counts nothing has sent them all.
      mapResult(await read({ limit: MOST_IN_HAND }), ({ rows, total = rows.length }) => ({ rows, total })),
    page(request) {
      const { limit, offset, search } = pageQuery(request, []);
      return read({ limit, offset, search });
    },
    all: async () => mapResult(await read(), ({ rows }) => rows),
  }),
  '/procurement',
);
